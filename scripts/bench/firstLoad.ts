import { spawnSync } from 'node:child_process';
import { mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { startLocalNetwork } from '../../local/network';
import { buildWebApp, EXPO_SETTINGS, PROJECT, WEB_BUILD } from '../../local/webBuild';
import { chromiumPath } from '../../tests/journeys/chromium';
import { ratioOf, timeOf } from './time';

const ROUNDS = 7;
/** In milliseconds: a build or a page that takes longer has failed. */
const PATIENCE = 300_000;
const EMPTY_APP = join(PROJECT, 'dist/emptyApp');

const emptyApp = {
  'package.json': JSON.stringify({ name: 'empty', version: '1.0.0', main: 'index.js' }),
  'app.json': JSON.stringify({ expo: { name: 'Empty', slug: 'empty', platforms: ['web'] } }),
  'metro.config.js': `const config = require('expo/metro-config').getDefaultConfig(__dirname);
config.watchFolders = [${JSON.stringify(join(PROJECT, 'node_modules'))}];
module.exports = config;`,
  'index.js': `import { registerRootComponent } from 'expo';
import { createElement } from 'react';
import { Text } from 'react-native';
registerRootComponent(() => createElement(Text, null, 'Hello'));`,
};

function buildEmptyApp(): string {
  mkdirSync(EMPTY_APP, { recursive: true });
  for (const [name, text] of Object.entries(emptyApp)) writeFileSync(join(EMPTY_APP, name), text);
  const expo = join(PROJECT, 'node_modules/expo/bin/cli');
  const { status } = spawnSync(
    process.execPath,
    [expo, 'export', '--platform', 'web', '--output-dir', 'web'],
    {
      cwd: EMPTY_APP,
      env: { ...process.env, ...EXPO_SETTINGS, CI: '1' },
      stdio: ['ignore', 'ignore', 'inherit'],
      timeout: PATIENCE,
    },
  );
  if (status !== 0) throw new Error('The empty app could not be built.');
  return join(EMPTY_APP, 'web');
}

/** In megabytes: the page runs them at once. */
function sizeOfFirstScripts(build: string): number {
  const page = readFileSync(join(build, 'index.html'), 'utf8');
  const files = [...page.matchAll(/<script src="([^"]+)"/g)].map(([, file = '']) => join(build, file));
  return files.reduce((sum, file) => sum + statSync(file).size, 0) / 1e6;
}

/** How much longer the first takes to show its first text, each time in a browser without its files. */
async function ratioOfLoads(builds: string[]): Promise<number> {
  const networks = await Promise.all(builds.map((webDir) => startLocalNetwork({ port: 0, webDir })));
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  const measure = (url: string) => async () => {
    const context = await browser.newContext();
    context.setDefaultTimeout(PATIENCE);
    const page = await context.newPage();
    const time = await timeOf(async () => {
      await page.goto(url, { waitUntil: 'commit' });
      await page.locator('#root, #splash').getByText(/\w/).first().waitFor();
    });
    await context.close();
    return time;
  };
  try {
    const [app, empty] = networks.map(({ url }) => measure(url));
    return app && empty ? await ratioOf(app, empty, ROUNDS) : Number.NaN;
  } finally {
    await browser.close();
    await Promise.all(networks.map((network) => network.close()));
  }
}

async function run(): Promise<void> {
  buildWebApp();
  const builds = [WEB_BUILD, buildEmptyApp()];
  const [size, emptySize] = builds.map((build) => sizeOfFirstScripts(build).toFixed(2));
  const ratio = await ratioOfLoads(builds);
  process.stdout.write(
    `first load: ${ratio.toFixed(2)} x the time of an empty app, ${size} MB of script against ${emptySize}\n`,
  );
}

run().catch((error: unknown) => {
  console.error(error);
  process.exitCode = 1;
});
