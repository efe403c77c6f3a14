/*
 * Maps route names to components without running the screens' modules: apart from
 * `IdentityLanding`, each entry is a `lazyScreen` wrapper that calls its `import()` on first mount
 * or when `loadScreen` is given the entry. A key and its export may differ, as with `Node` and
 * `NodeScreen`, and several keys may share a module, as `TransferBitcoin` and `TransferLitecoin`
 * do; each key still has its own loader. `IdentityLanding` has no loader, so `loadScreen` resolves
 * for it at once. `firstScreen.ts` picks one entry by name and later hands over the whole table
 * for idle loading, while `routeParams.ts` derives each screen's parameters from the entry types.
 */
import { IdentityLanding } from '@/features/Identity/IdentityLanding';
import { lazyScreen, type RouteComponent } from './lazyScreen';

/**
 * Every full screen by its route name, in the order in which the stacks register them. The names are part of
 * the app's links.
 */
export const ROUTES = {
  // App shell
  Scanner: lazyScreen(() => import('@/app/scanner/Scanner'), 'Scanner'),
  QRCodePlantText: lazyScreen(() => import('@/app/scanner/QRCodePlantText'), 'QRCodePlantText'),
  Codepush: lazyScreen(() => import('@/app/updates/Codepush'), 'Codepush'),

  // Shared sheets and dialogs
  TransferWrapper: lazyScreen(
    () => import('@/features/sheets/transferAndReceive/TransferWrapper'),
    'TransferWrapper',
  ),
  WalletReceiveWrapper: lazyScreen(
    () => import('@/features/sheets/transferAndReceive/WalletReceiveWrapper'),
    'WalletReceiveWrapper',
  ),
  AlertModalScreen: lazyScreen(() => import('@/ui/dialog/AlertModalScreen'), 'AlertModalScreen'),

  // Networks
  RPCSetting: lazyScreen(() => import('@/features/Network/RPCSetting'), 'RPCSetting'),
  Node: lazyScreen(() => import('@/features/Network/NodeScreen'), 'NodeScreen'),
  NodeDetail: lazyScreen(() => import('@/features/Network/NodeDetailScreen'), 'NodeDetailScreen'),
  CreateCustomNode: lazyScreen(
    () => import('@/features/Network/CreateCustomNodeScreen'),
    'CreateCustomNodeScreen',
  ),
  Environment: lazyScreen(() => import('@/features/Network/EnvironmentScreen'), 'EnvironmentScreen'),

  // Sign flow: each opens in its own modal stack
  SignedAddColdWalletOffline: lazyScreen(
    () => import('@/features/SignFlow/flows/SignedAddColdWalletOffline'),
    'SignedAddColdWalletOffline',
  ),
  SignFlow: lazyScreen(() => import('@/features/SignFlow/SignFlow'), 'SignFlow'),
  SignApproveAndSwapFlow: lazyScreen(
    () => import('@/features/SignFlow/approveAndSwap/SignApproveAndSwapFlow'),
    'SignApproveAndSwapFlow',
  ),

  // Identity and wallets
  Landing: lazyScreen(() => import('@/features/Wallet/import/Landing'), 'Landing'),
  WalletImport: lazyScreen(() => import('@/features/Wallet/import/WalletImport'), 'WalletImport'),
  WalletManage: lazyScreen(() => import('@/features/Wallet/manage/WalletManage'), 'WalletManage'),
  WalletDetail: lazyScreen(() => import('@/features/Wallet/manage/WalletDetail'), 'WalletDetail'),
  ENSInfo: lazyScreen(() => import('@/features/Wallet/manage/ENSInfo'), 'ENSInfo'),
  // The first screen of all: it comes with the first script.
  IdentityLanding,
  IdentityNew: lazyScreen(() => import('@/features/Identity/IdentityNew'), 'IdentityNew'),
  IdentityRecover: lazyScreen(() => import('@/features/Identity/IdentityRecover'), 'IdentityRecover'),
  IdentityBackupGuide: lazyScreen(
    () => import('@/features/Identity/IdentityBackupGuide'),
    'IdentityBackupGuide',
  ),
  IdentityDetail: lazyScreen(() => import('@/features/Identity/IdentityDetail'), 'IdentityDetail'),
  IdentityWalletManage: lazyScreen(
    () => import('@/features/Identity/IdentityWalletManage'),
    'IdentityWalletManage',
  ),
  ExportKeystore: lazyScreen(() => import('@/features/Wallet/manage/ExportKey'), 'ExportKeystore'),
  ExportMnemonic: lazyScreen(() => import('@/features/Identity/ExportMnemonic'), 'ExportMnemonic'),
  ExportPrivateKey: lazyScreen(() => import('@/features/Wallet/manage/ExportKey'), 'ExportPrivateKey'),
  MnemonicValid: lazyScreen(() => import('@/features/Identity/MnemonicValid'), 'MnemonicValid'),
  WalletAddressScan: lazyScreen(
    () => import('@/features/Wallet/manage/WalletAddressScan'),
    'WalletAddressScan',
  ),
  V1Migration: lazyScreen(() => import('@/features/Wallet/import/V1Migration'), 'V1Migration'),
  WalletBiometryAuth: lazyScreen(
    () => import('@/features/Wallet/manage/WalletBiometryAuth'),
    'WalletBiometryAuth',
  ),
  WalletsManage: lazyScreen(() => import('@/features/Wallet/list/WalletsManage'), 'WalletsManage'),
  WalletCreate: lazyScreen(() => import('@/features/Wallet/create/WalletCreate'), 'WalletCreate'),
  WalletCreateStep: lazyScreen(() => import('@/features/Wallet/create/WalletCreateStep'), 'WalletCreateStep'),
  WalletCreateStepKpx: lazyScreen(
    () => import('@/features/Wallet/create/WalletCreateStep'),
    'WalletCreateStep',
  ),
  IdentityWalletDerive: lazyScreen(
    () => import('@/features/Identity/IdentityWalletDerive'),
    'IdentityWalletDerive',
  ),
  BackupGuide: lazyScreen(() => import('@/features/Wallet/manage/BackupGuide'), 'BackupGuide'),
  MnemonicGuide: lazyScreen(() => import('@/features/Identity/MnemonicGuide'), 'MnemonicGuide'),

  // Send and fees
  TransferEthereum: lazyScreen(
    () => import('@/features/Transfer/chains/TransferEthereum'),
    'TransferEthereum',
  ),
  TransferBitcoin: lazyScreen(() => import('@/features/Transfer/chains/TransferBitcoin'), 'TransferBitcoin'),
  TransferLitecoin: lazyScreen(
    () => import('@/features/Transfer/chains/TransferBitcoin'),
    'TransferLitecoin',
  ),
  TransferBitcoinCash: lazyScreen(
    () => import('@/features/Transfer/chains/TransferBitcoin'),
    'TransferBitcoinCash',
  ),
  TransferBitcoinOmni: lazyScreen(
    () => import('@/features/Transfer/chains/TransferBitcoinOmni'),
    'TransferBitcoinOmni',
  ),
  TransferEos: lazyScreen(() => import('@/features/Transfer/chains/TransferEos'), 'TransferEos'),
  TransferCosmos: lazyScreen(() => import('@/features/Transfer/chains/TransferCosmos'), 'TransferCosmos'),
  TransferFilecoin: lazyScreen(
    () => import('@/features/Transfer/chains/TransferFilecoin'),
    'TransferFilecoin',
  ),
  TransferTezos: lazyScreen(() => import('@/features/Transfer/chains/TransferTezos'), 'TransferTezos'),
  TransferTron: lazyScreen(() => import('@/features/Transfer/chains/TransferTron'), 'TransferTron'),
  TransferNervos: lazyScreen(() => import('@/features/Transfer/chains/TransferNervos'), 'TransferNervos'),
  TransferKusama: lazyScreen(() => import('@/features/Transfer/chains/TransferKusama'), 'TransferKusama'),
  TransferPolkadot: lazyScreen(
    () => import('@/features/Transfer/chains/TransferPolkadot'),
    'TransferPolkadot',
  ),
  TransferOffline: lazyScreen(() => import('@/features/SignFlow/offline/TransferOffline'), 'TransferOffline'),
  FeeSettingSubstrate: lazyScreen(
    () => import('@/features/FeeSetting/FeeSettingSubstrate'),
    'FeeSettingSubstrate',
  ),
  FeeSettingEthereum: lazyScreen(
    () => import('@/features/FeeSetting/FeeSettingEthereum'),
    'FeeSettingEthereum',
  ),
  FeeSettingEIP1559: lazyScreen(() => import('@/features/FeeSetting/FeeSettingEIP1559'), 'FeeSettingEIP1559'),
  FeeSettingCosmos: lazyScreen(() => import('@/features/FeeSetting/FeeSettingCosmos'), 'FeeSettingCosmos'),
  FeeSettingBitcoinLike: lazyScreen(
    () => import('@/features/FeeSetting/FeeSettingBitcoinLike'),
    'FeeSettingBitcoinLike',
  ),
  FeeSettingNervos: lazyScreen(() => import('@/features/FeeSetting/FeeSettingNervos'), 'FeeSettingNervos'),
  FeeSettingFilecoin: lazyScreen(
    () => import('@/features/FeeSetting/FeeSettingFilecoin'),
    'FeeSettingFilecoin',
  ),
  TransferAdvanceSettingEthereum: lazyScreen(
    () => import('@/features/Transfer/TransferAdvanceSettingEthereum'),
    'TransferAdvanceSettingEthereum',
  ),
  TransferAdvanceSettingBitcoin: lazyScreen(
    () => import('@/features/Transfer/TransferAdvanceSettingBitcoin'),
    'TransferAdvanceSettingBitcoin',
  ),

  // Assets
  Assets: lazyScreen(() => import('@/features/Assets/home/Assets'), 'Assets'),
  WalletReceive: lazyScreen(() => import('@/features/Assets/receive/WalletReceive'), 'WalletReceive'),
  AssetTxsScreen: lazyScreen(() => import('@/features/Assets/asset/AssetTxsScreen'), 'AssetTxsScreen'),
  AssetNew: lazyScreen(() => import('@/features/Assets/tokens/AssetNew'), 'AssetNew'),
  CustomAssetToken: lazyScreen(() => import('@/features/Assets/tokens/CustomAssetToken'), 'CustomAssetToken'),
  AssetSearch: lazyScreen(() => import('@/features/Assets/tokens/AssetSearch'), 'AssetSearch'),
  TokenList: lazyScreen(() => import('./dragScreens'), 'TokenList'),
  NFTList: lazyScreen(() => import('@/features/Assets/nft/NFTList'), 'NFTListScreen'),
  NFTDetail: lazyScreen(() => import('@/features/Assets/nft/detail/NFTDetail'), 'NFTDetail'),
  TransferNFT: lazyScreen(() => import('@/features/Assets/nft/transfer/TransferNFT'), 'TransferNFT'),

  // Transaction history
  TxDetailScreen: lazyScreen(() => import('@/features/TxHistory/detail/TxDetailScreen'), 'TxDetailScreen'),
  AccountHistory: lazyScreen(() => import('@/features/TxHistory/AccountHistory'), 'AccountHistory'),
  TransactionDetail: lazyScreen(
    () => import('@/features/TxHistory/detail/TransactionDetail'),
    'TransactionDetail',
  ),
  TokenTxHistory: lazyScreen(() => import('@/features/Assets/asset/TokenTxHistory'), 'TokenTxHistory'),
  TokenTxHistoryAll: lazyScreen(() => import('@/features/TxHistory/TokenTxHistoryAll'), 'TokenTxHistoryAll'),
  TokenTxAccountAll: lazyScreen(() => import('@/features/TxHistory/TokenTxAccountAll'), 'TokenTxAccountAll'),

  // DApps and WalletConnect
  Discovery: lazyScreen(() => import('@/features/Dapp/catalogue/Discovery'), 'Discovery'),
  DAppCategory: lazyScreen(() => import('@/features/Dapp/catalogue/DAppCategory'), 'DAppCategory'),
  DappSearch: lazyScreen(() => import('@/features/Dapp/catalogue/DappSearch'), 'DappSearch'),
  DAppSetting: lazyScreen(() => import('@/features/Dapp/settings/DAppSetting'), 'DAppSetting'),
  RecentDappsManage: lazyScreen(
    () => import('@/features/Dapp/settings/RecentDappsManage'),
    'RecentDappsManage',
  ),
  StarDappsManage: lazyScreen(() => import('./dragScreens'), 'StarDappsManage'),
  DappView: lazyScreen(() => import('@/features/Dapp/webView/DappView'), 'DappView'),
  PostView: lazyScreen(() => import('@/features/Dapp/webView/DappView'), 'DappView'),
  WalletConnectSessionDetail: lazyScreen(
    () => import('@/features/WalletConnect/v1/WalletConnectSessionDetail'),
    'WalletConnectSessionDetail',
  ),
  WalletConnectNewSession: lazyScreen(
    () => import('@/features/WalletConnect/v1/WalletConnectNewSession'),
    'WalletConnectNewSession',
  ),
  WCConnectScreen: lazyScreen(() => import('@/features/WalletConnect/v2/WCConnectScreen'), 'WCConnectScreen'),
  WCSessionProposalScreen: lazyScreen(
    () => import('@/features/WalletConnect/v2/WCSessionProposalScreen'),
    'WCSessionProposalScreen',
  ),
  WCSessionDetailScreen: lazyScreen(
    () => import('@/features/WalletConnect/v2/WCSessionDetailScreen'),
    'WCSessionDetailScreen',
  ),

  // Exchange and market
  AllowanceManage: lazyScreen(
    () => import('@/features/Exchange/allowance/AllowanceManage'),
    'AllowanceManage',
  ),
  Market: lazyScreen(() => import('@/features/Market/Market'), 'Market'),
  QuandrelExRecord: lazyScreen(
    () => import('@/features/Exchange/orders/records/QuandrelExRecord'),
    'QuandrelExRecord',
  ),
  PairsAdd: lazyScreen(() => import('@/features/Market/PairsAdd'), 'PairsAdd'),
  PairsManage: lazyScreen(() => import('./dragScreens'), 'PairsManage'),
  MarketDetail: lazyScreen(() => import('@/features/Market/MarketDetail'), 'MarketDetail'),
  Quandrel: lazyScreen(() => import('@/features/Market/Quandrel'), 'Quandrel'),
  QuandrelRecords: lazyScreen(
    () => import('@/features/Exchange/orders/records/QuandrelRecords'),
    'QuandrelRecords',
  ),
  QuandrelSignFlow: lazyScreen(
    () => import('@/features/Exchange/orders/confirm/QuandrelSignFlow'),
    'QuandrelSignFlow',
  ),

  // Hardware wallet
  HardWalletSearchDevice: lazyScreen(
    () => import('@/features/HardWallet/HardWalletSearchDevice'),
    'HardWalletSearchDevice',
  ),
  HardWalletManage: lazyScreen(() => import('@/features/HardWallet/HardWalletManage'), 'HardWalletManage'),
  HardWalletSetupFlow: lazyScreen(
    () => import('@/features/HardWallet/SetupFlow/HardWalletSetupFlow'),
    'HardWalletSetupFlow',
  ),
  HardWalletAuthCode: lazyScreen(
    () => import('@/features/HardWallet/HardWalletAuthCode'),
    'HardWalletAuthCode',
  ),
  HardWalletAppletManage: lazyScreen(
    () => import('@/features/HardWallet/HardWalletAppletManage'),
    'HardWalletAppletManage',
  ),

  // EOS accounts
  EosAssetTxsScreen: lazyScreen(
    () => import('@/features/Eos/history/EosAssetTxsScreen'),
    'EosAssetTxsScreen',
  ),
  EosNewAccountForm: lazyScreen(
    () => import('@/features/Eos/accounts/EosNewAccountForm'),
    'EosNewAccountForm',
  ),
  EosExportPrivateKeys: lazyScreen(
    () => import('@/features/Eos/accounts/EosExportPrivateKeys'),
    'EosExportPrivateKeys',
  ),
  EosMigrateAccount: lazyScreen(
    () => import('@/features/Eos/accounts/EosMigrateAccount'),
    'EosMigrateAccount',
  ),
  EosManage: lazyScreen(() => import('@/features/Eos/resources/EosManage'), 'EosManage'),
  EosPermissionsManage: lazyScreen(
    () => import('@/features/Eos/accounts/EosPermissionsManage'),
    'EosPermissionsManage',
  ),
  EosAccountSwitch: lazyScreen(() => import('@/features/Eos/accounts/EosAccountSwitch'), 'EosAccountSwitch'),
  Bandwidth: lazyScreen(() => import('@/features/Eos/resources/Bandwidth'), 'Bandwidth'),
  Ram: lazyScreen(() => import('@/features/Eos/resources/Ram'), 'Ram'),
  EosRegisterAccount: lazyScreen(
    () => import('@/features/Eos/accounts/EosRegisterAccount'),
    'EosRegisterAccount',
  ),
  BankofStaked: lazyScreen(() => import('@/features/Eos/resources/BankofStaked'), 'BankofStaked'),
  EosRegisterStatus: lazyScreen(
    () => import('@/features/Eos/accounts/EosRegisterStatus'),
    'EosRegisterStatus',
  ),

  // zkSync
  ZkHistory: lazyScreen(() => import('@/features/Zksync/ZkHistory'), 'ZkHistory'),
  ZkTransfer: lazyScreen(() => import('@/features/Zksync/payments/ZkTransfer'), 'ZkTransfer'),
  ZkDeposit: lazyScreen(() => import('@/features/Zksync/payments/ZkDeposit'), 'ZkDeposit'),
  ZkWithdraw: lazyScreen(() => import('@/features/Zksync/payments/ZkWithdraw'), 'ZkWithdraw'),
  ZkWithdrawFee: lazyScreen(() => import('@/features/Zksync/payments/ZkWithdrawFee'), 'ZkWithdrawFee'),
  ZkTxDetail: lazyScreen(() => import('@/features/Zksync/ZkTxDetail'), 'ZkTxDetail'),
  Explore: lazyScreen(() => import('@/features/Zksync/Explore'), 'Explore'),

  // Staking
  Ethereum2StakingOverview: lazyScreen(
    () => import('@/features/Staking/Ethereum2StakingOverview'),
    'Ethereum2StakingOverview',
  ),
  StakingETH2: lazyScreen(() => import('@/features/Staking/StakingETH2'), 'StakingETH2'),
  NodeSelector: lazyScreen(() => import('@/features/Staking/purchase/NodeSelector'), 'NodeSelector'),
  PurchaseProgram: lazyScreen(() => import('@/features/Staking/purchase/PurchaseProgram'), 'PurchaseProgram'),
  SpendingConfirm: lazyScreen(() => import('@/features/Staking/purchase/SpendingConfirm'), 'SpendingConfirm'),
  RiskConfirm: lazyScreen(() => import('@/features/Staking/purchase/RiskConfirm'), 'RiskConfirm'),
  ETH2StakingOrders: lazyScreen(
    () => import('@/features/Staking/records/ETH2StakingOrders'),
    'ETH2StakingOrders',
  ),
  ETH2StakingValidators: lazyScreen(
    () => import('@/features/Staking/records/ETH2StakingValidators'),
    'ETH2StakingValidators',
  ),
  OrderDetail: lazyScreen(() => import('@/features/Staking/records/OrderDetail'), 'OrderDetail'),
  ETH2WalletManager: lazyScreen(() => import('@/features/Staking/ETH2WalletManager'), 'ETH2WalletManager'),
  StakingAddressList: lazyScreen(() => import('@/features/Staking/StakingAddressList'), 'StakingAddressList'),

  // Settings, profile and help
  HelpCenterDispatcher: lazyScreen(
    () => import('@/features/HelpCenter/HelpCenterDispatcher'),
    'HelpCenterDispatcher',
  ),
  SearchPanel: lazyScreen(() => import('@/features/HelpCenter/SearchPanel'), 'SearchPanel'),
  Sections: lazyScreen(() => import('@/features/HelpCenter/Sections'), 'Sections'),
  Article: lazyScreen(() => import('@/features/HelpCenter/Article'), 'Article'),
  HelpCenter: lazyScreen(() => import('@/features/HelpCenter/HelpCenter'), 'HelpCenter'),
  Profile: lazyScreen(() => import('@/features/Profile/Profile'), 'Profile'),
  WalletPasswordChange: lazyScreen(
    () => import('@/features/Setting/WalletPasswordChange'),
    'WalletPasswordChange',
  ),
  WalletPasswordHint: lazyScreen(() => import('@/features/Setting/WalletPasswordHint'), 'WalletPasswordHint'),
  Setting: lazyScreen(() => import('@/features/Setting/Setting'), 'Setting'),
  Currency: lazyScreen(() => import('@/features/Setting/Currency'), 'Currency'),
  Language: lazyScreen(() => import('@/features/Setting/Language'), 'Language'),
  GesturePassword: lazyScreen(() => import('@/features/Setting/locks/GesturePassword'), 'GesturePassword'),
  DoorGesture: lazyScreen(() => import('@/features/Setting/locks/DoorGesture'), 'DoorGesture'),
  DoorTouchID: lazyScreen(() => import('@/features/Setting/locks/DoorTouchID'), 'DoorTouchID'),
  DoorPassword: lazyScreen(() => import('@/features/Setting/locks/DoorPassword'), 'DoorPassword'),
  About: lazyScreen(() => import('@/features/Setting/About'), 'About'),
  Notifications: lazyScreen(() => import('@/features/Profile/Notifications'), 'Notifications'),
  NotificationDetail: lazyScreen(() => import('@/features/Profile/NotificationDetail'), 'NotificationDetail'),
  ContactList: lazyScreen(() => import('@/features/Setting/contacts/ContactList'), 'ContactList'),
  ContactNew: lazyScreen(() => import('@/features/Setting/contacts/ContactNew'), 'ContactNew'),
  ContactDetail: lazyScreen(() => import('@/features/Setting/contacts/ContactDetail'), 'ContactDetail'),
  ContactSelectChain: lazyScreen(
    () => import('@/features/Setting/contacts/ContactSelectChain'),
    'ContactSelectChain',
  ),
  FullScreenVideo: lazyScreen(() => import('@/features/HelpCenter/FullScreenVideo'), 'FullScreenVideo'),
  Feedback: lazyScreen(() => import('@/features/HelpCenter/Feedback'), 'Feedback'),
  SelectQuestion: lazyScreen(() => import('@/features/HelpCenter/SelectQuestion'), 'SelectQuestion'),
  HelpScout: lazyScreen(() => import('@/features/HelpCenter/HelpScout'), 'HelpScout'),
  NetworkDetection: lazyScreen(() => import('@/features/HelpCenter/NetworkDetection'), 'NetworkDetection'),
} satisfies Record<string, RouteComponent>;

/**
 * The union of the literal keys, so 'Setting' belongs to it and 'Settings' does not. This rests on
 * the table being checked with `satisfies`: an annotation of `Record<string, RouteComponent>`
 * would widen the keys to `string` and let a misspelt name through. It would also hide which
 * screen stands behind each entry, and `routeParams.ts` needs that to work out what a screen is
 * opened with. A key that is added, renamed or removed above changes this type by itself.
 */
export type RouteName = keyof typeof ROUTES;

/**
 * `Object.keys` is typed as `string[]`, hence the cast; it holds because the table is one literal
 * whose keys are the ones in `RouteName`. The list is built once, when the module runs, so a key
 * put into the table later would not appear here. It follows the order in which the entries are
 * written: 'Scanner' comes first, 'QRCodePlantText' second and 'NetworkDetection' last, so moving
 * an entry moves its name. A key that is a plain whole number, such as '7', would break this,
 * since JavaScript lists such keys before the others wherever they stand.
 */
export const ROUTE_NAMES = Object.keys(ROUTES) as RouteName[];
