import type { NetworkKind } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import type { SortType } from '@/store/tokens/sorting';
import type { HistoryTx, OwnTxFields, TxFee } from '@/store/transactions/historyTx';

/** Amounts in records are decimal texts in base units unless a field says otherwise. */
export type Amount = string;

export interface NetworkRpcUrlObject {
  url: string;
  state?: string | null;
}

export interface NetworkBlockExplorerTemplate {
  block: string;
  tx: string;
  address: string;
}

export interface NetworkBlockExplorer {
  name: string;
  url: string;
  standard: 'EIP3091' | 'NONE';
  template?: NetworkBlockExplorerTemplate | null;
}

export interface NetworkNativeCurrency {
  symbol: string;
  decimals: number;
  logo?: string | null;
}

export interface NetworkOmni {
  rpcUrls: string[];
  blockExplorers: NetworkBlockExplorer[];
}

/** One network of one chain family; wallets refer to it by `id`. */
export interface NetworkRecord {
  id: string;
  isSystem: boolean;
  isVisible?: boolean | null;
  selectedRpc: string;
  chainId: number | string;
  chainName: string;
  network: NetworkKind;
  rpcUrls: string[];
  rpcUrlObjs: NetworkRpcUrlObject[];
  customRpcUrlObjs: NetworkRpcUrlObject[];
  blockExplorers: NetworkBlockExplorer[];
  nativeCurrency?: NetworkNativeCurrency | null;
  iconUrls: string[];
  caip2: string;
  category: 'Layer1' | 'Layer2' | 'EVM' | 'NONE';
  chainType: ChainType;
  order?: number | null;
  omni?: NetworkOmni | null;
}

export interface ChainRecord {
  id: string;
  name?: string;
  block?: Record<string, { latest?: number; safe?: number }>;
}

export interface EosLimit {
  used: number;
  available: number;
  max: number;
}

/** Older records hold the key alone, which then is one of mode HD_SHA256. */
export type EosPublicKey = string | { publicKey: string; derivedMode: string };

/** What the app reads of a permission. */
export interface EosPermission {
  perm_name: string;
  required_auth: {
    threshold?: number;
    keys: { key: string; weight?: number }[];
    accounts?: unknown[];
    waits?: unknown[];
  };
  /** Only newer nodes name them. */
  linked_actions?: { account: string; action: string }[];
}

/** An address below a Bitcoin wallet's extended public key. */
export interface SubAddress {
  address: string;
  /** The branch and the index in it, such as "0/0". */
  derivedPath: string;
  type: string;
  used?: boolean;
}

/** Weights and amounts are asset texts such as "1.0000 EOS", or 0. */
export interface EosAccountInfo {
  selfDelegatedBandwidth: { cpuWeight: string | number; netWeight: string | number };
  refundRequest: { netWeight: string | number; cpuWeight: string | number; requestTime: string };
  /** In bytes. */
  ramQuota: number;
  ramUsage: number;
  /** In microseconds. */
  cpuLimit: EosLimit;
  /** In bytes. */
  netLimit: EosLimit;
  totalResources: { netWeight?: string; cpuWeight?: string; ramBytes?: number };
}

/** The balance is in sun. */
export interface TronAccountInfo {
  balance?: number;
  freeBandwidthPoints?: number;
  freeBandwidthPointsUsed?: number;
  frozeBandwidthPoints: number;
  frozenBandwidthPointsUsed?: number;
  totalBandwidthPoints: number;
  totalBandwidthPointsUsed: number;
  totalEnergy: number;
  totalEnergyUsed: number;
}

export interface WalletRecord {
  id: string;
  chainType: ChainType;
  address: string;
  networkConfig: { currentId: string | null };
  /** Of its keys in the key store, or of the hardware wallet. */
  fileId?: string;
  /** 2.5 where the newer key store holds the keys. */
  apiVersion?: number;
  source?: string;
  /** What may leave the wallet: kinds of secrets, joined by "|". */
  exportMode?: string;
  /** How its secret came into the app. */
  meta?: 'SourceInit' | 'v1Migration';
  name?: string;
  avatar?: number | string;
  passwordHint?: string;
  /** Of older versions. */
  backup?: unknown;
  createdAt?: number;
  enableDK?: boolean;
  biometryAuthTipVisibled?: boolean;
  tokenSortType?: SortType;
  /** Lists risky tokens as well. */
  showAllTokenSwitch?: boolean;

  network?: string;
  path?: string;
  /** Of the Bitcoin family. */
  segWit?: string;
  encXPub?: string;
  /** The one that the user receives at, and those that were derived on this phone. */
  externalAddress?: (Pick<SubAddress, 'address'> & Partial<SubAddress>) | string | null;
  localExternalAddresses?: SubAddress[];
  /** The farthest of the account's places for change that a signed payment has followed. */
  internalUsed?: number;
  isMetaReported?: boolean;

  /** Of EOS. */
  publicKeys?: EosPublicKey[];
  derivedMode?: string;
  permissions?: EosPermission[];
  accountInfo?: EosAccountInfo | TronAccountInfo;
  /** Of a hardware wallet's account, as the device has answered it. */
  tezosPublicKey?: string | { pubKey?: string } | null;
  /** The key that withdraws staked ether, and the address that stakes it. */
  publicKey?: string;
  relatedAddress?: string;
}

/** What the backend holds against a token. */
export interface RiskInfo {
  riskLevel?: number;
  message?: string;
  messageType?: string;
}

export interface AssetTokenRecord {
  id: string;
  chainType: ChainType;
  walletId: string;
  walletAddress: string;
  chainId?: number | string | null;
  address: string;
  name?: string;
  isMain?: boolean;
  symbol: string;
  decimal: number;
  /** The token's contract has named its decimals. */
  isDecimalConfirmed?: boolean;
  /** The token's contract calls itself otherwise: its address stands beside the symbol. */
  isMisnamed?: boolean;
  /** Where it comes from: the app itself, the backend's proposals or the user. */
  mode?: 'system' | 'SYSTEM' | 'USER';
  unit?: string;
  /** The name of an icon, a web address or a picture; servers may name anything. */
  logo?: unknown;
  logoUrl?: string;
  visible?: 'OPEN' | 'CLOSE';
  balance?: Amount;
  price?: string | number;
  verified?: unknown;
  /** The account holds the token or has dealt with it. */
  associated?: unknown;
  riskInfo?: RiskInfo | null;
  /** 1 for a risky token; older records carry it in place of `riskInfo`. */
  risk?: number;
  transferable?: boolean;
  messageType?: string;
  message?: string;
  precision?: number;
  defaultGas?: number | string;
  /** Of Cosmos, as the node tells them. */
  delegations?: unknown;
  undelegations?: unknown;
  rewards?: unknown;
  /** What can't be spent now of an account on Nervos. */
  locked?: Amount;
  /** Of Kusama and Polkadot. */
  availableBalance?: Amount;
  freeBalance?: Amount;
  lockedBalance?: Amount;
  vestingBalance?: Amount;
  reservedBalance?: Amount;
}

/** What the wallet server's account history tells of a transaction besides. */
type HistoryFields = Pick<
  HistoryTx,
  | 'txType'
  | 'txFrom'
  | 'txTo'
  | 'target'
  | 'value'
  | 'tokenFlow'
  | 'tokenInfo'
  | 'addressInfo'
  | 'txEvents'
  | 'return'
>;

export interface TxRecord extends HistoryFields, OwnTxFields {
  txHash: string;
  chainType?: ChainType;
  chainId?: number | string;
  address?: string;
  counterparty?: string;
  direction?: 'SEND' | 'RECEIVE';
  contractAddress?: string;
  /** Records that carry a CAIP-2 id take their key from it. */
  caip2?: string;
  walletAddress?: string;
  tokenAddress?: string | null;
  status?: string;
  /** In seconds. */
  timestamp?: number;
  /** -1 without a block. */
  blockNumber?: number | null;
  /** The height that the wallet server had reached when it told of the transaction. */
  latestBlockNumber?: number | null;
  height?: number;
  memo?: string;

  amount?: Amount;
  name?: string;
  symbol?: string;
  unit?: string;
  decimal?: number;
  tokenType?: unknown;

  /** The amount alone, or what it is made up of; Cosmos writes null for no coins. */
  fee?: Amount | TxFee | { amount: { amount: Amount }[] | null };
  gas?: Amount | number;
  gasUsed?: Amount | number;
  gasLimit?: Amount | number;
  gasPrice?: Amount | number;
  baseFeePerGas?: Amount | number;
  maxFeePerGas?: Amount | number;
  maxPriorityFeePerGas?: Amount | number;
  gasPremium?: Amount;
  gasFeeCap?: Amount;
  baseFee?: Amount;
  feeSize?: Numeric;
  feePrice?: Numeric;
  vsize?: Amount | number;
  /** What Tezos has taken for a new account. */
  burned?: Amount | number;

  /** The order of rows on the wallet server. */
  rowId?: number | string;
  /** Which of the events or actions of one transaction it is. */
  eventIndex?: number | string;
  actionNumber?: number | string;
  actionName?: unknown;
  actionData?: unknown;
  msgType?: unknown;
  /** Inputs and outputs on chains of the Bitcoin family. */
  vin?: unknown[] | null;
  vout?: unknown[] | null;

  nonce?: number | string;
  type?: number | string | null;
  /** The call. */
  data?: string | null;
  changeAddress?: string;
}

export interface ContactRecord {
  id: string;
  chainType: ChainType;
  address: string;
  name: string;
  description?: string;
  timestamp?: number;
}

export interface AllowancePendingRecord {
  id: string;
  tx: string;
  operateType: string;
  timestamp: number;
}

export interface IdentityRecord {
  identifier: string;
  ipfsId: string;
  name: string;
  email: string;
  isBackup: boolean;
  quizPassed: boolean;
  enableDK?: boolean;
}

export interface FeeGear {
  speed: string;
  gasPrice?: Amount;
  feePrice?: Amount;
  maxFeePerGas?: Amount;
  maxPriorityFeePerGas?: Amount;
  wait?: number;
}

export interface FeeGears {
  gears: FeeGear[];
  defaultGear: number;
  baseFeePerGas?: Amount;
  baseFee?: Amount;
  provider?: string;
  expiredAt?: number | string;
  updatedAt?: number | string;
  /** The level that the exchange's own trades take. */
  extra?: { quandrel?: FeeGear | null } | null;
}
