import { lazyScreen, type RouteComponent } from './lazyScreen';
import { ComingSoon } from './placeholders/ComingSoon';

/**
 * Every full screen by its route name, in the order in which the stacks register them. The names are part of
 * the app's links. `ComingSoon` marks the screens that are still to be built; a built one takes the form
 * `Setting: lazyScreen(() => import('@/components/Setting/Setting'), 'Setting')`.
 */
export const ROUTES = {
  // App shell
  Scanner: lazyScreen(() => import('@/app/scanner/Scanner'), 'Scanner'),
  QRCodePlantText: lazyScreen(() => import('@/app/scanner/QRCodePlantText'), 'QRCodePlantText'),
  Codepush: lazyScreen(() => import('@/app/updates/Codepush'), 'Codepush'),

  // Shared sheets and dialogs
  TransferWrapper: lazyScreen(() => import('@/sheets/transferAndReceive/TransferWrapper'), 'TransferWrapper'),
  WalletReceiveWrapper: lazyScreen(
    () => import('@/sheets/transferAndReceive/WalletReceiveWrapper'),
    'WalletReceiveWrapper',
  ),
  AlertModalScreen: lazyScreen(() => import('@/libs/eui/dialog/AlertModalScreen'), 'AlertModalScreen'),

  // Networks
  RPCSetting: lazyScreen(() => import('@/components/Network/RPCSetting'), 'RPCSetting'),
  Node: lazyScreen(() => import('@/components/Network/NodeScreen'), 'NodeScreen'),
  NodeDetail: lazyScreen(() => import('@/components/Network/NodeDetailScreen'), 'NodeDetailScreen'),
  CreateCustomNode: lazyScreen(
    () => import('@/components/Network/CreateCustomNodeScreen'),
    'CreateCustomNodeScreen',
  ),
  Environment: lazyScreen(() => import('@/components/Network/EnvironmentScreen'), 'EnvironmentScreen'),

  // Sign flow: each opens in its own modal stack
  SignedAddColdWalletOffline: lazyScreen(
    () => import('@/components/SignFlow/flows/SignedAddColdWalletOffline'),
    'SignedAddColdWalletOffline',
  ),
  SignFlow: lazyScreen(() => import('@/components/SignFlow/SignFlow'), 'SignFlow'),
  SignApproveAndSwapFlow: ComingSoon,

  // Identity and wallets
  Landing: lazyScreen(() => import('@/components/Wallet/import/Landing'), 'Landing'),
  WalletImport: lazyScreen(() => import('@/components/Wallet/import/WalletImport'), 'WalletImport'),
  WalletManage: ComingSoon,
  WalletDetail: ComingSoon,
  ENSInfo: ComingSoon,
  IdentityLanding: lazyScreen(() => import('@/components/Identity/IdentityLanding'), 'IdentityLanding'),
  IdentityNew: lazyScreen(() => import('@/components/Identity/IdentityNew'), 'IdentityNew'),
  IdentityRecover: lazyScreen(() => import('@/components/Identity/IdentityRecover'), 'IdentityRecover'),
  IdentityBackupGuide: lazyScreen(
    () => import('@/components/Identity/IdentityBackupGuide'),
    'IdentityBackupGuide',
  ),
  IdentityDetail: lazyScreen(() => import('@/components/Identity/IdentityDetail'), 'IdentityDetail'),
  IdentityWalletManage: lazyScreen(
    () => import('@/components/Identity/IdentityWalletManage'),
    'IdentityWalletManage',
  ),
  ExportKeystore: ComingSoon,
  ExportMnemonic: lazyScreen(() => import('@/components/Identity/ExportMnemonic'), 'ExportMnemonic'),
  ExportPrivateKey: ComingSoon,
  MnemonicValid: lazyScreen(() => import('@/components/Identity/MnemonicValid'), 'MnemonicValid'),
  WalletAddressScan: ComingSoon,
  V1Migration: ComingSoon,
  WalletBiometryAuth: lazyScreen(
    () => import('@/components/Wallet/manage/WalletBiometryAuth'),
    'WalletBiometryAuth',
  ),
  WalletsManage: ComingSoon,
  WalletCreate: ComingSoon,
  WalletCreateStep: ComingSoon,
  WalletCreateStepKpx: ComingSoon,
  IdentityWalletDerive: lazyScreen(
    () => import('@/components/Identity/IdentityWalletDerive'),
    'IdentityWalletDerive',
  ),
  BackupGuide: ComingSoon,
  MnemonicGuide: lazyScreen(() => import('@/components/Identity/MnemonicGuide'), 'MnemonicGuide'),

  // Send and fees
  TransferEthereum: lazyScreen(
    () => import('@/components/Transfer/chains/TransferEthereum'),
    'TransferEthereum',
  ),
  TransferBitcoin: ComingSoon,
  TransferLitecoin: ComingSoon,
  TransferBitcoinCash: ComingSoon,
  TransferBitcoinOmni: ComingSoon,
  TransferEos: ComingSoon,
  TransferCosmos: ComingSoon,
  TransferFilecoin: ComingSoon,
  TransferTezos: ComingSoon,
  TransferTron: ComingSoon,
  TransferNervos: ComingSoon,
  TransferKusama: ComingSoon,
  TransferPolkadot: ComingSoon,
  TransferOffline: ComingSoon,
  FeeSettingSubstrate: ComingSoon,
  FeeSettingEthereum: ComingSoon,
  FeeSettingEIP1559: ComingSoon,
  FeeSettingCosmos: ComingSoon,
  FeeSettingBitcoinLike: ComingSoon,
  FeeSettingNervos: ComingSoon,
  FeeSettingFilecoin: ComingSoon,
  TransferAdvanceSettingEthereum: lazyScreen(
    () => import('@/components/Transfer/TransferAdvanceSettingEthereum'),
    'TransferAdvanceSettingEthereum',
  ),
  TransferAdvanceSettingBitcoin: lazyScreen(
    () => import('@/components/Transfer/TransferAdvanceSettingBitcoin'),
    'TransferAdvanceSettingBitcoin',
  ),

  // Assets
  Assets: lazyScreen(() => import('@/components/Assets/home/Assets'), 'Assets'),
  WalletReceive: lazyScreen(() => import('@/components/Assets/receive/WalletReceive'), 'WalletReceive'),
  AssetTxsScreen: ComingSoon,
  AssetNew: ComingSoon,
  CustomAssetToken: ComingSoon,
  AssetSearch: ComingSoon,
  TokenList: ComingSoon,
  NFTList: lazyScreen(() => import('@/components/Assets/nft/NFTList'), 'NFTListScreen'),
  NFTDetail: ComingSoon,
  TransferNFT: ComingSoon,

  // Transaction history
  TxDetailScreen: ComingSoon,
  AccountHistory: ComingSoon,
  TransactionDetail: ComingSoon,
  TokenTxHistory: ComingSoon,
  TokenTxHistoryAll: ComingSoon,
  TokenTxAccountAll: ComingSoon,

  // DApps and WalletConnect
  Discovery: ComingSoon,
  DAppCategory: ComingSoon,
  DappSearch: ComingSoon,
  DAppSetting: ComingSoon,
  RecentDappsManage: ComingSoon,
  StarDappsManage: ComingSoon,
  DappView: ComingSoon,
  PostView: ComingSoon,
  WalletConnectSessionDetail: ComingSoon,
  WalletConnectNewSession: ComingSoon,
  WCConnectScreen: ComingSoon,
  WCSessionProposalScreen: ComingSoon,
  WCSessionDetailScreen: ComingSoon,

  // Exchange and market
  AllowanceManage: ComingSoon,
  Market: ComingSoon,
  QuandrelExRecord: ComingSoon,
  PairsAdd: ComingSoon,
  PairsManage: ComingSoon,
  MarketDetail: ComingSoon,
  Quandrel: ComingSoon,
  QuandrelRecords: ComingSoon,
  QuandrelSignFlow: ComingSoon,

  // Hardware wallet
  HardWalletSearchDevice: ComingSoon,
  HardWalletManage: ComingSoon,
  HardWalletSetupFlow: ComingSoon,
  HardWalletAuthCode: ComingSoon,
  HardWalletAppletManage: ComingSoon,

  // EOS accounts
  EosAssetTxsScreen: ComingSoon,
  EosNewAccountForm: ComingSoon,
  EosExportPrivateKeys: ComingSoon,
  EosMigrateAccount: ComingSoon,
  EosManage: ComingSoon,
  EosPermissionsManage: ComingSoon,
  EosAccountSwitch: ComingSoon,
  Bandwidth: ComingSoon,
  Ram: ComingSoon,
  EosRegisterAccount: ComingSoon,
  BankofStaked: ComingSoon,
  EosRegisterStatus: ComingSoon,

  // zkSync
  ZkHistory: ComingSoon,
  ZkTransfer: ComingSoon,
  ZkDeposit: ComingSoon,
  ZkWithdraw: ComingSoon,
  ZkWithdrawFee: ComingSoon,
  ZkTxDetail: ComingSoon,
  Explore: ComingSoon,

  // Staking
  Ethereum2StakingOverview: ComingSoon,
  StakingETH2: ComingSoon,
  NodeSelector: ComingSoon,
  PurchaseProgram: ComingSoon,
  SpendingConfirm: ComingSoon,
  RiskConfirm: ComingSoon,
  ETH2StakingOrders: ComingSoon,
  ETH2StakingValidators: ComingSoon,
  OrderDetail: ComingSoon,
  ETH2WalletManager: ComingSoon,
  StakingAddressList: ComingSoon,

  // Settings, profile and help
  HelpCenterDispatcher: ComingSoon,
  SearchPanel: ComingSoon,
  Sections: ComingSoon,
  Article: ComingSoon,
  HelpCenter: ComingSoon,
  Profile: ComingSoon,
  WalletPasswordChange: ComingSoon,
  WalletPasswordHint: ComingSoon,
  Setting: ComingSoon,
  Currency: ComingSoon,
  Language: ComingSoon,
  GesturePassword: ComingSoon,
  DoorGesture: ComingSoon,
  DoorTouchID: ComingSoon,
  DoorPassword: ComingSoon,
  About: ComingSoon,
  Notifications: ComingSoon,
  NotificationDetail: ComingSoon,
  ContactList: ComingSoon,
  ContactNew: ComingSoon,
  ContactDetail: ComingSoon,
  ContactSelectChain: ComingSoon,
  FullScreenVideo: ComingSoon,
  Feedback: ComingSoon,
  SelectQuestion: ComingSoon,
  HelpScout: ComingSoon,
  NetworkDetection: ComingSoon,
} satisfies Record<string, RouteComponent>;

export type RouteName = keyof typeof ROUTES;

export const ROUTE_NAMES = Object.keys(ROUTES) as RouteName[];
