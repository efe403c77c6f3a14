import { spawnSync } from 'node:child_process';
import { mkdirSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { zkSyncContract } from './ethereum/chains';
import { contracts } from './ethereum/exchange';

export const PROJECT = fileURLToPath(new URL('..', import.meta.url));

/** Apart from the builds that go to users: this one knows only the local network. */
export const WEB_BUILD = join(PROJECT, 'dist/development');

const SOURCES = [
  'src',
  'public',
  'scripts',
  'index.ts',
  'app.config.ts',
  'babel.config.js',
  'metro.config.js',
  'package.json',
];

export const EXPO_SETTINGS = {
  EXPO_PUBLIC_BUILD_ENV: 'DEVELOPMENT',
  // The money of the test phrase lies there.
  EXPO_PUBLIC_ETHEREUM_NETWORK_KIND: 'mainnet',
  EXPO_PUBLIC_QUANDREL_ALLOWANCE_CONTRACT: contracts.AllowanceTarget,
  EXPO_PUBLIC_QUANDREL_CONTRACT: contracts.Quandrel,
  EXPO_PUBLIC_WETH_CONTRACT: contracts.WrappedEther,
  EXPO_PUBLIC_ZKSYNC_CONTRACT: zkSyncContract.address,
  EXPO_PUBLIC_ZKSYNC_GOERLI_CONTRACT: zkSyncContract.address,
  EXPO_OFFLINE: '1',
  EXPO_NO_TELEMETRY: '1',
};

function lastChange(path: string): number {
  const entry = statSync(path, { throwIfNoEntry: false });
  if (!entry) return 0;
  if (!entry.isDirectory()) return entry.mtimeMs;
  const files = readdirSync(path).filter((file) => !/\.test\.tsx?$/.test(file));
  return Math.max(entry.mtimeMs, ...files.map((file) => lastChange(join(path, file))));
}

interface Build {
  platform: 'web' | 'android' | 'ios';
  folder: string;
  /** A file that each build writes anew. */
  proof: string;
  options?: string[];
}

const isFresh = ({ folder, proof }: Build) =>
  lastChange(join(folder, proof)) >= Math.max(...SOURCES.map((source) => lastChange(join(PROJECT, source))));

/** Builds the app for the local network where its last build is missing or older than the sources. */
export function buildApp(build: Build): void {
  if (isFresh(build)) return;
  const { platform, folder, proof, options = [] } = build;
  process.stdout.write(`Building the app for ${platform} ...\n`);
  const startedAt = new Date();
  const output = `${folder}-${process.pid}`;
  const command = ['expo', 'export', '--platform', platform, '--output-dir', output, ...options];
  // The bundler keeps compiled files, settings included, below the system's temporary folder: builds with
  // other settings must not meet these.
  const temporary = join(tmpdir(), 'velmora-development');
  mkdirSync(temporary, { recursive: true });
  const { status } = spawnSync('npx', command, {
    cwd: PROJECT,
    env: { ...process.env, ...EXPO_SETTINGS, CI: '1', TMPDIR: temporary, TEMP: temporary },
    stdio: ['ignore', 'ignore', 'inherit'],
    shell: process.platform === 'win32',
  });
  if (status !== 0) {
    rmSync(output, { recursive: true, force: true });
    throw new Error(`The app could not be built for ${platform}.`);
  }
  utimesSync(join(output, proof), startedAt, startedAt);
  rmSync(folder, { recursive: true, force: true });
  renameSync(output, folder);
}

export const buildWebApp = (): void => buildApp({ platform: 'web', folder: WEB_BUILD, proof: 'index.html' });
