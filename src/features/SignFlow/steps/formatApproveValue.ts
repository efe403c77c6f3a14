import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { formatAmount, fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { isolateText } from '@/base/text';
import { t } from '@/i18n/translate';

/** What an allowance reads: small ones with their first digits, never as nothing. */
export function formatApproveValue(value: Numeric, symbol?: string, decimals?: number | null): string {
  const amount = toBN(value);
  if (amount.gte(UNLIMITED_APPROVE_VALUE) || amount.lt(0)) return t('unlimited');
  if (!decimals || amount.isNaN()) return t('unknown');
  if (amount.isZero()) return '0';
  const units = fromDecimalToUnit(amount, decimals);
  const text = units.toFixed(4);
  return [toBN(text).isZero() ? formatAmount(units) : text, symbol && isolateText(symbol)]
    .filter(Boolean)
    .join(' ');
}
