/*
 * Reads when a normal and a fast withdrawal would be processed, and turns the seconds left into a
 * value with a unit.
 */
import { formatAssetBalance, PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { zksyncRestClient } from '@/features/Zksync/restClient';
import { type TextKey, t } from '@/i18n/translate';

export interface WithdrawTimes {
  /** In seconds; 0 when unknown. */
  normalTimeSecond: number;
  fastTimeSecond: number;
}

export async function readWithdrawTimes(chainId: number | string): Promise<WithdrawTimes> {
  const { normal, fast } = await zksyncRestClient.getWithdrawalProcessingTime(chainId);
  // `Date.now()` counts milliseconds, hence the division. A time that has passed gives 0, and `||
  // 0` does the same for the NaN of a missing one.
  const toRest = (time: number) => Math.max(0, Number(time) - Date.now() / 1000) || 0;
  return { normalTimeSecond: toRest(normal), fastTimeSecond: toRest(fast) };
}

const MINUTE = 60;
const HOUR = 3600;

export function formatFeeDisplayTime(seconds: number): [value: string, unit: TextKey] {
  const format = (value: number) => formatAssetBalance(value, 0, 1);
  if (!seconds) return [PLACEHOLDER_VALUE, 'second'];
  if (seconds < MINUTE) return [format(seconds), 'second'];
  // 90 seconds are 1.5 minutes and 5400 are 1.5 hours; exactly 3600 already counts as an hour.
  return seconds < HOUR ? [format(seconds / MINUTE), 'minute'] : [format(seconds / HOUR), 'hour'];
}

export function describeTime(seconds: number): string {
  const [value, unit] = formatFeeDisplayTime(seconds);
  return `< ${value} ${t(unit).trim()}`;
}
