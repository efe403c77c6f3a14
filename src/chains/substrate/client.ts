import type { ChainType } from '@/base/chainTypes';
import { providerRegistry } from '@/chains/providers/providers';
import {
  findPlace,
  isPayloadEncoded,
  type Payload,
  pickPayload,
  type SubstrateChain,
} from '@/chains/substrate/payload';
import { jsonrpc, post } from '@/services/http/client';
import { getBlockchainHost, getSubstrateAssemblyHost } from '@/services/http/hosts';
import type { Amount } from '@/store/models/types';

const providers = { KUSAMA: 'ksm', POLKADOT: 'dot' } as const;

/** In the chain's smallest unit. */
export interface SubstrateBalance {
  freeBalance: Amount;
  reservedBalance: Amount;
  availableBalance: Amount;
}

export interface SubstrateBlock {
  /** The number is a hex text. */
  header: { number: string };
}

export interface RuntimeVersion {
  specVersion: number;
  transactionVersion: number;
}

export interface PaymentQuery {
  to: string;
  amount: Amount;
  tip: Amount | number;
  nonce: number;
  chainType: ChainType;
}

export interface MethodQuery {
  chainType: ChainType;
  method: string;
  /** Of the chain that the call is for: another one's calls have other numbers. */
  genesisHash: string;
}

export interface DecodedMethod {
  method: { sectionName: string; methodName: string; meta?: { args: { name: string }[] } };
  args: unknown;
}

interface MethodAnswer {
  decodedData: DecodedMethod;
  /** Of the chain whose calls the service has read. */
  genesisHash?: string;
}

/** A service that names no chain reads all calls as those of the old ones. */
const isReadFor = (asked: string, told?: string): boolean =>
  told === undefined ? !findPlace(asked)?.isHub : told.toLowerCase() === asked.toLowerCase();

const askAssembly = <Answer>(operation: string, body: object) =>
  post<Answer>(`${getSubstrateAssemblyHost()}/api/v1/substrate/${operation}`, body);

function makeClient(chainType: SubstrateChain) {
  const askNode = <Result>(method: string, params: unknown[]) =>
    jsonrpc.get<Result>(providerRegistry[providers[chainType]].rpcUrl, method, params);
  const askServer = <Result>(method: string, params: unknown[]) =>
    jsonrpc.get<Result>(getBlockchainHost(chainType), `wallet.${method}`, params);

  return {
    /** The latest block without a hash. */
    getBlock: async (hash?: string) =>
      (await askNode<{ block: SubstrateBlock }>('chain_getBlock', [hash ?? null])).block,

    /** That of the latest block without a number; 0 gives the genesis hash. */
    getBlockHash: (blockNumber?: number | string) =>
      askNode<string>('chain_getBlockHash', [blockNumber ?? null]),

    getFee: (extrinsic: string) => askNode<{ partialFee: Amount }>('payment_queryInfo', [extrinsic]),
    getNonce: (address: string) => askNode<number>('account_nextIndex', [address]),
    getRuntimeVersion: () => askNode<RuntimeVersion>('state_getRuntimeVersion', []),

    /** Answers with the hash. */
    sendRawTransaction: (extrinsic: string) => askNode<string>('author_submitExtrinsic', [extrinsic]),

    /** How far the wallet server has read the chain. */
    getBlockNumber: () => askServer<number>('getPulledBlockNumber', []),
    getBalance: (address: string) => askServer<SubstrateBalance>('getBalance', [{ addresses: [address] }]),
    getTxListByAddress: (address: string) =>
      askServer<Record<string, unknown>[] | null>('getTxListByAddress', [{ addresses: [address] }]),
    getTxByHash: ({
      address,
      txHash,
      eventIndex,
    }: {
      address?: string;
      txHash: string;
      eventIndex?: unknown;
    }) =>
      askServer<{ status?: string } | null>('getTxByHash', [{ addresses: [address], txHash, eventIndex }]),
    checkLatestVersion: ({ specVersion }: Pick<RuntimeVersion, 'specVersion'>) =>
      askServer<unknown>('checkLatestVersion', [{ specVersion }]),
    /** An account that holds less is removed with all it has. */
    getExistentialDeposit: () => askServer<Amount>('getExistentialDeposit', []),

    /** The bytes to sign, in hex. */
    async payloadToRaw({ payload }: { chainType: ChainType; payload: Payload }): Promise<string> {
      if (findPlace(payload.genesisHash)?.chainType !== chainType) throw new Error('invalid_tx');
      const body = { chainType, payload: pickPayload(payload) };
      const { rawData } = await askAssembly<{ rawData: string }>('payloadToRaw', body);
      if (!isPayloadEncoded(payload, rawData)) throw new Error('invalid_tx');
      return rawData;
    },

    /** The signed extrinsic, in hex. */
    async assembleSignature({ sign, payload }: { sign: string; payload: object }): Promise<string> {
      const body = { sign, payload: pickPayload(payload) };
      return (await askAssembly<{ signedTx: string }>('assembleSignature', body)).signedTx;
    },

    async decodeMethod(query: MethodQuery): Promise<DecodedMethod> {
      const { decodedData, genesisHash } = await askAssembly<MethodAnswer>('decodeMethod', query);
      if (!isReadFor(query.genesisHash, genesisHash)) throw new Error('invalid_response');
      return decodedData;
    },

    paymentInfo: (query: PaymentQuery) => askAssembly<{ partialFee: Amount }>('paymentInfo', query),
  };
}

export const kusamaClient = makeClient('KUSAMA');
export const polkadotClient = makeClient('POLKADOT');
