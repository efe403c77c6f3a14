import { getReceiver } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { isERC20TokenTransfer } from '@/chains/ethereum/callData';
import { getTransferDataFromBuildData } from '@/chains/ethereum/client';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import type { PreviewParams, SignParams } from '@/wallet/signRequest/signRequest';

/** A scanned transaction that the phone is asked to sign: texts from outside, of which any can be missing. */
export interface OfflineRequest {
  chainType: ChainType;
  chainId?: string;
  from?: string;
  to?: string;
  /** In base units. */
  value?: string;
  data?: string;
  nonce?: string;
  gas?: string;
  gasPrice?: string;
  maxFeePerGas?: string;
  maxPriorityFeePerGas?: string;
  baseFeePerGas?: string;
  type?: string;
  /** As JSON. */
  accessList?: string;
  symbol?: string;
  decimal?: string | number;
  feeSymbol?: string;
  memo?: string;
  orderInfo?: string;
  minVersion?: string;
  /** In whole units; of chains other than Ethereum. */
  amount?: string;
}

/** What the request moves, as its signed fields tell. */
export interface OfflinePayment {
  /** In whole units; missing where the call data can't be read. */
  amount?: string;
  symbol: string;
  receiver: string;
  /** Of a token that the phone doesn't know. */
  contract?: string;
  /** What goes along with a token. */
  coins?: string;
}

const COIN = DEFAULT_TOKEN_LIST.ETHEREUM;
const MAX_DECIMALS = 255;

const findCoin = ({ chainId }: OfflineRequest) => findEthereumNetwork(chainId)?.nativeCurrency;

export const getFeeCoin = (request: OfflineRequest) => ({
  symbol: findCoin(request)?.symbol || request.feeSymbol || COIN.symbol,
  decimal: COIN.decimal,
});

/** A request could call one coin by the name of another: where the phone knows better, that counts. */
const getSymbol = ({ symbol }: OfflineRequest, known?: string) => (symbol && known) || symbol || 'UNKNOWN';

const getCallData = ({ data }: OfflineRequest) => data?.toLowerCase() ?? '';

function readCoins({ value }: OfflineRequest) {
  const amount = toBN(value || 0);
  return fromDecimalToUnit(amount.isFinite() ? amount : 0, COIN.decimal);
}

function readDecimals({ decimal }: OfflineRequest): number | undefined {
  const decimals = toBN(decimal || COIN.decimal);
  const isValid = decimals.isInteger() && decimals.gte(0) && decimals.lte(MAX_DECIMALS);
  return isValid ? decimals.toNumber() : undefined;
}

function readTokenAmount(request: OfflineRequest, known?: number): string | undefined {
  const decimals = known ?? readDecimals(request);
  try {
    const { value } = getTransferDataFromBuildData(getCallData(request));
    return decimals === undefined ? undefined : fromDecimalToUnit(value, decimals).toFixed();
  } catch {
    return undefined;
  }
}

function readTokenPayment(request: OfflineRequest): Omit<OfflinePayment, 'receiver'> {
  const { chainType, chainId, from = '', to = '' } = request;
  const id = genAssetTokenId({ chainId, chainType, walletAddress: from, tokenAddress: to });
  const token = selectAssetTokenById(id);
  const coins = readCoins(request);
  return {
    amount: readTokenAmount(request, token?.decimal),
    symbol: getSymbol(request, token?.symbol),
    contract: token ? undefined : to,
    coins: coins.gt(0) ? `${coins.toFixed()} ${getFeeCoin(request).symbol}` : undefined,
  };
}

export function readOfflinePayment(request: OfflineRequest): OfflinePayment {
  const { chainType, to = '', amount } = request;
  if (!isEthereum(chainType)) return { amount, symbol: getSymbol(request), receiver: to };
  const data = getCallData(request);
  const receiver = getReceiver({ to, data, chainType });
  if (isERC20TokenTransfer(data)) return { ...readTokenPayment(request), receiver };
  return {
    amount: readCoins(request).toFixed(),
    symbol: getSymbol(request, findCoin(request)?.symbol),
    receiver,
  };
}

/** What the signing sheet signs of the request, and what it is told besides. */
export function toSignRequest(request: OfflineRequest): [SignParams, PreviewParams] {
  const { chainType, chainId, to, value, nonce, type, accessList } = request;
  const { gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = request;
  const { from, symbol, memo, feeSymbol, baseFeePerGas, orderInfo, minVersion } = request;
  return [
    {
      chainType,
      chainId,
      to,
      value,
      nonce,
      type,
      data: getCallData(request),
      gas,
      gasPrice,
      maxFeePerGas,
      maxPriorityFeePerGas,
      ...(accessList && { accessList: JSON.parse(accessList) }),
    },
    {
      from,
      symbol,
      memo,
      feeSymbol,
      baseFeePerGas,
      orderInfo,
      minVersion,
      decimal: readDecimals(request),
    },
  ];
}
