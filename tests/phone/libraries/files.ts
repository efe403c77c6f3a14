import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** All files of a folder that fit, but for those below folders to leave out. */
export function listFiles(folder: string, wanted: RegExp, skipped: RegExp): string[] {
  if (!existsSync(folder)) return [];
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) return skipped.test(entry.name) ? [] : listFiles(path, wanted, skipped);
    return wanted.test(entry.name) ? [path] : [];
  });
}

export const read = (file: string): string => readFileSync(file, 'utf8');
