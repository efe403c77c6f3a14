import { spawnSync } from 'node:child_process';
import { readFileSync, statSync } from 'node:fs';

const platforms = ['web', 'android', 'ios'];
const env = { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1' };

/** In megabytes: everyone waits for the shared script after the landing page. */
const MOST_SHARED = 2.5;

/** A library that a few screens need gets in there unseen when they don't come in one script. */
function checkSharedScript(build: string): void {
  const page = readFileSync(`${build}/index.html`, 'utf8');
  const [, file] = page.match(/<meta name="shared-script" content="([^"]+)"/) ?? [];
  const size = file ? statSync(build + file).size / 1e6 : Number.NaN;
  if (size <= MOST_SHARED) return;
  throw new Error(`The shared script has ${size.toFixed(2)} MB, and may have ${MOST_SHARED}.`);
}

for (const platform of platforms) {
  const build = `dist/${platform}`;
  const command = ['expo', 'export', '--platform', platform, '--output-dir', build];
  const { status } = spawnSync('npx', command, { env, stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
  if (platform === 'web') checkSharedScript(build);
}
