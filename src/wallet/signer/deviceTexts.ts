import { getReceiver, toChecksumAddress } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { formatTokenFee } from '@/base/format/fees';
import { formatAssetBalance, fromDecimalToUnit } from '@/base/format/numbers';
import { is } from '@/base/is';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import { formatMsgValue, formatMultiFee } from '@/chains/cosmos/format';
import { CosmosMsgType } from '@/chains/cosmos/messageTypes';
import {
  isERC20TokenTransfer,
  isERC721Transaction,
  isERC1155Transaction,
  isNonStandNftTransfer,
} from '@/chains/ethereum/callData';
import { getTransferDataFromBuildData } from '@/chains/ethereum/client';
import { formatFeeRange, isEIP1559Tx } from '@/chains/fees/eip1559';
import { isOptimistic } from '@/chains/fees/optimism';
import { calcMessageFee } from '@/chains/filecoin/fees';
import type { FilecoinMessage } from '@/native/keyStore/chains/types';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import { getBitcoinDecimal, getBitcoinSymbol, getCoin } from '@/wallet/signRequest/coin';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import type { PreviewParams, SignParams } from '@/wallet/signRequest/signRequest';

/** What the hardware wallet shows on its own screen for the user to confirm. */
export interface HWDisplayTexts {
  payment: string | undefined;
  receiver: string;
  sender: string;
  fee: string;
}

type Texts = Partial<HWDisplayTexts>;
type Formatter = (signParams: SignParams, previewParams: PreviewParams) => Texts;

interface SimpleOrder {
  amount?: Numeric;
  price?: Numeric;
  side?: string;
  total?: Numeric;
}

const MAX_PLACES = 8;

export const getSender = (signParams: SignParams, { from }: PreviewParams) =>
  from ?? (signParams.from as string | undefined) ?? '';

const withSymbol = (amount: unknown, symbol: unknown = '') => `${amount} ${symbol ?? ''}`;

/** Every digit: the user compares it with what the phone shows. */
const inUnits = (amount: unknown, decimal: unknown) =>
  fromDecimalToUnit(amount as Numeric, decimal as number).toFixed();

export const describeBitcoinLike: Formatter = (signParams, previewParams) => {
  // Omni tokens travel in Bitcoin transactions, which are paid for in Bitcoin.
  const { symbol, decimal } = DEFAULT_TOKEN_LIST[signParams.chainType as 'BITCOIN'];
  const { feeSize, feePrice, from } = previewParams;
  const tokenDecimal = getBitcoinDecimal(signParams, { from, chainId: signParams.chainId });
  return {
    payment: withSymbol(
      inUnits(signParams.amount, tokenDecimal),
      getBitcoinSymbol(signParams, previewParams),
    ),
    fee: formatTokenFee({ gas: feeSize as Numeric, feePerGas: feePrice as Numeric, decimal, symbol }),
  };
};

const findCoin = ({ chainId }: SignParams, { feeToken }: PreviewParams) =>
  getCoin({ currentNetwork: findEthereumNetwork(chainId), feeToken });

function formatOrder({ simpleOrder, quote, base }: PreviewParams): string | undefined {
  if (!simpleOrder) return undefined;
  const { amount, price, side, total } = simpleOrder as SimpleOrder;
  const symbolOf = (token: unknown) => (token as { symbol?: string } | undefined)?.symbol;
  if (side !== 'buy') {
    const shown = toBN(amount).decimalPlaces(MAX_PLACES, RoundingMode.ROUND_DOWN);
    return withSymbol(shown.toFixed(), symbolOf(base));
  }
  const known = toBN(total || 0);
  const cost = known.isZero() ? toBN(price).times(toBN(amount)) : known;
  return withSymbol(cost.toFixed(), symbolOf(quote));
}

/** A collectible by its number, which is signed: a page could call it by any name. */
function readNft(data: string): string | undefined {
  const [, id, count] = /^0x[\da-f]{136}([\da-f]{64})([\da-f]{64})?/i.exec(data) ?? [];
  if (!id) return undefined;
  const name = `NFT #${toBN(`0x${id}`).toFixed()}`;
  return isERC1155Transaction(data) && count ? `${toBN(`0x${count}`).toFixed()} x ${name}` : name;
}

function formatNft(data: string, { nonStandNFTInfo, orderInfo, dappUrl }: PreviewParams): string | undefined {
  const isStandard = isERC721Transaction(data) || isERC1155Transaction(data);
  if (!isStandard && !isNonStandNftTransfer(nonStandNFTInfo)) return undefined;
  if (!dappUrl && typeof orderInfo === 'string' && orderInfo.includes('#')) return orderInfo;
  return isStandard ? readNft(data) : undefined;
}

/** The token that a call sends; undefined when it sends none. */
function formatTokenPayment(data: string, previewParams: PreviewParams): string | undefined {
  const { decimal, symbol, nonStandNFTInfo } = previewParams;
  const nft = formatNft(data, previewParams);
  if (nft || !isERC20TokenTransfer(data, nonStandNFTInfo)) return nft;
  const { value } = getTransferDataFromBuildData(data);
  return is.nil(decimal) ? '' : withSymbol(inUnits(value, decimal), symbol);
}

/** What leaves the wallet, coins that go along with a call included. */
function formatEthereumPayment(signParams: SignParams, previewParams: PreviewParams): string {
  // A message pays nothing.
  if (!signParams.to && !signParams.gas) return '';
  const tokens = formatTokenPayment(signParams.data ?? '', previewParams);
  const coin = findCoin(signParams, previewParams);
  const value = toBN(signParams.value || 0);
  const coins = withSymbol(inUnits(value, coin.decimal), coin.symbol);
  if (tokens === undefined) return coins;
  return value.isZero() ? tokens : [tokens, coins].filter(Boolean).join(' + ');
}

function formatEthereumFee(signParams: SignParams, previewParams: PreviewParams): string {
  const { chainType, chainId, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = signParams;
  const coin = findCoin(signParams, previewParams);
  const fee = previewParams.fee as Numeric;
  if (!gas) return (fee ?? '') as string;
  if (isEIP1559Tx(signParams)) {
    const baseFeePerGas = selectFeeGearsByChain(chainType, chainId ?? '')?.baseFeePerGas ?? '0';
    const range = { gas, baseFeePerGas, maxFeePerGas, maxPriorityFeePerGas, ...coin };
    return formatFeeRange({ ...range, fiatSymbol: '', price: 0 }).tokenFee;
  }
  return isOptimistic(chainType, chainId)
    ? withSymbol(formatAssetBalance(fee, coin.decimal), coin.symbol)
    : formatTokenFee({ gas, feePerGas: gasPrice, ...coin });
}

export const describeEthereum: Formatter = (signParams, previewParams) => {
  const { chainType, to, data } = signParams;
  const { nonStandNFTInfo } = previewParams;
  const receiver = getReceiver({ to: to ?? '', data, chainType, nonStandNFTInfo });
  return {
    payment: formatOrder(previewParams) ?? formatEthereumPayment(signParams, previewParams),
    receiver: toChecksumAddress(receiver, chainType),
    sender: toChecksumAddress(getSender(signParams, previewParams), chainType),
    fee: formatEthereumFee(signParams, previewParams),
  };
};

export const describeEos: Formatter = ({ tr }, { actions, previewAmount, amount, to, symbol }) => {
  type Action = { name?: string; data?: { to?: string; quantity?: string } };
  const [action] = (actions ?? (tr as { actions?: Action[] })?.actions ?? []) as Action[];
  const isTransfer = action?.name === 'transfer';
  return {
    payment: isTransfer
      ? withSymbol(previewAmount ?? amount ?? action?.data?.quantity ?? '', symbol)
      : undefined,
    receiver: to ?? action?.data?.to ?? '',
    fee: '',
  };
};

export const describeCosmos: Formatter = ({ msgs, fee }) => {
  type Message = { typeUrl?: string; value?: { amount?: unknown; toAddress?: string; to_address?: string } };
  const [message, ...others] = (msgs ?? []) as Message[];
  const feeText = formatMultiFee(fee as Parameters<typeof formatMultiFee>[0]);
  if (message?.typeUrl !== CosmosMsgType.MsgSend || others.length > 0) return { fee: feeText };
  const { amount, toAddress, to_address } = message.value ?? {};
  return {
    payment: formatMsgValue(amount).toUpperCase(),
    receiver: toAddress ?? to_address ?? '',
    fee: feeText,
  };
};

export const describeTron: Formatter = (_signParams, { amount, symbol, to }) =>
  amount
    ? { payment: withSymbol(amount, symbol), receiver: to ?? '' }
    : { payment: '', receiver: '', sender: '', fee: '' };

export const describeSubstrate: Formatter = ({ amount, tip }, { decimal, symbol, fee }) => ({
  payment: amount ? withSymbol(inUnits(amount, decimal), symbol) : '',
  fee: fee
    ? withSymbol(formatAssetBalance(toBN(fee as Numeric).plus(toBN((tip as Numeric) || 0)), decimal), symbol)
    : '',
});

/** A replacement still carries the fee of the message that it replaces: what is signed counts. */
export const describeFilecoin: Formatter = ({ amount, input, fee, baseFee }, { symbol }) => {
  const { to = '', ...message } = (input ?? {}) as Partial<FilecoinMessage>;
  return {
    payment: withSymbol(amount, symbol),
    receiver: to,
    fee: withSymbol(message.gasFeeCap ? calcMessageFee(message, baseFee as Numeric).toFixed() : fee, symbol),
  };
};

/** The fee of Nervos counts in thousandths of the base unit. */
export const describeNervos: Formatter = ({ amount, fee }, { decimal, symbol, from = '' }) => ({
  payment: withSymbol(inUnits(amount, decimal), symbol),
  fee: withSymbol(inUnits(toBN(fee as Numeric).div(1000), decimal), symbol),
  sender: from,
});

export const describeTezos: Formatter = ({ amount, fee }, { decimal, symbol, from = '' }) => ({
  payment: withSymbol(amount, symbol),
  fee: withSymbol(inUnits(fee, decimal), symbol),
  sender: from,
});
