import { keyValueStorage } from './keyValueStorage';

const RESTARTED_AT = 'SCRIPTS_RESTARTED_AT';
/** Whatever starts later is another start. */
const LONGEST_RESTART = 60_000;

/** To be called right before the app starts its scripts anew. */
export const noteRestart = (): Promise<void> => keyValueStorage.setItem(RESTARTED_AT, String(Date.now()));

/** Whether the app has just started its scripts anew; true once. */
export async function takeRestart(): Promise<boolean> {
  const restartedAt = await keyValueStorage.getItem(RESTARTED_AT);
  if (restartedAt === null) return false;
  await keyValueStorage.removeItem(RESTARTED_AT);
  return Math.abs(Date.now() - Number(restartedAt)) < LONGEST_RESTART;
}
