import type { BitcoinLike } from '@/native/keyStore/chains/bitcoinAddress';
import { version } from '../../package.json';
import type { CosmosState } from './cosmos';
import { type EosState, makeEosState } from './eosAccounts';
import { type ExchangeState, makeExchangeState } from './exchangePrices';
import type { TakenOrder } from './exchangeRelayer';
import type { FilecoinState } from './filecoin';
import type { NervosState } from './nervos';
import type { OmniState } from './omni';
import type { StakingOrder } from './staking';
import type { SubstrateState } from './substrate';
import type { TezosState } from './tezos';
import type { TronState } from './tron';
import type { ZksyncState } from './zksync';

export interface Notification {
  id: number | string;
  category: string;
  /** In seconds. */
  timestamp: number;
  displayGroup?: 'wallet' | 'system';
  [field: string]: unknown;
}

export interface Profile {
  email: string;
  quizPassed: boolean;
}

/** An output of a Bitcoin-like chain that can be spent; the amount is in satoshis. */
export interface Coin {
  /** A script means the same on several chains. */
  chainType: BitcoinLike;
  txHash: string;
  vout: number;
  amount: number;
  /** In hexadecimal. */
  script: string;
}

/** Where the coins of a payment came from and went to. */
export interface CoinTx {
  txHash: string;
  inputs: Coin[];
  outputs: Coin[];
  /** In seconds. */
  timestamp: number;
  blockNumber: number;
}

/** What the backend remembers. Tests and developers change it at will while the network runs. */
export interface State {
  /** Whether callers without a valid login token get HTTP 401. */
  requiresLogin: boolean;
  /** The valid login tokens; clear them to let every login expire. */
  tokens: Set<string>;
  /** Registrations by device token. */
  devices: Map<string, unknown>;
  /** Profiles by the identifier of the identity. */
  profiles: Map<string, Profile>;
  notifications: Notification[];
  /** What the identities keep in their spaces, by space and path. */
  files: Map<string, string>;
  /** What users think of the help centre's articles. */
  votes: { id: number; article: number; value: number }[];
  /** Pictures by the token that names them in a ticket. */
  uploads: Map<string, { fileName: string; bytes: Buffer }>;
  /** What users have asked the help desk. */
  tickets: { id: number; [field: string]: unknown }[];
  riskDomains: { domain: string; level: 'WARNING' | 'BLOCK' }[];
  /** What the security service knows, by address in lower case. */
  addressInfo: Map<string, { type: 'normal' | 'warning' | 'block'; message: string }>;
  /** What the app has told of its own sends: on Ethereum and Goerli by hash, on the other chains as a list. */
  submittedTxs: Map<string, { memo?: string; [field: string]: unknown }>;
  reportedTxs: { txHash: string; [field: string]: unknown }[];
  /** The coins of Bitcoin, Litecoin and Bitcoin Cash, and the heights and bytes of transactions by hash. */
  bitcoin: { coins: Coin[]; sent: Map<string, number>; raw: Map<string, string>; txs: CoinTx[] };
  /** The tokens on Bitcoin. */
  omni: OmniState;
  cosmos: CosmosState;
  eos: EosState;
  exchange: ExchangeState;
  filecoin: FilecoinState;
  nervos: NervosState;
  /** Of Kusama and Polkadot. */
  substrate: SubstrateState;
  tezos: TezosState;
  tron: TronState;
  /** Of zkSync on Ethereum and on Goerli. */
  zksync: { mainnet: ZksyncState; goerli: ZksyncState };
  /** What the staking provider has been asked for, oldest first. */
  stakingOrders: StakingOrder[];
  /** The orders that the exchange has taken, by their `executeTxHash`. */
  orders: Map<string, TakenOrder>;
  latestVersion: {
    version: string;
    forceUpdate: boolean;
    alert: boolean;
    checkFrequency: number;
    downloadUrl: string;
    title: string;
    body: string;
    changelog: string;
  };
}

const makeZksyncState = (): ZksyncState => ({ accounts: new Map(), operations: [], lastBlock: 0 });

export const makeState = (): State => ({
  requiresLogin: false,
  tokens: new Set(),
  devices: new Map(),
  profiles: new Map(),
  notifications: [],
  files: new Map(),
  votes: [],
  uploads: new Map(),
  tickets: [],
  riskDomains: [
    { domain: 'risky.example', level: 'WARNING' },
    { domain: 'stolen.example', level: 'BLOCK' },
  ],
  addressInfo: new Map(),
  submittedTxs: new Map(),
  reportedTxs: [],
  bitcoin: { coins: [], sent: new Map(), raw: new Map(), txs: [] },
  omni: { tokens: [], balances: new Map(), sent: new Map() },
  cosmos: { accounts: new Map(), messages: [] },
  eos: makeEosState(),
  exchange: makeExchangeState(),
  filecoin: { accounts: new Map(), messages: [] },
  nervos: { cells: [], sent: [], given: new Map() },
  substrate: { accounts: new Map(), transfers: [] },
  tezos: { accounts: new Map(), forged: new Map(), sent: [] },
  tron: { accounts: new Map(), transfers: [], branch: 1 },
  zksync: { mainnet: makeZksyncState(), goerli: makeZksyncState() },
  stakingOrders: [],
  orders: new Map(),
  latestVersion: {
    version,
    forceUpdate: false,
    alert: false,
    checkFrequency: 86_400,
    downloadUrl: '',
    title: '',
    body: '',
    changelog: '',
  },
});
