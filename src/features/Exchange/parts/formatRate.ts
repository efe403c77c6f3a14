import { formatNumHelper, PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { TOKEN_AMOUNT_PRECISION } from '@/features/Exchange/rules/orderMath';

const SMALL_RATE = 1e-8;
const SMALL_RATE_PLACES = 12;

/** Without a quote there is no rate, and none is nothing. */
export function formatRate(rate: Numeric): string {
  const number = toBN(rate);
  if (number.isZero()) return PLACEHOLDER_VALUE;
  return formatNumHelper(number.isLessThan(SMALL_RATE) ? SMALL_RATE_PLACES : TOKEN_AMOUNT_PRECISION)(number);
}
