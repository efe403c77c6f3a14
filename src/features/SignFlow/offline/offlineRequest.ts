import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { toBN } from '@/base/math';
import type { Facts } from '@/wallet/signer/facts/facts';
import { readFactsOffline } from '@/wallet/signer/facts/readFacts';
import { seal } from '@/wallet/signer/seal';
import { getEthereumParams } from '@/wallet/signer/signParameters';
import { getCoin } from '@/wallet/signRequest/coin';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';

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

const COIN = DEFAULT_TOKEN_LIST.ETHEREUM;
const MAX_DECIMALS = 255;

export const getFeeCoin = ({ chainId, feeSymbol }: OfflineRequest) =>
  getCoin({ currentNetwork: findEthereumNetwork(chainId), feeToken: { symbol: feeSymbol } });

const getCallData = ({ data }: OfflineRequest) => data?.toLowerCase() ?? '';

function readDecimals({ decimal }: OfflineRequest): number | undefined {
  const decimals = toBN(decimal || COIN.decimal);
  const isValid = decimals.isInteger() && decimals.gte(0) && decimals.lte(MAX_DECIMALS);
  return isValid ? decimals.toNumber() : undefined;
}

/** What the signature would do; nothing for a request that can't be signed. */
export function readOfflineFacts(request: OfflineRequest): Facts | undefined {
  const decimal = readDecimals(request);
  if (decimal === undefined) return undefined;
  try {
    const [signParams, { from = '' }] = toSignRequest(request);
    const sealed = seal(getEthereumParams(signParams, { address: from }));
    const { symbol, feeSymbol } = request;
    return readFactsOffline(sealed, { token: { symbol: symbol || 'UNKNOWN', decimal }, coin: feeSymbol });
  } catch {
    return undefined;
  }
}

/** What the signing sheet signs of the request, and what it is told besides. Only Ethereum is signed offline. */
export function toSignRequest(request: OfflineRequest): [TransactionParams<'ETHEREUM'>, PreviewParams] {
  if (!isEthereum(request.chainType)) throw new Error('invalid_chainType');
  const { chainId, to, value, nonce, type, accessList } = request;
  const { gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = request;
  const { from, symbol, memo, feeSymbol, baseFeePerGas, orderInfo, minVersion } = request;
  return [
    {
      chainType: 'ETHEREUM',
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
      // Who cancels a payment pays himself nothing, and may do so.
      ...(toBN(value || 0).isZero() && { amount: 0 }),
    },
  ];
}
