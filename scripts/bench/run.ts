import { spawnSync } from 'node:child_process';

const benches = [
  ['tsx', 'scripts/bench/firstLoad.ts'],
  ['tsx', 'scripts/bench/keyStore.ts'],
  // The store needs the app's modules as they are built for the browser, which the test runner can load.
  ['vitest', 'run', '--config', 'scripts/bench/vitest.config.mts'],
];

for (const command of benches) {
  const { status } = spawnSync('npx', command, { stdio: 'inherit' });
  if (status !== 0) process.exitCode = 1;
}
