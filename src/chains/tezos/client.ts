import type { ChainId } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_TEZOS } from '@/base/constants';
import { withoutEndSlash } from '@/chains/providers/nodeRequest';
import {
  getDefaultOperation,
  getMaxFeeForUnknowAddress,
  isApplied,
  makeAverageGas,
  pipeISOToUnixUniversalTime,
  type RunOperation,
  updateCounter,
} from '@/chains/tezos/calculation';
import { TezosConstants } from '@/chains/tezos/constants';
import { forgeBytesAtLocale } from '@/chains/tezos/forging';
import { getHost, getTezosDefaultErrorMessage } from '@/chains/tezos/host';
import type { TezosOperation, UnsignedOperation } from '@/chains/tezos/operations';
import { walletServer } from '@/chains/tezos/walletServer';
import { callKeyStore } from '@/native/bridges/kpx';
import { get, post } from '@/services/http/client';
import type { Amount, TxRecord, WalletRecord } from '@/store/models/types';
import { txStatus } from '@/store/transactions/statuses';
import { isTorviWallet } from '@/store/wallets/sources';

const { TEZOS_DEFAULT_TRANSFER, TEZOS_VALIDATION_ERRORS } = TezosConstants;

export interface TezosHeader {
  level: number;
  hash: string;
  chain_id: string;
  protocol: string;
}

export interface TezosContract {
  /** In mutez. */
  balance: Amount;
  /** The account's baker. */
  delegate?: string | null;
}

/** The fee is in mutez. */
export interface TezosEstimate {
  fee: number;
  gasLimit: number;
  storageLimit: number;
}

export interface SignedOperation extends UnsignedOperation {
  protocol: string;
  /** In the chain's text form. */
  signature: string;
}

const HEAD = '/chains/main/blocks/head';

const getFromNode = <Answer>(path: string, url = getHost()) => get<Answer>(withoutEndSlash(url) + path, {});
const postToNode = <Answer>(path: string, body: unknown) =>
  post<Answer>(getHost() + path, JSON.stringify(body));

/** Addresses also come from web pages; nothing else may get into the path. */
async function getContractField<Answer>(address: string, field = ''): Promise<Answer> {
  if (!/^[a-z\d]+$/i.test(address)) throw new Error('invalid_address');
  return getFromNode(`${HEAD}/context/contracts/${address}${field}`);
}

/** Asks the given node, else the selected one. */
export const getHeader = (url?: string) => getFromNode<TezosHeader>(`${HEAD}/header`, url);
export const getBlockNumber = async (url?: string) => (await getHeader(url)).level;
export const getHeaderHash = async () => (await getHeader()).hash;
export const getProtocol = async () => (await getHeader()).protocol;

export const getContract = (address: string) => getContractField<TezosContract>(address);

/** In mutez. */
export const getBalance = async (address: string) => (await getContract(address)).balance;

export async function getDelegateByAddress(address: string): Promise<string | null> {
  try {
    return (await getContract(address)).delegate ?? null;
  } catch {
    return null;
  }
}

/** 0 also for an account that can't be read. */
export async function getBalanceByAddress(address: string): Promise<number> {
  try {
    return Number(await getContractField(address, '/balance')) || 0;
  } catch {
    return 0;
  }
}

export const isNewAddress = async (address: string) => (await getBalanceByAddress(address)) === 0;

/** The public key that the chain knows of the account; null before its first operation. */
export async function getManager(address: string): Promise<string | null> {
  try {
    const key = await getContractField<string>(address, '/manager_key');
    return key.includes('null') ? null : key;
  } catch (failure) {
    // How the request client tells an empty answer.
    if ((failure as Error).message === 'null response') return null;
    throw failure;
  }
}

export const getCounter = (address: string) => getContractField<string>(address, '/counter');

/** Accounts of the hardware wallet hold their key, as the device has answered it. */
function getHardwareKey({ tezosPublicKey }: Partial<WalletRecord>): string {
  const key = typeof tezosPublicKey === 'string' ? tezosPublicKey : tezosPublicKey?.pubKey;
  if (!key) throw new Error('not found public_key from hardwallet');
  return key;
}

export async function getPublicKey(address: string, wallet: Partial<WalletRecord>): Promise<string> {
  if (isTorviWallet(wallet.source)) return getHardwareKey(wallet);
  const account = { id: wallet.fileId, address, chainType: chainTypes.TEZOS };
  return (await callKeyStore('get_public_key', account)).publicKey || '';
}

export const initOperation = async (address: string, manager: string | null, publicKey: string) =>
  getDefaultOperation({ source: address, counter: await getCounter(address) }, manager, publicKey);

/** All that a transfer form needs of the chain before it knows receiver and amount. */
export async function preLoadGroup(address: string, wallet: Partial<WalletRecord>) {
  const [header, manager, delegate] = await Promise.all([
    getHeader(),
    getManager(address),
    getDelegateByAddress(address),
  ]);
  const publicKey = manager ? '' : await getPublicKey(address, wallet);
  const operations = await initOperation(address, manager, publicKey);
  return { operations, header: { ...header, delegate }, manager };
}

/** The chain takes no operation that needs more. */
const MAX_GAS = 1_040_000;

/** Lets the node try the operations. The first payment to an address needs extra gas. */
export async function simulate(
  contents: TezosOperation[],
  chainId: string,
  branch: string,
  needsExtraGas = false,
): Promise<TezosEstimate> {
  const { SIMULTATION_PRIVATE: signature, EXTRA_GAS, STORAGE_LIMIT } = TEZOS_DEFAULT_TRANSFER;
  const answer = await postToNode<{ contents: RunOperation[] }>(`${HEAD}/helpers/scripts/run_operation`, {
    operation: { contents, branch, signature },
    chain_id: chainId,
  });
  const estimate = makeAverageGas(answer.contents);
  // Also the fee: no node may ask for any amount.
  if (!(estimate <= MAX_GAS)) throw new Error('fetch fee failed.');
  const fee = estimate + (needsExtraGas ? 5 * EXTRA_GAS : 0);
  return { fee, gasLimit: fee, storageLimit: STORAGE_LIMIT };
}

/** The estimate when no simulation succeeds. */
export const simulateConstant = (): TezosEstimate => ({
  fee: getMaxFeeForUnknowAddress(),
  gasLimit: TEZOS_DEFAULT_TRANSFER.GAS_LIMIT,
  storageLimit: TEZOS_DEFAULT_TRANSFER.STORAGE_LIMIT,
});

export const checkAndUpdateCounter = async (operations: TezosOperation[], address: string) =>
  updateCounter(operations, await getCounter(address), address);

/** The bytes to sign, in hex: the node's own, once they are known to say what the operations say. */
export async function forgeOperation(contents: TezosOperation[], branch: string): Promise<string> {
  const operation = { branch, contents };
  const [bytes, expected] = await Promise.all([
    postToNode<string>(`${HEAD}/helpers/forge/operations`, operation),
    (async () => [forgeBytesAtLocale(operation), forgeBytesAtLocale(operation, false)])(),
  ]);
  if (!expected.includes(bytes)) throw new Error(TEZOS_VALIDATION_ERRORS.FORGE_MISMATCH);
  return bytes;
}

/** True when the node would carry out all of the operation. */
export async function preapplyOperation(operation: SignedOperation): Promise<true> {
  const answer = await postToNode<{ contents?: RunOperation[] }[]>(`${HEAD}/helpers/preapply/operations`, [
    operation,
  ]);
  if (!Array.isArray(answer)) throw new Error('Uncatched error in preapply');
  if (!answer[0]?.contents?.every(isApplied)) throw new Error(getTezosDefaultErrorMessage());
  return true;
}

const HASH_LENGTH = 51;

/** The operation has not been sent. */
export class PreapplyError extends Error {}

/** Sends an operation, whose signed bytes are in hex; answers with its hash. */
export async function injectOperation(operation: SignedOperation, signedBytes: string): Promise<string> {
  await preapplyOperation(operation).catch((failure) => {
    throw new PreapplyError(failure?.message || 'preally error');
  });
  const answer = await postToNode<unknown>('/injection/operation', signedBytes);
  if (typeof answer === 'string' && answer.length === HASH_LENGTH) return answer;
  throw new Error(typeof answer === 'string' ? answer : JSON.stringify(answer));
}

export interface TezosTxListQuery {
  address: string;
  rowId?: number | string | null;
  direction?: string;
  status?: string;
  chainId?: ChainId;
}

interface HistoryEntry {
  is_success: boolean;
  sender: string;
  receiver: string;
  time: string;
  fee: Amount;
  txHash: string;
  [field: string]: unknown;
}

/** The fields of a `Tx`, beside those of the wallet server. */
export type TezosTx = Omit<TxRecord, 'timestamp'> & { status: string; timestamp: string };

function toTx(
  { is_success, sender, receiver, time, ...entry }: HistoryEntry,
  address: string,
  chainId: ChainId,
): TezosTx {
  const isReceived = address === receiver;
  return {
    ...entry,
    chainId,
    status: is_success ? txStatus.success : txStatus.failed,
    fee: entry.fee,
    baseFee: entry.fee,
    timestamp: pipeISOToUnixUniversalTime(time),
    unit: 'XTZ',
    direction: isReceived ? 'RECEIVE' : 'SEND',
    counterparty: isReceived ? sender : receiver,
    decimal: DEFAULT_TOKEN_LIST.TEZOS.decimal,
    address,
    chainType: chainTypes.TEZOS,
    msgType: '',
    contractAddress: ADDRESS_TEZOS,
  };
}

export async function getTxListByAddress(queries: TezosTxListQuery[]): Promise<TezosTx[]> {
  const entries = await walletServer.getTxListByAddress<HistoryEntry[] | null>(queries);
  const { address = '', chainId = '' } = queries[0] ?? {};
  return (entries ?? []).map((entry) => toTx(entry, address, chainId));
}

/** Nothing while the wallet server doesn't know the operation. */
export async function getTxByHash(
  txHash: string,
  address = '',
  chainId: ChainId = '',
): Promise<TezosTx | undefined> {
  const answer = await walletServer.getTxByHash<HistoryEntry[] | HistoryEntry | null>({ txHash });
  const entry = Array.isArray(answer) ? answer[0] : answer;
  return entry ? toTx(entry, address, chainId) : undefined;
}
