/*
 * Turns the fee fields of a preview into the text of its fee row. describeFee picks a reader by
 * chain type and hands it the preview; a chain whose reader is null yields undefined. Only the
 * Ethereum reader uses the selected token, and only to build the handler that opens the fee
 * settings. The Bitcoin-like and Nervos readers ask getSignedFee first and fall back on size times
 * rate. Main tokens and Cosmos coins are looked up in the store by the sender's address.
 */
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { findByChain, type WalletChainType } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { formatFeeValue, formatGas, formatGasPrice, formatTokenFee } from '@/base/format/fees';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import type { CosmosFee } from '@/chains/cosmos/encoding';
import { formatAmount, formatGasPrice as formatCosmosPrice, formatDenom } from '@/chains/cosmos/format';
import { formatFeeRange, isEIP1559Tx } from '@/chains/fees/eip1559';
import { isOptimistic } from '@/chains/fees/optimism';
import { calcMessageFee } from '@/chains/filecoin/fees';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { toFeeSettingEIP1559, toFeeSettingLegacy } from '@/features/Transfer/feeOperations';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { getCoin } from '@/wallet/signRequest/coin';

/** The fee that is signed, which the shown one can cover. */
export function getSignedFee({ signParams, fee }: PreviewProps): unknown {
  // Without sign parameters the preview's own fee counts. With them, a missing fee gives undefined
  // rather than the shown fee, so callers can fall back with ??.
  if (!signParams) return fee;
  return 'fee' in signParams ? signParams.fee : undefined;
}

export interface FeeText {
  value: string;
  detail?: string;
  /** Opens the fee settings. */
  onPress?: () => void;
}

/**
 * The id is built from the preview's own sender and network, so this can be undefined when the
 * store holds no main token for them.
 */
const findMainToken = ({ chainType, chainId, from = '' }: PreviewProps) =>
  selectAssetTokenById(
    genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress: ADDRESS_ETH }),
  );

type TokenLike = Partial<AssetTokenRecord>;

/**
 * Without a number of places, toFixed writes all digits and no exponent, which the settings then
 * receive as a plain string.
 */
const toText = (amount: Numeric) => toBN(amount).toFixed();

/** The settings offer the gears of the network, and need a gas limit to reckon with. */
function getFeeSetting(preview: PreviewProps, token: TokenLike): FeeText['onPress'] {
  const { originGas, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = preview;
  const { gearIndex = -1, customized = false, feeGears, feeCustomizable, onChangeFee } = preview;
  // Undefined here means that the fee row gets no onPress at all.
  if (!feeCustomizable || !onChangeFee) return undefined;
  const common = { gearIndex, selectedAssetToken: token as AssetTokenRecord, onChangeFee };
  if (isEIP1559Tx(preview)) {
    // The main token is looked up when the row is pressed, not when it is drawn, so the wallet id
    // comes from the store as it is then.
    return () =>
      toFeeSettingEIP1559({
        ...common,
        // The sender and its network may be others than the current ones, and the token unknown.
        selectedAssetToken: {
          ...common.selectedAssetToken,
          walletId: findMainToken(preview)?.walletId ?? common.selectedAssetToken.walletId,
          chainId: preview.chainId,
        },
        estimateGas: toText(originGas),
        gas: toText(gas),
        maxFeePerGas: toText(maxFeePerGas),
        maxPriorityFeePerGas: toText(maxPriorityFeePerGas),
      });
  }
  // This check comes after the EIP-1559 branch, so it withholds the settings only from
  // transactions with a single gas price.
  if (isOptimistic(preview.chainType, preview.chainId)) return undefined;
  return () => {
    // The row can be pressed before there are gears to offer; the press then does nothing.
    if (!feeGears) return;
    const mainAssetToken = findMainToken(preview) ?? (getCoin(preview) as AssetTokenRecord);
    toFeeSettingLegacy({ ...common, originGas, gas, gasPrice, feeGears, customized, mainAssetToken });
  };
}

type GasFields = Pick<
  PreviewProps,
  'gas' | 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas' | 'baseFeePerGas'
>;

/** What the gas of an Ethereum transaction costs. */
export function describeGasFee(fields: GasFields, coin: { symbol: string; decimal: number }): FeeText {
  // The union of both fee styles comes in, and isEIP1559Tx decides which fields count. With a
  // single price, 21000 gas at 20 GWEI costs 0.00042 ETH, and the detail spells out that product.
  const { gas, gasPrice } = fields;
  if (isEIP1559Tx(fields)) return { value: formatFeeRange({ ...fields, ...coin }).tokenFee };
  return {
    value: formatTokenFee({ gas, feePerGas: gasPrice, ...coin }),
    detail: `= Gas (${formatGas(gas)}) * Gas Price (${formatGasPrice(gasPrice)} GWEI)`,
  };
}

export function describeEthereumFee(preview: PreviewProps, selectedAssetToken: TokenLike): FeeText {
  const { chainType, chainId, fee } = preview;
  const coin = getCoin(preview);
  const onPress = getFeeSetting(preview, selectedAssetToken);
  // A range of gas alone would leave out what publishing the transaction costs.
  if (isOptimistic(chainType, chainId)) {
    // Each field falls back by itself: a fee token without a symbol still gives its decimals, and
    // the chain's coin supplies the rest.
    const { decimal = coin.decimal, symbol = coin.symbol } = preview.feeToken ?? {};
    return { value: formatFeeValue({ value: fee as Numeric, decimal, symbol }), onPress };
  }
  return { ...describeGasFee(preview, coin), onPress };
}

/** The signed fee counts: a page names size and rate as it likes. */
function describeBitcoinFee(preview: PreviewProps): FeeText {
  // Litecoin and Bitcoin Cash come through here too. The cast only satisfies the type; the lookup
  // uses the real chain type, so each gets its own symbol and decimals.
  const { symbol, decimal } = DEFAULT_TOKEN_LIST[preview.chainType as 'BITCOIN'];
  const { feeSize, feePrice } = preview;
  const product = toBN(feeSize).times(toBN(feePrice));
  // A signed fee of 0 is kept, since ?? skips only null and undefined.
  const fee = toBN((getSignedFee(preview) as Numeric) ?? product);
  // The product may have a fraction where the fee is whole, so a gap below one unit still counts
  // as equal: 225 bytes at 1.1 make 247.5, and a fee of 248 keeps its detail. A fee that differs
  // by more is shown without a formula that would not add up to it.
  const isProduct = fee.minus(product).abs().lt(1);
  return {
    value: formatFeeValue({ value: fee, decimal, symbol }),
    detail: isProduct ? `= Size (${feeSize} bytes) * Fee per byte (${feePrice} sat/b)` : undefined,
  };
}

function describeCosmosFee({ fee, chainType, chainId, from = '' }: PreviewProps): FeeText {
  // Only the first coin of the fee is shown. A missing fee and an empty amount list both end in
  // the zero text below.
  const { amount: [coin] = [], gas } = (fee ?? {}) as Partial<CosmosFee>;
  if (!coin) return { value: `0 ${DEFAULT_TOKEN_LIST.COSMOS.symbol}` };
  const name = formatDenom(coin.denom);
  const token = selectAssetTokenById(
    genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress: coin.denom }),
  );
  // A token in the store supplies the decimals: 5000 uatom with 6 decimals read as 0.005 ATOM. An
  // unknown denom is left to formatAmount.
  const value = token
    ? `${fromDecimalToUnit(coin.amount, token.decimal).toFixed()} ${token.symbol}`
    : formatAmount(coin);
  // The price is per base unit, so a denom that formatDenom has renamed gets its u back: uatom
  // becomes ATOM and then uATOM. One that it leaves alone, such as uosmo, stands as it is.
  const unit = name === coin.denom ? name : `u${name}`;
  const price = formatCosmosPrice(toBN(coin.amount).div(toBN(gas)));
  return { value, detail: `= Gas (${gas}) * Gas Price (${price} ${unit})` };
}

const NERVOS_PLACES = 8;
/**
 * One CKB is 10^8 shannons, and three more places are for thousandths. So 1000 bytes at a rate of
 * 1000 make 1000000, shown as 0.00001000 CKB.
 */
const SHANNON_THOUSANDTHS = 11;

function describeNervosFee(preview: PreviewProps): FeeText | undefined {
  const { facts, feeSize, feePrice } = preview;
  // Where the signature fixes none, a page's word would stand there.
  if (facts && !facts.fee) return undefined;
  // The signed fee goes through the same shift as the product, so both have to be in the same
  // unit.
  const fee = toBN((getSignedFee(preview) as Numeric) ?? toBN(feeSize).times(toBN(feePrice)));
  const { symbol } = DEFAULT_TOKEN_LIST.NERVOS;
  return { value: `${fee.shiftedBy(-SHANNON_THOUSANDTHS).toFixed(NERVOS_PLACES)} ${symbol}` };
}

function describeSubstrateFee({ fee, tip, decimal, symbol }: PreviewProps): FeeText {
  // The tip is added in base units before the conversion, and an empty or missing one counts as 0.
  // With 12 decimals, 1000000000 plus a tip of 2000000000 read as 0.003.
  const total = toBN(fee as Numeric).plus(toBN(tip || 0));
  return { value: `${fromDecimalToUnit(total, decimal).toFixed()} ${symbol}` };
}

type FeeReader = (preview: PreviewProps, selectedAssetToken: TokenLike) => FeeText | undefined;

/** EOS and Tron take no fee of a transfer. */
const readers: Record<WalletChainType, FeeReader | null> = {
  ETHEREUM: describeEthereumFee,
  EOS: null,
  TRON: null,
  BITCOIN: describeBitcoinFee,
  LITECOIN: describeBitcoinFee,
  BITCOINCASH: describeBitcoinFee,
  COSMOS: describeCosmosFee,
  NERVOS: describeNervosFee,
  KUSAMA: describeSubstrateFee,
  POLKADOT: describeSubstrateFee,
  // The base fee and symbol are taken out, and the remaining preview fields serve as the message
  // whose gas is reckoned.
  FILECOIN: ({ baseFee, symbol, ...message }) => ({
    value: `${calcMessageFee(message, baseFee).toFixed()} ${symbol}`,
  }),
  TEZOS: ({ fee, decimal, symbol }) => ({
    value: `${fromDecimalToUnit(fee as Numeric, decimal).toFixed()} ${symbol}`,
  }),
};

/** The fee of a transfer; nothing on chains that take none. */
export const describeFee = (preview: PreviewProps, selectedAssetToken: TokenLike): FeeText | undefined =>
  findByChain(readers, preview.chainType)?.(preview, selectedAssetToken);
