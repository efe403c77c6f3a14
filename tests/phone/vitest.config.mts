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
    include: ['tests/journeys/**/*.journey.ts'],
    testTimeout: 300_000,
    hookTimeout: 120_000,
    maxWorkers: '75%',
  },
});
