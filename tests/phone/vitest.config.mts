import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

process.env.PHONE ??= 'android';

export default defineConfig({
  resolve: {
    alias: [{ find: /^@\//, replacement: fileURLToPath(new URL('../../src/', import.meta.url)) }],
  },
  test: {
    name: process.env.PHONE,
    environment: 'node',
    globalSetup: ['tests/phone/build.ts'],
    include: [`tests/journeys/${process.env.PHONE === 'ios' ? 'send' : '*'}.journey.ts`],
    testTimeout: 300_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000 } },
    // A journey rests most of the time, but its phone and its chain want a processor when they work.
    maxWorkers: '75%',
    // A starved machine keeps a person waiting for too long. Faults fail each time.
    retry: 2,
  },
});
