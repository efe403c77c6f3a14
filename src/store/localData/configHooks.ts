import {
  createVantorHooks,
  VANTOR_CONSTANTS,
  type VantorEnv,
  type VantorHooks,
} from '@/platform/remoteConfigClient';
import { selectEnv } from '@/store/localData/globalSelectors';
import { type FallbackSet, staticConfigByEnv } from '@/store/remoteConfig/fallbacks';

const NAMESPACE = 'velmora-v2';

function getVantorEnv(): VantorEnv {
  const { DEV, STAGING, PROD } = VANTOR_CONSTANTS.VANTOR_ENVS;
  const env: string = selectEnv();
  return { DEVELOPMENT: DEV, STAGING }[env] ?? PROD;
}

/** The hooks of one remote entry for the environment selected now; make them anew for each load. */
export const createConfigHooks = <Entry extends string>(
  entryName: Entry,
  options?: Record<string, unknown>,
): VantorHooks<Entry> => createVantorHooks(NAMESPACE, entryName, { ...options, env: getVantorEnv() });

/** The built-in values of the selected environment. */
export const getFallbackData = (): FallbackSet => staticConfigByEnv[getVantorEnv()];
