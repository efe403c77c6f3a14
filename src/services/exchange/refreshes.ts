import { addQuandrelBreadcrumb, captureQuandrelMessage } from '@/base/errorReporter';
import { is } from '@/base/is';
import { messageOf } from '@/base/text';
import { dispatch } from '@/store/storeAccessor';
import * as otcCache from './otcConfig';
import { quandrelApi } from './quandrelApi';
import * as store from './quandrelStore';
import type { ExchangeConfig, OtcConfig, TradableToken } from './types';

/** Keeps the last configuration when the exchange gives none. */
export async function updateQuandrelConfig(): Promise<ExchangeConfig | undefined> {
  try {
    const config = await quandrelApi.getMobileAppConfig();
    const current = store.selectExchangeAnswer();
    if (!is.deepEqual({ ...current, ...config }, current)) dispatch(store.updateQuandrelConfig(config));
    return config;
  } catch {
    // The call has reported its failure.
    return undefined;
  }
}

export async function updateQuandrelTokens(): Promise<TradableToken[] | undefined> {
  addQuandrelBreadcrumb('API: updateQuandrelTokens');
  try {
    const tokens = await quandrelApi.getTradeTokenList();
    if (!is.deepEqual(tokens, store.selectQuandrelTokens())) dispatch(store.updateQuandrelTokens(tokens));
    return tokens;
  } catch (error) {
    captureQuandrelMessage(messageOf(error));
    return undefined;
  }
}

export async function updateOtcConfig(): Promise<OtcConfig> {
  addQuandrelBreadcrumb('API: updateQuandrelTokens');
  const config = await quandrelApi.getOtcConfig();
  if (!is.deepEqual(config, otcCache.selectOtcConfig())) otcCache.updateOtcConfig(config);
  return config;
}
