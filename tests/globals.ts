import { vi } from 'vitest';
import { showKeys } from '@/i18n/testTexts';

// Reanimated styles through a test double of its own when it believes to run under Jest.
process.env.NODE_ENV = 'development';
Object.assign(globalThis, { __DEV__: false });

// A busy machine makes no test wrong: waiting ends when the state is there.
const { waitFor } = vi;
vi.waitFor = (check, options = { timeout: 20_000 }) => waitFor(check, options);

// A test that wants the real texts calls `showEnglish`.
showKeys();
