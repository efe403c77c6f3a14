import { defineConfig } from 'vitest/config';
import { deps, shared } from '../../vitest.config.mjs';

export default defineConfig({
  ...shared,
  test: {
    include: ['scripts/bench/store.ts'],
    setupFiles: ['tests/globals.ts', 'tests/setupLogic.ts'],
    server: { deps },
    testTimeout: 300_000,
    disableConsoleIntercept: true,
  },
});
