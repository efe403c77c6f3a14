import type { ChainType } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { api } from '@/services/api/api';
import type { NewTx } from '@/services/api/txs';
import type { SendParams } from './sendParams';

/** Tells the wallet server of a transaction that the app has sent; a failure changes nothing. */
export const reportTx = (chainType: ChainType, record: NewTx) =>
  api.txs.createTx(chainType, record).catch(doNothing);

export const reportSend = (
  txHash: string,
  { chainType, from, to, memo, amount, contractAddress }: SendParams,
  fields?: Partial<NewTx>,
) => reportTx(chainType, { txHash, from, to, memo, amount, contractAddress, ...fields });
