/*
 * Builds what a phone test runs on: the app's script for the platform in `PHONE`, the scripts that
 * go into the engine, and the engine process itself. `setup` has to finish before `bundlePath` can
 * find a script, since that reads the folder which the app's build fills.
 */
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { buildApp, PROJECT } from '../../local/webBuild';
import { describeDevice } from './devices';
import type { Platform } from './protocol';

const OUTPUT = join(PROJECT, 'dist/phone');
/** Holds the engine, its native side, and what each phone is like. */
export const ENGINE_BUILD = join(OUTPUT, 'engine');

/** The app's script for a phone. */
export function bundlePath(platform: Platform): string {
  const folder = join(OUTPUT, platform, '_expo/static/js', platform);
  const [name] = readdirSync(folder).filter((file) => file.endsWith('.js'));
  if (!name) throw new Error(`There is no script for ${platform}.`);
  return join(folder, name);
}

const here = (file: string) => fileURLToPath(new URL(file, import.meta.url));

export async function setup(): Promise<void> {
  // Anything but `ios`, an unset variable too, means Android.
  const platform = process.env.PHONE === 'ios' ? 'ios' : 'android';
  buildApp({
    platform,
    folder: join(OUTPUT, platform),
    proof: 'metadata.json',
    // The phones' engine reads bytes, the one of the tests a script.
    options: ['--no-bytecode'],
  });
  mkdirSync(ENGINE_BUILD, { recursive: true });
  const device = JSON.stringify(describeDevice(platform));
  writeFileSync(join(ENGINE_BUILD, `${platform}.js`), `globalThis.__device = ${device};`);
  const shared = { outdir: ENGINE_BUILD, bundle: true, target: 'node20' };
  // These two run as plain scripts in a `vm` context, which takes no import or export, hence
  // `iife`.
  await build({
    ...shared,
    entryPoints: { hermes: here('hermes.ts'), native: here('native/index.ts') },
    format: 'iife',
  });
  // The engine is a Node program of its own; `.mjs` makes Node load it as a module.
  await build({
    ...shared,
    entryPoints: { engine: here('engine.ts') },
    format: 'esm',
    platform: 'node',
    outExtension: { '.js': '.mjs' },
  });
}
