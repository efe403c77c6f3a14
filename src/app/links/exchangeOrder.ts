/*
 * Turns a signed order into the JSON text of a code, and such a text back into an order that the
 * market page can fill. Writing adds the token symbols, the chain ID and a hash over the order's
 * fields. Reading checks shape, network, trading pair and hash in that order, and the first check
 * that fails names the result. Both ways share hashOrder and toDigits, so a change to the field
 * order there makes existing codes fail the comparison.
 */
import { MaxUint256 } from 'ethers/constants';
import { solidityPackedKeccak256 } from 'ethers/hash';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isEqualChainId } from '@/base/caip2';
import { ADDRESS_ETH } from '@/base/constants';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import { getQuandrelTradingPairsAsync } from '@/features/Market/pairMemory';
import type { TradingPair } from '@/services/api/market';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';

/**
 * An order may come without the hash; getZeroExJsonData adds it, and hasValidHash later compares
 * it with the fields.
 */
export interface OrderSignature {
  v: number;
  r: string;
  s: string;
  hash?: string;
}

/** An order of the 0x protocol, version 1. */
export interface ZeroExOrder {
  maker: string;
  makerTokenAddress: string;
  makerTokenAmount: Numeric;
  makerFee: Numeric;
  taker: string;
  takerTokenAddress: string;
  takerTokenAmount: Numeric;
  takerFee: Numeric;
  ecSignature: OrderSignature;
  salt: Numeric;
  feeRecipient: string;
  expirationUnixTimestampSec: Numeric;
  exchangeContractAddress: string;
}

/**
 * Amounts are decimal texts in the token's smallest unit: "1500000" with 6 decimals is 1.5 tokens.
 */
interface CodeSide {
  address: string;
  token: { name: string; symbol: string; decimals: number; address: string };
  amount: string;
  feeAmount: string;
}

interface OrderCode {
  maker: CodeSide;
  taker: CodeSide;
  expiration: string;
  feeRecipient: string;
  salt: string;
  signature: OrderSignature;
  exchangeContract: string;
  networkId: number | string;
}

/** Why an order code did not open; the empty text when it did. */
export type OrderResult = '' | 'invalid_format' | 'network_not_match' | 'unsupported_pair' | 'invalid_order';

/** Throws for what the contract can't hold; a number like "1e999999999" must not be written out. */
function toDigits(value: Numeric): string {
  const number = toBN(value);
  // A uint256 holds whole numbers from 0 to 2^256 - 1, so 1.5, -1 and 2^256 are refused.
  if (!number.isInteger() || number.isNegative() || number.gt(String(MaxUint256)))
    throw new Error('invalid_order');
  // toFixed writes plain digits without an exponent, so 1e21 becomes a 1 with 21 zeros.
  return number.toFixed();
}

/** Throws when a field is no address or no number of the contract. */
const hashOrder = (order: ZeroExOrder): string =>
  solidityPackedKeccak256(
    [...Array(6).fill('address'), ...Array(6).fill('uint256')],
    [
      order.exchangeContractAddress,
      order.maker,
      order.taker,
      order.makerTokenAddress,
      order.takerTokenAddress,
      order.feeRecipient,
      toDigits(order.makerTokenAmount),
      toDigits(order.takerTokenAmount),
      toDigits(order.makerFee),
      toDigits(order.takerFee),
      toDigits(order.expirationUnixTimestampSec),
      toDigits(order.salt),
    ],
  );

/**
 * toDigits and the packing both throw on bad fields; the catch turns that into a plain mismatch,
 * so the caller handles a wrong hash and an unusable number alike.
 */
function hasValidHash(order: ZeroExOrder): boolean {
  try {
    return isUpperCaseEqual(hashOrder(order), order.ecSignature.hash);
  } catch {
    return false;
  }
}

/**
 * Beyond being an object, a side needs just a token address, which the pair search compares. A
 * wrong amount or maker address passes here and fails later in hasValidHash.
 */
const isSide = (side: unknown): side is CodeSide =>
  is.objectLike(side) && is.string((side as CodeSide).token?.address);

function readCode(json: string): OrderCode | undefined {
  try {
    const code: unknown = JSON.parse(json);
    if (!is.objectLike(code)) return undefined;
    const { maker, taker, signature } = code as OrderCode;
    return isSide(maker) && isSide(taker) && is.objectLike(signature) ? (code as OrderCode) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * getZeroExJsonData writes the zero address of an open taker as an empty text. It must be put back
 * before hashing, since an empty text is no address and the packing would throw.
 */
const toOrder = (code: OrderCode): ZeroExOrder => ({
  maker: code.maker.address,
  makerTokenAddress: code.maker.token.address,
  makerTokenAmount: code.maker.amount,
  makerFee: code.maker.feeAmount,
  taker: code.taker.address || ADDRESS_ETH,
  takerTokenAddress: code.taker.token.address,
  takerTokenAmount: code.taker.amount,
  takerFee: code.taker.feeAmount,
  ecSignature: code.signature,
  salt: code.salt,
  feeRecipient: code.feeRecipient,
  expirationUnixTimestampSec: code.expiration,
  exchangeContractAddress: code.exchangeContract,
});

const getCurrentChainId = () => selectNetworkByWallet(selectCurrentWallet()).chainId;

/**
 * Either token of the pair may be the maker's: for WETH/USDC an order giving USDC for WETH matches
 * through the second row, one giving WETH through the first.
 */
const isPairOf =
  ({ makerTokenAddress: maker, takerTokenAddress: taker }: ZeroExOrder) =>
  ({ base, quote }: TradingPair) =>
    [
      [maker, taker],
      [taker, maker],
    ].some(
      ([one, other]) =>
        isUpperCaseEqual(base.contractAddress, one) && isUpperCaseEqual(quote.contractAddress, other),
    );

/** Opens the market page of a scanned order's pair. Fails when the pairs can't be loaded. */
export async function navigateToFillOrderByJsonData(json: string): Promise<OrderResult> {
  const code = readCode(json);
  if (!code) return 'invalid_format';
  // The network is compared before the pairs are loaded, so a code for another chain is refused
  // without loading them.
  if (!isEqualChainId(code.networkId, getCurrentChainId())) return 'network_not_match';

  const toFilledOrder = toOrder(code);
  const pair = (await getQuandrelTradingPairsAsync()).find(isPairOf(toFilledOrder));
  if (!pair) return 'unsupported_pair';
  if (!hasValidHash(toFilledOrder)) return 'invalid_order';

  NavigationService.navigate({ screen: 'MarketDetail', passProps: { toFilledOrder, pair } });
  return '';
}

interface SidedOrder {
  side: 'buy' | 'sell' | (string & {});
  signedOrder: ZeroExOrder;
}

/** The text of an order's code, which another user scans to fill the order. */
export function getZeroExJsonData(
  { side, signedOrder: order }: SidedOrder,
  { base, quote }: Pick<TradingPair, 'base' | 'quote'>,
): string {
  // A buyer of the base token pays with the quote token: buying WETH for USDC makes USDC the maker
  // token. Any side other than "buy" counts as a sale.
  const [makerToken, takerToken] = side === 'buy' ? [quote, base] : [base, quote];
  // A bad number or address makes toDigits or hashOrder throw here, and the exception reaches the
  // caller instead of an unusable code.
  const code: OrderCode = {
    maker: {
      address: order.maker,
      token: {
        name: '',
        symbol: makerToken.symbol,
        decimals: makerToken.decimal,
        address: order.makerTokenAddress,
      },
      amount: toDigits(order.makerTokenAmount),
      feeAmount: toDigits(order.makerFee),
    },
    taker: {
      address: order.taker === ADDRESS_ETH ? '' : order.taker,
      token: {
        name: '',
        symbol: takerToken.symbol,
        decimals: takerToken.decimal,
        address: order.takerTokenAddress,
      },
      amount: toDigits(order.takerTokenAmount),
      feeAmount: toDigits(order.takerFee),
    },
    expiration: toDigits(order.expirationUnixTimestampSec),
    feeRecipient: order.feeRecipient,
    salt: toDigits(order.salt),
    signature: { ...order.ecSignature, hash: hashOrder(order) },
    exchangeContract: order.exchangeContractAddress,
    networkId: getCurrentChainId(),
  };
  return JSON.stringify(code);
}
