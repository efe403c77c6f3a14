import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

process.env.PHONE ??= 'android';

/** Those that are known to pass; more are to follow. */
const ON_ANDROID = [
  'create',
  'hardware',
  'locks',
  'longHistory',
  'password',
  'preferences',
  'quit',
  'recover',
  'send',
  'simpleWallet',
  'support',
  'zksync',
];
const JOURNEYS = process.env.PHONE === 'ios' ? ['send'] : ON_ANDROID;

export default defineConfig({
  resolve: {
    alias: [{ find: /^@\//, replacement: fileURLToPath(new URL('../../src/', import.meta.url)) }],
  },
  test: {
    name: process.env.PHONE,
    environment: 'node',
    globalSetup: ['tests/phone/build.ts'],
    include: JOURNEYS.map((name) => `tests/journeys/${name}.journey.ts`),
    testTimeout: 300_000,
    hookTimeout: 120_000,
    // A journey rests most of the time, but its phone and its chain want a processor when they work.
    maxWorkers: '75%',
    // A starved machine keeps a person waiting for too long. Faults fail each time.
    retry: 2,
  },
});
