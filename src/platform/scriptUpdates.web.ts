import type { ScriptUpdates } from './scriptUpdatesTypes';

/** The browser takes the newest scripts whenever the page is loaded. */
export const scriptUpdates: ScriptUpdates = {
  sync(_options, onStatus) {
    onStatus('upToDate');
  },
};
