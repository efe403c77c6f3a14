import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: {
    alias: [{ find: /^@\//, replacement: fileURLToPath(new URL('../../src/', import.meta.url)) }],
  },
  test: {
    name: 'journeys',
    environment: 'node',
    globalSetup: ['tests/journeys/build.ts'],
    include: ['tests/journeys/**/*.journey.ts'],
    testTimeout: 300_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000 } },
    // A journey rests most of the time, but its browser and its chain want a processor when they work.
    maxWorkers: '75%',
    // A starved browser draws a button long before it listens, so a tap can be lost. Faults fail each time.
    retry: 2,
  },
});
