import type { Amount } from '@/app/models/types';
import {
  askBalance,
  askBlockNumber,
  askFeeSize,
  askTransaction,
  askUnspent,
  broadcast,
  type EstimateMode,
  type ServedWallet,
} from '@/chains/bitcoin/family';

const CHAIN = 'LITECOIN';

export const getBlockNumber = (url?: string) => askBlockNumber(CHAIN, url);
export const sendRawTransaction = (signed: string) => broadcast(CHAIN, signed);
export const getRawTransaction = (hash: string) => askTransaction(CHAIN, hash);
export const getBalance = (address: string) => askBalance(CHAIN, address);
export const getUnspend = (wallet: ServedWallet, amount: Amount, feePrice: Amount) =>
  askUnspent(CHAIN, wallet, { amount, feePrice });
export const getFeeSize = (wallet: ServedWallet, estimateMode: EstimateMode) =>
  askFeeSize(CHAIN, wallet, { estimateMode });

export const litecoinClient = {
  getBlockNumber,
  sendRawTransaction,
  getRawTransaction,
  getBalance,
  getUnspend,
  getFeeSize,
};
