import { formatListAmount } from '@/base/format/numbers';
import { textOverflow } from '@/base/format/text';
import { t, tt } from '@/i18n/translate';
import type { MetaInfo } from '@/store/database/schemas';

const LONGEST_TOKEN_ID = 10;

/** What happened to how much of what. */
export function getNoticeTitle({ mode, tokenType, symbol, amount }: MetaInfo): string {
  const event = tt(mode);
  // The amount of a collectible is its id, longer than any number is exact.
  if (/erc721/i.test(tokenType ?? '')) {
    return `${symbol}: #${textOverflow(String(amount ?? ''), LONGEST_TOKEN_ID)} ${event}`;
  }
  if (mode?.startsWith('approve')) return `${symbol}: ${t('dex')}${event}`;
  return `${symbol}: ${formatListAmount(amount ?? 0)} ${event}`;
}
