import { getBlockchainHost } from '@/services/http/hosts';
import { createEosNode, type EosNode } from './eosNode';
import { createEosTransactionApi, type EosTransactionApi } from './eosTransactions';
import { type BCDBClient, FilecoinRPCProvider, type LotusClient } from './filecoinRpc';
import { createTronWebByProvider, type TronWeb } from './tronWeb';

export interface Provider {
  rpcUrl: string;
  setProvider(url: string): void;
}

const makeProvider = (onChange?: (url: string) => void): Provider => {
  const provider: Provider = {
    rpcUrl: '',
    setProvider(url) {
      provider.rpcUrl = url;
      onChange?.(url);
    },
  };
  return provider;
};

const btc = {
  rpcUrl: '',
  omniRpcUrl: '' as string | undefined,
  setProvider(url: string, omniUrl?: string): void {
    btc.rpcUrl = url;
    btc.omniRpcUrl = omniUrl;
  },
};

const fil = {
  lotus: undefined as LotusClient | undefined,
  bcdb: undefined as BCDBClient | undefined,
  setProvider(lotusUrl: string, walletServerUrl = getBlockchainHost('FILECOIN')): void {
    const provider = new FilecoinRPCProvider(lotusUrl, walletServerUrl);
    fil.lotus = provider.getLotusClient();
    fil.bcdb = provider.getBCDBClient();
  },
};

export const tronWebHolder: { tronWeb?: TronWeb } = {};

export function initTronWeb(url: string): void {
  tronWebHolder.tronWeb = createTronWebByProvider(url);
}

/**
 * The node of each chain family but Ethereum: the one selected for the family's most recent network. Clients
 * read it for every request and keep no copy.
 */
export const providerRegistry = {
  btc,
  ltc: makeProvider(),
  bch: makeProvider(),
  ckb: makeProvider(),
  cosmos: makeProvider(),
  ksm: makeProvider(),
  dot: makeProvider(),
  xtz: makeProvider(),
  trx: makeProvider(initTronWeb),
  fil,
};

export const eosApi = {
  jsonRpc: undefined as EosNode | undefined,
  /** Packs and reads transactions; holds no keys. */
  api: undefined as EosTransactionApi | undefined,
  setProvider(url: string): void {
    eosApi.jsonRpc = createEosNode(url);
    eosApi.api = createEosTransactionApi(eosApi.jsonRpc);
  },
};
