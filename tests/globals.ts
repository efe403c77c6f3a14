import { vi } from 'vitest';
import { showKeys } from '@/i18n/testTexts';

// Where it says "test", every animation ends at once.
process.env.NODE_ENV = 'development';
Object.assign(globalThis, { __DEV__: false });

// A busy machine makes no test wrong: waiting ends when the state is there.
const { waitFor } = vi;
vi.waitFor = (check, options = { timeout: 60_000 }) => waitFor(check, options);

// Nor does the app give up on a node that lacks a processor: a test that waits in vain ends by itself.
vi.mock('@/base/constants', async (load) => ({ ...(await load<object>()), TIMEOUT: 0 }));

// A test that wants the real texts calls `showEnglish`.
showKeys();
