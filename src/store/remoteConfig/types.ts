import type { ChainType } from '@/base/chainTypes';

/** One shortcut of the wallet home; `text` and `title` are text keys. */
export interface FunctionBarItem {
  text: string;
  title?: string;
  desc?: string;
  /** A web address, or a key of the kit's icons such as "icon.scan". */
  icon?: string;
  /** An app link or a web address. */
  url?: string;
  /** Name of the sheet to open. */
  modal?: string;
  extra?: { title: string; items: FunctionBarItem[] };
  /** Templates, as in "${isOffline}". */
  isOffline?: string;
  badge?: string;
  isVisible?: boolean;
}

/** Values by CAIP-2 id, by namespace, or for all under "*". */
export type NetworkConfig<Value> = Record<string, Value>;

/** Values by chain type; the layer-2 pages have a key of their own. */
export type ByChain<Value = string> = Partial<Record<ChainType | 'ZKSYNC', Value>>;
/** Values by chain type and chain id, as in "ETHEREUM_56". */
export type ByNetwork<Value = string> = Record<string, Value>;

export interface ChainFeesConfig {
  optimism?: { l1FeeScalar: number };
}

export interface FeatureToggle {
  /** Builds in store review, as in "android:2.9.5.13480". */
  hidden?: string[];
  zksync?: boolean;
}

export type GrayScaleReason = 'policy' | 'maintain' | 'comingsoon' | 'networks';

export interface GrayScale {
  disabled: boolean;
  reason?: GrayScaleReason;
  /** A page that explains the restriction. */
  url?: string;
}

/** Rules under dotted paths of screen and control names. */
export interface GrayScalesRule {
  [name: string]: GrayScalesRule | GrayScale;
}

export interface SettingsConfig {
  networkDetection?: {
    url: string;
    isVisible: boolean;
    network299Url: string;
    network299Visible: boolean;
  };
}

export interface Currency {
  unit: string;
  symbol: string;
}

export interface LinkPair {
  en: string;
  zh: string;
}

export type TorviLink = 'pairWalletLinks' | 'manageWalletLinks' | 'selectWalletLinks' | 'pairWalletTutorial';
export type TorviConfig = Partial<Record<TorviLink, LinkPair>>;

export interface DomainsWhitelist {
  VELMORA_ROOT_DOMAINS?: string[];
}

export interface TermsMetadata {
  link: string;
  name: string;
  locale: string;
  version: string;
}

export interface TermsPage {
  html: string;
}

export interface NameServiceEntry {
  name: string;
  domains: string[];
  labelName: string;
  sourceConfig: { url: string; network: 'mainnet' };
  backgroundColor: string;
}

export interface Contact {
  icon: string;
  link: string;
  text: string;
}

export interface QuandrelUrlConfig {
  buyback: string;
  entryUrl: string;
  dashboard: string;
  leaderboard: string;
  stakeMining: string;
  tradeMining: string;
  myInvitations: string;
  entryI18n: string;
  orderProtocols: string[];
  orderProtocolsLegacy: string[];
  tokenProtocolsLegacy: string[];
  estimateGasLimitScale?: number;
  percentAmountGasScale: number;
}
