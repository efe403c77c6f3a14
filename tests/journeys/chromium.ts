import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

const MISSING = `The journeys need Chromium, which is missing here and could not be installed.
Install it (on Debian: apt-get install chromium), or name the program of yours in CHROMIUM_PATH.`;

function onPath(name: string): string | undefined {
  for (const directory of (process.env.PATH ?? '').split(':')) {
    const file = `${directory}/${name}`;
    if (existsSync(file)) return file;
  }
  return undefined;
}

const findChromium = () => process.env.CHROMIUM_PATH ?? NAMES.map(onPath).find((file) => file !== undefined);

/** Installs Debian's where none is found. Only one run of the package manager works at a time: call it once. */
export function installChromium(): void {
  if (findChromium() || !onPath('apt-get') || process.getuid?.() !== 0) return;
  process.stdout.write('Installing Chromium for the journeys ...\n');
  for (const command of [['update'], ['install', '-y', 'chromium']]) {
    spawnSync('apt-get', ['-qq', ...command], { stdio: ['ignore', 'ignore', 'inherit'] });
  }
}

/** The browser to test with. */
export function chromiumPath(): string {
  const found = findChromium();
  if (!found || !existsSync(found)) throw new Error(MISSING);
  return found;
}
