import type { QuandrelUrlConfig } from '@/store/remoteConfig/types';
import type { QuandrelState } from '@/store/state';

/** What the remote configuration tells of the exchange. */
export const updateQuandrelUrlConfig = (payload: QuandrelState['urlConfig'] | QuandrelUrlConfig) => ({
  type: 'UPDATE_QUANDREL_URL_CONFIG',
  payload,
});
export const updateQuandrelApiConfig = (payload: QuandrelState['apiConfig']) => ({
  type: 'UPDATE_QUANDREL_API_CONFIG',
  payload,
});
