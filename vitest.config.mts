import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const src = fileURLToPath(new URL('./src', import.meta.url));

export const shared = {
  define: { __DEV__: 'false', 'process.env.EXPO_OS': '"web"' },
  resolve: {
    alias: [
      { find: /^react-native$/, replacement: 'react-native-web' },
      { find: /^expo$/, replacement: 'expo-modules-core' },
      { find: /^@\//, replacement: `${src}/` },
      {
        find: /^@noble\/hashes\/crypto$/,
        replacement: fileURLToPath(
          new URL('./node_modules/ethers/node_modules/@noble/hashes/esm/crypto.js', import.meta.url),
        ),
      },
      { find: /^\.\/ws\.js$/, replacement: './ws-browser.js' },
      // The local network serves sockets, which the browser's half of the library can't.
      { find: /^ws$/, replacement: fileURLToPath(new URL('./node_modules/ws/wrapper.mjs', import.meta.url)) },
    ],
    mainFields: ['browser', 'module', 'main'],
    extensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.jsx', '.js', '.mjs', '.json'],
  },
  ssr: { resolve: { conditions: ['browser', 'import', 'module', 'default'] } },
};

// Generous, since a busy machine makes no test wrong.
const timeouts = { testTimeout: 120_000, hookTimeout: 120_000 };

export const deps = { inline: [/react-native/, /@react-navigation/, /\/expo/, /\/ethers\//] };

export default defineConfig({
  test: {
    // The app begins in the language of the machine.
    env: { LC_ALL: 'en_US.UTF-8' },
    projects: [
      {
        ...shared,
        test: {
          name: 'logic',
          environment: 'node',
          ...timeouts,
          include: ['{src,local,scripts}/**/*.test.ts'],
          setupFiles: ['tests/globals.ts', 'tests/setupLogic.ts'],
          server: { deps },
        },
      },
      {
        ...shared,
        test: {
          name: 'components',
          environment: 'jsdom',
          ...timeouts,
          include: ['src/**/*.test.tsx'],
          setupFiles: ['tests/globals.ts', 'tests/setupComponents.ts'],
          server: { deps },
        },
      },
    ],
  },
});
