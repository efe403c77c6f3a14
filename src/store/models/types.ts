import type { NetworkKind } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import type { TxFee } from '@/store/transactions/historyTx';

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

export interface WalletRecord {
  id: string;
  chainType: ChainType;
  address: string;
  networkConfig: { currentId: string | null; showAllTokenSwitch?: boolean };
  fileId?: string;
  name?: string;
  source?: string;
  exportMode?: string;
  avatar?: number | string;
  passwordHint?: string;
  backup?: unknown;
  createdAt?: number;
  encXPub?: string;
  externalAddress?: { address: string; type?: string; derivedPath?: string } | string | null;
  localExternalAddresses?: unknown[];
  segWit?: string;
  /** The farthest of the account's places for change that a signed payment has followed. */
  internalUsed?: number;
  publicKeys?: EosPublicKey[];
  accountInfo?: unknown;
  permissions?: unknown[];
  derivedMode?: string;
  meta?: unknown;
  enableDK?: boolean;
  biometryAuthTipVisibled?: boolean;
  tokenSortType?: string;
  [field: string]: unknown;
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

export interface TxRecord {
  id?: string;
  chainType?: ChainType;
  chainId?: number | string;
  address?: string;
  counterparty?: string;
  direction?: 'SEND' | 'RECEIVE';
  contractAddress?: string;
  txHash: string;
  status?: string;
  amount?: Amount;
  fee?: Amount | TxFee;
  timestamp?: number;
  memo?: string;
  nonce?: number | string;
  speedTo?: string;
  speedFrom?: string;
  /** Records that carry a CAIP-2 id take their key from it. */
  caip2?: string;
  walletAddress?: string;
  tokenAddress?: string;
  /** JSON text of further fields. */
  ext?: string;
  [field: string]: unknown;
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
