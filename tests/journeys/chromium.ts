import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

function onPath(name: string): string | undefined {
  for (const directory of (process.env.PATH ?? '').split(':')) {
    const file = `${directory}/${name}`;
    if (existsSync(file)) return file;
  }
  return undefined;
}

const findChromium = () => process.env.CHROMIUM_PATH ?? NAMES.map(onPath).find((file) => file !== undefined);

/** The browser to test with; installs Debian's where it is missing and may be installed. */
export function chromiumPath(): string {
  const found = findChromium();
  if (found) return found;
  if (onPath('apt-get') && process.getuid?.() === 0) {
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' });
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium'], { stdio: 'inherit' });
    const installed = findChromium();
    if (installed) return installed;
  }
  throw new Error('No Chromium found: install one, or name its path in CHROMIUM_PATH.');
}
