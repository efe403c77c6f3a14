import type { ChainId } from '@/base/caip2';
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_FILECOIN } from '@/base/constants';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import {
  calcFee,
  calcMessageFee,
  type FilecoinFees,
  FilecoinUnit,
  GASLIMIT_ADDR_AMOUNT_DOES_NOT_ENOUGH,
  GASLIMIT_NOT_FOUND_ACTOR_FALLBACK,
} from '@/chains/filecoin/fees';
import type { LotusClient } from '@/chains/providers/filecoinRpc';
import { providerRegistry } from '@/chains/providers/providers';
import type { FilecoinMessage, FilecoinTxOutput } from '@/native/keyStore/chains/types';
import type { Amount, TxRecord } from '@/store/models/types';
import { txStatus } from '@/store/transactions/statuses';

export {
  calcFee,
  FilecoinUnit,
  formatFee,
  GASLIMIT_ADDR_AMOUNT_DOES_NOT_ENOUGH,
  GASLIMIT_NOT_FOUND_ACTOR_FALLBACK,
} from '@/chains/filecoin/fees';

/** Exit codes of messages; all others are failures. */
export const FilecoinMessageStatus = { SUCCESS: 0 } as const;

/** The id of a message, as nodes write it. */
interface Cid {
  '/': string;
}

/** What a node tells of a message; what only messages in a block have is optional. */
export interface FilecoinReceipt {
  CID: Cid;
  From: string;
  To: string;
  Nonce: number;
  Value: Amount;
  Height?: number;
  Receipt?: { ExitCode: number; GasUsed: number };
}

export interface FilecoinTxListQuery {
  addresses: string[];
  rowId?: number | string | null;
  direction?: string;
  status?: string;
  chainId?: ChainId;
}

/** A message as the wallet server's history tells it; one that waits in the pool has no blocks. */
interface HistoryEntry {
  blocks?: { baseFee: Amount; timestamp: number; height: number }[] | null;
  cid: string;
  from: string;
  to: string;
  value: Amount;
  gasFeeCap: Amount;
  gasPremium: Amount;
  gasLimit: number;
  gasUsed: number;
  exit: number;
  nonce: number;
  rowId: number | string;
}

/** The fields of a `Tx`; `fee` is in FIL. */
export type FilecoinTx = TxRecord & { status: string; height: number };

function getClient<Client>(client: Client | undefined): Client {
  if (!client) throw new Error('network_request_failed');
  return client;
}

const getLotus = () => getClient(providerRegistry.fil.lotus);
const getWalletServer = () => getClient(providerRegistry.fil.bcdb);

export const getBlockNumberByLotus = async (lotus: Pick<LotusClient, 'chainHead'>): Promise<number> =>
  (await lotus.chainHead<{ Height: number }>()).Height;

export const getBlockNumber = async () => getBlockNumberByLotus(getLotus());

/** In attoFIL. */
export const getBalance = async (address: string) => getLotus().walletBalance<Amount>([address]);

export const getNonce = async (address: string): Promise<number> =>
  (await getLotus().stateGetActor<{ Nonce: number }>([address, []])).Nonce;

export const getRawTransaction = async (cid: string) =>
  getLotus().ChainGetMessage<FilecoinReceipt>([{ '/': cid }]);

/** Null until a block holds the message, or one that has replaced it; `Message` names which. */
export const stateSearchMsg = async (cid: string) =>
  getLotus().StateSearchMsg<(Pick<FilecoinReceipt, 'Height' | 'Receipt'> & { Message: Cid }) | null>([
    { '/': cid },
  ]);

export async function getTransactionReceipt(cid: string): Promise<FilecoinReceipt> {
  const message = await getRawTransaction(cid);
  const found = await stateSearchMsg(cid);
  return { ...message, ...(found?.Message['/'] === cid && found) };
}

export const gasEstimateFeeCap = async (message: object) =>
  getLotus().gasEstimateFeeCap<Amount>([message, 0, []]);

/** Nodes take amounts as texts, but counts as numbers alone. */
const toNodeMessage = (message: FilecoinMessage) => ({
  Version: 0,
  To: message.to,
  From: message.from,
  Nonce: Number(message.nonce),
  Value: message.value,
  GasLimit: Number(message.gasLimit),
  GasFeeCap: message.gasFeeCap,
  GasPremium: message.gasPremium,
  Method: Number(message.method ?? 0),
  Params: message.params || null,
});

/** Answers with the message's id. */
export async function sendRawTransaction(
  message: FilecoinMessage,
  { type, data }: FilecoinTxOutput['signature'],
): Promise<string> {
  const signed = { Message: toNodeMessage(message), Signature: { Type: type, Data: data } };
  return (await getLotus().mpoolPush<Cid>([signed]))['/'];
}

/** What the message may need, with a tenth to spare; a negative number for what no node can estimate. */
export async function getGasLimit({
  to,
  from,
  value,
}: {
  to: string;
  from: string;
  value: Amount;
}): Promise<number> {
  try {
    const estimate = await getLotus().gasEstimateGasLimit<Numeric>([
      { To: to, From: from, Value: value },
      [],
    ]);
    const limit = toBN(estimate).times('1.1').integerValue(RoundingMode.ROUND_DOWN);
    if (!limit.gt(0)) throw new Error('invalid_response');
    return limit.toNumber();
  } catch (failure) {
    const { message } = failure as Error;
    if (message.includes('actor not found')) return GASLIMIT_NOT_FOUND_ACTOR_FALLBACK;
    if (message.includes('actor balance less than needed')) return GASLIMIT_ADDR_AMOUNT_DOES_NOT_ENOUGH;
    throw failure;
  }
}

function toTx(entry: HistoryEntry, address = '', chainId: ChainId = ''): FilecoinTx | undefined {
  const block = entry.blocks?.[0];
  if (!block) return undefined;
  const { baseFee, timestamp, height } = block;
  const { rowId, nonce, gasFeeCap, gasLimit, gasPremium, gasUsed, from, to } = entry;
  const isReceived = address === to;
  return {
    chainId,
    rowId,
    nonce,
    baseFee,
    fee: calcFee(toBN(baseFee).plus(gasPremium), gasUsed).toFixed(),
    gasFeeCap,
    gasLimit,
    gasPremium,
    status: Number(entry.exit) === FilecoinMessageStatus.SUCCESS ? txStatus.success : txStatus.failed,
    timestamp,
    unit: 'FIL',
    amount: entry.value,
    direction: isReceived ? 'RECEIVE' : 'SEND',
    counterparty: isReceived ? from : to,
    decimal: 18,
    address,
    height,
    chainType: chainTypes.FILECOIN,
    msgType: '',
    txHash: entry.cid,
    contractAddress: ADDRESS_FILECOIN,
  };
}

/** Without the messages that no block holds yet: the app's own records stand for these. */
export async function getTxListByAddress(query: FilecoinTxListQuery): Promise<FilecoinTx[]> {
  const entries = await getWalletServer().getTxListByAddress<HistoryEntry[] | null>(query);
  return (entries ?? []).flatMap((entry) => toTx(entry, query.addresses[0], query.chainId) ?? []);
}

/** Nothing until a block holds the message. */
export async function getTxByHash(
  cid: string,
  address?: string,
  chainId?: ChainId,
): Promise<FilecoinTx | undefined> {
  const entry = await getWalletServer().getTxByHash<HistoryEntry | null>({ cid });
  return entry ? toTx(entry, address, chainId) : undefined;
}

export const getConfiguration = async () => getWalletServer().getConfiguration<{ maxFee: Amount }>();

/** Whether a message would cost more than the wallet server finds sane; without its answer none does. */
export async function isFeeExcessive(message: FilecoinFees, baseFee: Numeric): Promise<boolean> {
  const configuration = await getConfiguration().catch(() => undefined);
  const maxFee = toBN(configuration?.maxFee);
  return maxFee.gt(0) && FilecoinUnit.FIL(calcMessageFee(message, baseFee)).toAttoFIL().gt(maxFee);
}
