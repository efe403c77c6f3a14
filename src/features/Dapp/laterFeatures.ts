import { t } from '@/i18n/translate';
import type { TradingPair } from '@/services/api/market';

// Stands in for the exchange until the app has it: its codes are recognised, and the user is told that what
// they ask for isn't there yet.

/** Fails with the text for the user. */
export async function getQuandrelTradingPairsAsync(): Promise<TradingPair[]> {
  throw new Error(t('gray_scales_comingsoon'));
}
