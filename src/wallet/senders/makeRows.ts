import { toBN } from '@/base/math';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { TxStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import type { SendParams } from './sendParams';
import { getExactTimestamp } from './sentRows';

/** What the rows of all chains without account nonces have in common; the unit is that of the chain. */
export const makeCoinRow = (txHash: string, params: SendParams, unit: string): Tx => ({
  chainType: params.chainType,
  address: params.from,
  counterparty: params.to,
  contractAddress: params.contractAddress,
  direction: 'SEND',
  txHash,
  status: TxStatus.PENDING,
  timestamp: getExactTimestamp(),
  decimal: params.decimal,
  amount: toBN(params.amount).toFixed(),
  blockNumber: -1,
  chainId: params.chainId,
  memo: params.memo || 'transfer',
  unit: params.unit || unit,
  isPaymentRead: params.isPaymentRead,
});

/** The decimals of Cosmos and Tron coins. */
const DECIMALS = 6;

/** A row that names its coin as the wallet does. */
export function makeTokenRow(txHash: string, params: SendParams): Tx {
  const { chainType, chainId, from = '', contractAddress = '' } = params;
  const token = selectAssetTokenById(
    genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress: contractAddress }),
  );
  return {
    chainType,
    address: from,
    counterparty: params.to,
    contractAddress,
    direction: 'SEND',
    txHash,
    status: TxStatus.PENDING,
    timestamp: getExactTimestamp(),
    decimal: params.decimal ?? DECIMALS,
    symbol: token?.symbol,
    unit: token?.unit,
    blockNumber: -1,
    chainId,
    rowId: -1,
    isPaymentRead: params.isPaymentRead,
  };
}
