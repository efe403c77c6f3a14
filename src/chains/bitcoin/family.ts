import { replaceAddrPrefix } from '@/base/addresses/cashAddress';
import { type ChainType, isBitcoinCash } from '@/base/chainTypes';
import { toBN } from '@/base/math';
import { providerRegistry } from '@/chains/providers/providers';
import type { Utxo } from '@/native/keyStore/chains/types';
import { jsonrpc } from '@/services/http/client';
import { getBlockchainHost } from '@/services/http/hosts';
import { genWalletId } from '@/store/models/ids';
import type { Amount, WalletRecord } from '@/store/models/types';
import { selectWalletById } from '@/store/wallets/walletSelectors';

export type BitcoinFamily = Extract<ChainType, 'BITCOIN' | 'LITECOIN' | 'BITCOINCASH'>;

/** An account as the wallet server knows it: by its extended public key. */
export type ServedWallet = Pick<WalletRecord, 'address' | 'encXPub' | 'segWit'>;

/** "TOTAL": for sending the whole balance. */
export type EstimateMode = 'RECOMMENDED' | 'TOTAL';

export interface RawTransaction {
  confirmations?: number;
  txid?: string;
  /** With witnesses. */
  hash?: string;
  hex?: string;
  vout?: { n: number; value: number }[];
  /** Of Omni transactions alone. */
  valid?: boolean;
}

export interface UnspentQuery {
  amount: Amount;
  feePrice: Amount;
  outputSize?: number;
  /** Of Omni transfers. */
  feeMode?: string;
  propertyId?: number | '';
}

/** What the server chose to pay an amount with. */
export interface UnspentAnswer {
  unspents: Utxo[];
  feeSize: number;
  /** The last of the account's places that has received change; the next one follows it. */
  internalUsed: number;
}

const providers = { BITCOIN: 'btc', LITECOIN: 'ltc', BITCOINCASH: 'bch' } as const;

const askNode = <Result>(
  chainType: BitcoinFamily,
  method: string,
  params: unknown[],
  url = providerRegistry[providers[chainType]].rpcUrl,
) => jsonrpc.get<Result>(url, method, params);

export const askServer = <Result>(service: BitcoinFamily | 'OMNI', method: string, params: unknown[]) =>
  jsonrpc.get<Result>(getBlockchainHost(service), `wallet.${method}`, params);

export const toAccount = (chainType: BitcoinFamily, { address, encXPub, segWit }: ServedWallet) => ({
  addresses: [isBitcoinCash(chainType) ? replaceAddrPrefix(address) : address],
  encXPub,
  segWit,
});

export const askBlockNumber = (chainType: BitcoinFamily, url?: string) =>
  askNode<number>(chainType, 'getblockcount', [], url);

export const broadcast = (chainType: BitcoinFamily, signed: string) =>
  askNode<string>(chainType, 'sendrawtransaction', [signed]);

export const askTransaction = (chainType: BitcoinFamily, hash: string) =>
  askNode<RawTransaction>(chainType, 'getrawtransaction', [hash, 1]);

export async function askBalance(chainType: BitcoinFamily, address: string): Promise<Amount> {
  const wallet = selectWalletById(genWalletId(chainType, address));
  if (!wallet) throw new Error('can_not_find_wallet');
  return askServer(chainType, 'getBalance', [toAccount(chainType, { ...wallet, address })]);
}

/** Recoveries pass over 20 places without coins, and a new phone doesn't know whether the first has any. */
const LONGEST_STEP = 18;

/** The server's word for where the change goes, as far as a recovery would look for coins there. */
function readInternalUsed(chainType: BitcoinFamily, address: string, told: unknown): number {
  const known = selectWalletById(genWalletId(chainType, address))?.internalUsed ?? 0;
  const place = Number(told ?? Number.NaN);
  return Number.isInteger(place) && place >= -1 ? Math.min(place, known + LONGEST_STEP) : known;
}

/** The coins to pay with. Tokens that live on Bitcoin have a server of their own. */
export async function askUnspent(
  chainType: BitcoinFamily,
  wallet: ServedWallet,
  payment: UnspentQuery,
  service: BitcoinFamily | 'OMNI' = chainType,
): Promise<UnspentAnswer> {
  const query = { ...toAccount(chainType, wallet), ...payment };
  const { unspents, feeSize, internalUsed } = await askServer<UnspentAnswer>(service, 'getUnspent', [query]);
  // Some servers write numbers as texts.
  return {
    unspents: unspents.map((coin) => ({ ...coin, vout: Number(coin.vout) })),
    feeSize: Number(feeSize),
    internalUsed: readInternalUsed(chainType, wallet.address, internalUsed),
  };
}

export const askFeeSize = async (
  chainType: BitcoinFamily,
  wallet: ServedWallet,
  estimate: { estimateMode: EstimateMode; outputSize?: number },
) => Number(await askServer(chainType, 'getFeeSize', [{ ...toAccount(chainType, wallet), ...estimate }]));

const makeClient = (chainType: 'LITECOIN' | 'BITCOINCASH') => ({
  /** Asks the given node, else the selected one. */
  getBlockNumber: (url?: string) => askBlockNumber(chainType, url),
  sendRawTransaction: (signed: string) => broadcast(chainType, signed),
  getRawTransaction: (hash: string) => askTransaction(chainType, hash),
  getBalance: (address: string) => askBalance(chainType, address),
  /** The server reckons with the usual outputs: what longer ones cost is asked for with the amount. */
  async getUnspend(wallet: ServedWallet, amount: Amount, feePrice: Amount, outputSize = 0) {
    const asked = toBN(feePrice).times(outputSize).plus(toBN(amount)).toFixed();
    const answer = await askUnspent(chainType, wallet, { amount: asked, feePrice });
    return { ...answer, feeSize: answer.feeSize + outputSize };
  },
  getFeeSize: async (wallet: ServedWallet, estimateMode: EstimateMode, outputSize = 0) =>
    (await askFeeSize(chainType, wallet, { estimateMode })) + outputSize,
});

export const litecoinClient = makeClient('LITECOIN');
export const bitcoinCashClient = makeClient('BITCOINCASH');
