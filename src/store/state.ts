import type { Action } from 'redux';
import type { ThunkAction, ThunkDispatch } from 'redux-thunk';
import type { IdentityRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import type { DbState } from '@/store/tables';

type Environment = 'DEVELOPMENT' | 'STAGING' | 'PRODUCTION';

/** A paired hardware device. */
export interface TorviDevice {
  /** Its Bluetooth address, also the file id of its wallets. */
  id: string;
  name?: string;
  /** Of its firmware. */
  version?: string;
}

/** An EOS wallet that has its keys, but no account yet. */
export interface EosPendingAccount extends Partial<WalletRecord> {
  fileId: string;
}

export interface CreatingEosAccount {
  accountName: string;
  fileId: string;
  orderNo?: string;
  /** In seconds. */
  timestamp: number;
  /** Of the payment in ether, with the account that it came from. */
  txHash?: string;
  payer?: string;
  nonce?: number | string;
  /** What it is paid with. */
  payment?: string;
}

export interface WalletState {
  currentWalletId: string | null;
  torvis: TorviDevice[];
  eosPendingAccounts: EosPendingAccount[];
  creatingEOSAccounts: CreatingEosAccount[];
  eosPendingAccount: EosPendingAccount | null;
}

export interface AssetTokenState {
  /** Lists by `genTokenKey`: server tokens, new tokens and the user's order of token ids. */
  token: Record<string, unknown[]>;
  /** DeFi assets by wallet address and chain id joined by "-". */
  defi: Record<string, unknown>;
}

export interface DistributionInfo {
  branchName: string;
  distributionHash: string;
  locale: string;
  timestamp: string;
}

export interface LatestVersion {
  version?: string;
}

export interface DeviceState {
  settings: {
    locale: string;
    translation: Record<string, string>;
    distributionInfo: DistributionInfo;
    currency: string;
  };
  security: { enabledTouchID: boolean; gesturePassword: string; attempts: number };
  version: {
    skips: Record<string, { version: string; lastTimestamp: number }>;
    latest: LatestVersion;
  };
  privacyMode: boolean;
  authToken: string | null;
  authTokenTimestamp: number | null;
  pushToken: string | null;
  feedback: { email: string };
  biometricMode: string | null;
  sensorAppInstalled: boolean;
  isNewInstalled: boolean;
  usedVersions: string[];
}

export interface SearchEntry {
  keyword: string;
}

export interface DappRow {
  id: string;
  logo?: string | null;
  host?: string | null;
  name?: string | null;
  url?: string | null;
  time?: number | null;
  chainType?: string | null;
}

export interface DappState {
  searchHistory: SearchEntry[];
  recentDapps: DappRow[];
  starDapps: DappRow[];
}

/** A custom network of an older version whose category has changed. */
export interface MigratedNetwork {
  caip2: string;
  name: string;
  source: string;
  dest: string;
}

export interface NetworkState {
  networks: NetworkRecord[];
  migrated: MigratedNetwork[];
  settings: { isNewMigrate: boolean };
}

type PairId = number | string;

export interface ExchangePairState {
  addedOptional: Record<Environment, PairId[]>;
  removedOptional: Record<Environment, PairId[]>;
  watchlist: PairId[];
  rates: Record<string, unknown>;
}

/** Fields may be missing: a created identity replaces the slice as it is. */
export type IdentityState = IdentityRecord;

export interface InstantExRecordsState {
  visited: string[];
  iexVisited: string[];
  quandrelVisited: string[];
}

export interface MarketScreenDataState {
  list: unknown[];
  news: unknown[];
}

export interface HelpCenterState {
  categoryList: unknown[];
  hotQuestionList: unknown[];
}

export interface QuandrelState {
  addressBookV5: Record<string, string>;
  networkId: number;
  erc20ProxyContractAddress: string;
  exchangeContractAddress: string;
  wethContractAddress: string;
  orderExpirationSeconds: number;
  mmOrderExpirationSeconds: number;
  /** In percent. */
  feeFactor: number;
  /** Whether the exchange wants its fee shown beside the rate. */
  showFeeFactor?: boolean;
  slippageValue: number;
  slippageConfig: { min: number; max: number; step: number; default: number };
  userSetSlippageConfig: { default: number };
  counts: number;
  newFeatures: Record<string, boolean>;
  defaultGas: number;
  percentAmountGasScale: number;
  urlConfig: {
    buyback: string;
    dashboard: string;
    leaderboard: string;
    stakeMining: string;
    tradeMining: string;
    myInvitations: string;
    entryUrl: string | null;
    entryI18n: unknown;
  };
  apiConfig: {
    otc: string;
    market: string;
    restful: string;
    txPower: string;
    exchange: string;
    marketV2: string;
    publisher: string;
    referralPool: string;
  };
}

export interface QuandrelToken {
  contractAddress: string;
  logo: string;
  opposites: unknown[];
  symbol: string;
}

export interface QuandrelTokensState {
  tokens: QuandrelToken[];
}

/** Starts one sign request. */
export type SignTask = () => void;

export interface TransactionQueueState {
  taskQueue: SignTask[];
}

export interface NotificationRow {
  id: string;
  category: string;
  timestamp: number;
  isRead?: boolean | null;
  isOpen?: boolean | null;
}

export interface NotificationState {
  notifications: NotificationRow[];
}

/** Parsed LocalData values by key. */
export type LocalDataState = Record<string, unknown>;

export type PlaceholderState = Record<string, never>;

export interface RootState {
  db: DbState;
  chain: PlaceholderState;
  wallet: WalletState;
  assetToken: AssetTokenState;
  tx: PlaceholderState;
  device: DeviceState;
  dapp: DappState;
  contact: PlaceholderState;
  network: NetworkState;
  exchangePair: ExchangePairState;
  identity: IdentityState;
  instantExRecords: InstantExRecordsState;
  marketScreenData: MarketScreenDataState;
  helpCenter: HelpCenterState;
  allowancePending: PlaceholderState;
  quandrel: QuandrelState;
  quandrelTokens: QuandrelTokensState;
  transactionQueue: TransactionQueueState;
  notification: NotificationState;
  localData: LocalDataState;
}

export type Thunk<Result = void> = ThunkAction<Result, RootState, undefined, Action>;
export type StoreDispatch = ThunkDispatch<RootState, undefined, Action>;
