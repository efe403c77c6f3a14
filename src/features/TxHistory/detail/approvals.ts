/*
 * Turns the single approval event of a transaction into one sentence about the spender and the
 * amount. The event's contract leads to the token, the token's type decides how the payload is
 * read, and the resulting kind picks the text. Whatever does not fit comes out as undefined, which
 * callers take as no sentence.
 */
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { type TextKey, t } from '@/i18n/translate';
import { type HistoryTx, type TokenInfo, TokenType, type TxEvent } from '@/store/transactions/historyTx';
import { extractAddressInfo, findTokenInfo } from './tokenFlows';

/**
 * The value and the type share one name, so a single import gives both.
 */
export const ApprovalType = { Zero: 'Zero', Changed: 'Changed', Unlimited: 'Unlimited' } as const;
export type ApprovalType = keyof typeof ApprovalType;

/** 2^256 - 1 */
const UNLIMITED = '115792089237316195423570985008687907853269984665640564039457584007913129639935';
const MAX = 'MAX';

/**
 * As a full `Record`, this fails to compile if a kind is added without its text.
 */
const TEXT_KEYS: Record<ApprovalType, TextKey> = {
  Zero: 'semantic_tx_type_approval_zero_desc',
  Changed: 'semantic_tx_type_approval_desc',
  Unlimited: 'semantic_tx_type_approval_unlimited_desc',
};

interface Approval {
  type: ApprovalType;
  amount: string;
  spender: unknown;
  symbol?: string;
}

/**
 * The limit is compared as text, before any conversion, so only the exact maximum counts as
 * unlimited. With 6 decimals, 2500000 gives "2.5" and Changed, and 0 gives Zero.
 */
function readAmount(value: unknown, { decimal }: TokenInfo): Pick<Approval, 'type' | 'amount'> {
  if (String(value) === UNLIMITED) return { type: ApprovalType.Unlimited, amount: MAX };
  const amount = fromDecimalToUnit(value as Numeric, decimal).toFixed();
  return { type: amount === '0' ? ApprovalType.Zero : ApprovalType.Changed, amount };
}

function readApproval({ eventName, payload }: TxEvent, token: TokenInfo): Approval | undefined {
  const { symbol, tokenType } = token;
  if (eventName === 'ApprovalForAll') {
    const { operator: spender, approved } = payload;
    // Only the boolean `true` grants; any other value reads as Zero.
    const isGiven = approved === true;
    return {
      type: isGiven ? ApprovalType.Unlimited : ApprovalType.Zero,
      amount: isGiven ? MAX : '0',
      spender,
      symbol: tokenType === TokenType.ERC721 ? symbol : 'NFT',
    };
  }
  if (tokenType === TokenType.ERC20) {
    return { ...readAmount(payload.value, token), spender: payload.spender, symbol };
  }
  if (tokenType === TokenType.ERC721) {
    // Here `approved` holds the spender's address, not a flag as in `ApprovalForAll`. If it equals
    // `ADDRESS_ETH`, the approval counts as withdrawn. Token 7 of ABC is named "ABC#7".
    const { approved: spender, tokenId } = payload;
    const type = isUpperCaseEqual(spender, ADDRESS_ETH) ? ApprovalType.Zero : ApprovalType.Unlimited;
    return { type, amount: String(tokenId), spender, symbol: `${symbol}#${tokenId}` };
  }
  return undefined;
}

/** Who may now spend how much; nothing for transactions that do more than one approval. */
export function renderApprovalDescView(
  txEvents: HistoryTx['txEvents'],
  tokenInfo: HistoryTx['tokenInfo'],
  addressInfo: HistoryTx['addressInfo'],
): string | undefined {
  const [event, ...others] = txEvents ?? [];
  if (!event || others.length > 0 || !['Approval', 'ApprovalForAll'].includes(event.eventName))
    return undefined;
  // The contract that emitted the event is the token; if it is not among the known ones, there is
  // no sentence.
  const token = findTokenInfo(tokenInfo, event.address);
  const approval = token && readApproval(event, token);
  if (!approval) return undefined;
  const { type, amount, symbol } = approval;
  // Made a string first, as the payload is untyped. It is printed itself where the spender has no
  // name or an empty one.
  const spender = String(approval.spender);
  return t(TEXT_KEYS[type], {
    amount,
    symbol,
    spender: extractAddressInfo(spender, { addressInfo })?.name || spender,
  });
}
