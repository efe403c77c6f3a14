import { chainTypes } from '@/base/chainTypes';
import { isValidURL } from '@/base/validators';
import { selectSettings } from '@/store/localData/globalSelectors';
import type { RouteParams } from '@/ui/navigation/navTarget';

const page = ['url', 'title', 'id', 'dappName', 'logo', 'chainType', 'from', 'addLocaleParams'] as const;
const eosResource = ['walletId', 'action'] as const;

type LinkedRoutes = { [Name in keyof RouteParams]?: readonly (keyof RouteParams[Name])[] };

/**
 * The screens that a link may open, each with the parameters that it may set. Anyone can write a link: no
 * screen is here that takes a secret, a function, an amount or a receiver, or that signs.
 */
const linkedRoutes: Record<string, readonly string[]> = {
  Market: ['tabIndex'],
  MarketTab: ['tabIndex'],
  Assets: [],
  Discovery: [],
  Profile: [],

  TransferWrapper: [],
  WalletReceiveWrapper: [],
  AssetNew: [],
  AssetSearch: [],
  CustomAssetToken: [],
  TokenList: ['category'],
  NFTList: [],
  AssetTxsScreen: ['assetTokenId', 'title'],
  EosAssetTxsScreen: ['assetTokenId', 'title'],
  AccountHistory: [],
  TokenTxHistoryAll: ['tokenId'],
  TokenTxAccountAll: [],

  Landing: [],
  WalletsManage: [],
  WalletCreate: [],
  WalletImport: ['chainType', 'mode'],
  WalletManage: ['walletId'],
  WalletAddressScan: ['walletId'],
  IdentityDetail: [],
  IdentityWalletManage: [],
  Node: [],
  NodeDetail: ['chainType'],

  DappView: page,
  PostView: page,
  DappSearch: ['keyword'],
  DAppSetting: [],
  RecentDappsManage: [],
  StarDappsManage: [],
  WalletConnectSessionDetail: [],
  WCSessionDetailScreen: [],

  Quandrel: ['makerSymbol', 'takerSymbol', 'source'],
  QuandrelRecords: [],
  AllowanceManage: ['protocol'],
  PairsAdd: [],
  PairsManage: [],

  HardWalletSearchDevice: [],
  HardWalletManage: ['id'],
  EosManage: ['walletId'],
  EosPermissionsManage: ['walletId'],
  EosAccountSwitch: eosResource,
  Bandwidth: eosResource,
  Ram: eosResource,
  BankofStaked: ['walletId', 'cpuAvailable', 'cpuLimit'],
  Explore: [],
  StakingETH2: [],
  Ethereum2StakingOverview: [],

  Setting: [],
  Currency: [],
  Language: [],
  About: [],
  Notifications: [],
  ContactList: ['chainType'],
  ContactNew: ['chainType', 'address'],
  ContactDetail: ['id'],
  HelpCenter: [],
  HelpCenterDispatcher: ['id', 'title', 'type'],
  SearchPanel: [],
  Sections: ['id', 'title'],
  Feedback: ['term'],
  SelectQuestion: [],
  FullScreenVideo: ['url'],
  HelpScout: [],
  NetworkDetection: [],
} satisfies LinkedRoutes;

/** What these show is a chain's. */
const chainScreens = ['NodeDetail', 'WalletImport'];

type Params = Record<string, string>;

/** The parameters that the screen gets from a link; nothing when the link may not open it. */
export function getLinkedParams(screen: string, params: Params): Params | undefined {
  if (!Object.hasOwn(linkedRoutes, screen)) return undefined;
  // The diagnosis page is always the configured one.
  if (screen === 'NetworkDetection') {
    const uri = selectSettings().networkDetection?.network299Url;
    return uri ? { uri } : undefined;
  }
  if (linkedRoutes[screen]?.includes('url') && !isValidURL(params.url)) return undefined;
  if (chainScreens.includes(screen) && !Object.hasOwn(chainTypes, params.chainType ?? '')) return undefined;
  const allowed = ['screen', ...(linkedRoutes[screen] ?? [])];
  return Object.fromEntries(Object.entries(params).filter(([name]) => allowed.includes(name)));
}
