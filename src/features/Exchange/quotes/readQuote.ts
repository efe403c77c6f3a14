/*
 * Turns the JSON text of a message into a QuoteUpdate whose fields have each been checked.
 * readQuote parses the body and reads the plain fields, then hands an order to toQuotedOrder.
 * There the mandatory fields go through needed, so one bad field spoils the whole message, while
 * optional fields that don't fit are dropped. Nothing is kept between calls.
 */
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { textOf } from '@/base/text';
import type { QuotedOrder } from '@/features/Exchange/orders/signing/types';
import {
  amountOf,
  baseUnitsOf,
  feeShareOf,
  fieldsOf,
  needed,
  optionalText,
} from '@/services/exchange/answers';
import type { Amount, OrderProtocol } from '@/services/exchange/types';

export interface QuoteUpdate {
  /** What is bought for one unit of what is sold; nothing while unknown. */
  rate?: Amount;
  marketPrice?: Amount;
  order: QuotedOrder | null;
  exchangeable: boolean;
  /** The market maker's bounds of the typed amount, in whole units. */
  minAmount?: Amount;
  maxAmount?: Amount;
  /** The key of a text that tells why the trade can't be made. */
  reason?: string;
}

type Fields = Record<string, unknown>;

/**
 * The search returns the list's own member, which turns an unknown value into an OrderProtocol
 * without a cast. The match is exact, so 'rfqv1' is not found.
 */
const PROTOCOLS: OrderProtocol[] = ['RFQV1', 'AMMV1', 'AMMV2', 'PMMV5'];
const ADDRESS = /^0x[0-9a-f]{40}$/i;
/**
 * Digits must come in pairs, as bytes do: '0x' passes as empty data, '0xabc' fails.
 */
const BYTES = /^0x([0-9a-f]{2})*$/i;
const MAX_UINT256 = toBN(2).pow(256).minus(1);

const matching = (pattern: RegExp, value: unknown) =>
  pattern.test(textOf(value)) ? textOf(value) : undefined;

/**
 * The bound is inclusive: 2^256 - 1 passes, and 2^256 gives undefined because a uint256 can't hold
 * it.
 */
const uintOf = (value: unknown) => {
  const digits = baseUnitsOf(value);
  return digits && MAX_UINT256.gte(digits) ? digits : undefined;
};

function toFeeDetail(value: unknown): QuotedOrder['feeDetail'] {
  if (!is.objectLike(value)) return undefined;
  const { gasFee, stdFee } = fieldsOf(value);
  return { gasFee: feeShareOf(gasFee), stdFee: feeShareOf(stdFee) };
}

/** An order without amounts is none; one that can't be read makes the whole answer useless. */
function toQuotedOrder(fields: Fields): QuotedOrder | null {
  const [makerAssetAmount, takerAssetAmount] = [fields.makerAssetAmount, fields.takerAssetAmount];
  // Catches missing, null, empty and the number 0. The text '0' is truthy and goes on to uintOf.
  if (!makerAssetAmount || !takerAssetAmount) return null;
  const address = (name: string) => needed(matching(ADDRESS, fields[name]));
  // Gathered apart from the mandatory fields so that the filter below can leave out the key
  // itself, not just set it to undefined.
  const optional = {
    feeDetail: toFeeDetail(fields.feeDetail),
    makerWalletSignature: matching(BYTES, fields.makerWalletSignature),
    payload: optionalText(fields.payload),
    exchangeAddress: matching(ADDRESS, fields.exchangeAddress),
    feeRecipientAddress: matching(ADDRESS, fields.feeRecipientAddress),
    senderAddress: matching(ADDRESS, fields.senderAddress),
    makerFee: uintOf(fields.makerFee),
    takerFee: uintOf(fields.takerFee),
  };
  return {
    protocol: needed(PROTOCOLS.find((protocol) => protocol === fields.protocol)),
    makerAddress: address('makerAddress'),
    takerAddress: address('takerAddress'),
    makerAssetAddress: address('makerAssetAddress'),
    takerAssetAddress: address('takerAssetAddress'),
    makerAssetData: needed(matching(BYTES, fields.makerAssetData)),
    takerAssetData: needed(matching(BYTES, fields.takerAssetData)),
    makerAssetAmount: needed(uintOf(makerAssetAmount)),
    takerAssetAmount: needed(uintOf(takerAssetAmount)),
    salt: needed(uintOf(fields.salt)),
    expirationTimeSeconds: needed(uintOf(fields.expirationTimeSeconds)),
    feeFactor: needed(feeShareOf(fields.feeFactor)),
    ...Object.fromEntries(Object.entries(optional).filter(([, field]) => field !== undefined)),
  };
}

/**
 * Zero, negative and unreadable values all fail the comparison, so a rate of 0 reads as unknown.
 */
const positiveOf = (value: unknown) => (toBN(amountOf(value)).gt(0) ? amountOf(value) : undefined);

/** Reads the body of a message; throws when it can't be what the exchange means. */
export function readQuote(body: string): QuoteUpdate {
  const fields = fieldsOf(JSON.parse(body));
  // Only a literal true makes a trade exchangeable; 'true' or 1 doesn't. An order that isn't an
  // object counts as no order and doesn't throw.
  return {
    rate: positiveOf(fields.rate),
    marketPrice: positiveOf(fields.marketPrice),
    order: is.objectLike(fields.order) ? toQuotedOrder(fieldsOf(fields.order)) : null,
    exchangeable: fields.exchangeable === true,
    minAmount: amountOf(fields.minAmount),
    maxAmount: amountOf(fields.maxAmount),
    reason: optionalText(fields.reason),
  };
}
