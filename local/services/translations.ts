/*
 * Serves dictionaries straight from disk: a manifest stamped with the folder's modification time
 * in seconds, and single JSON files read afresh on each request.
 */
import { existsSync, readFileSync, statSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { MakeService } from './service';

export const DICTIONARIES = fileURLToPath(new URL('../../src/i18n/locales/translations/', import.meta.url));

/**
 * The name admits no slash, so a request can't leave the folder.
 */
const CONTENT = /^\/\w+\/content\/([\w-]+\.json)$/;

/** Distributes the dictionaries of the working tree, whichever distribution is asked for. */
export const translations: MakeService = () => ({
  isPublic: true,
  get(path) {
    if (path.endsWith('/manifest.json')) {
      return { files: ['/%locale%.json'], timestamp: Math.floor(statSync(DICTIONARIES).mtimeMs / 1000) };
    }
    const file = CONTENT.exec(path)?.[1];
    if (!file || !existsSync(DICTIONARIES + file)) return undefined;
    return JSON.parse(readFileSync(DICTIONARIES + file, 'utf8'));
  },
});
