/*
 * Maps sheet names to `lazyScreen` wrappers, so importing the table runs no sheet's module. Each
 * module is fetched when its sheet is first mounted, or earlier when `loadOtherScreens` hands
 * these entries over for idle loading, after those of `ROUTES`. A fetch that fails leaves the
 * loader empty, so a later attempt calls `import()` again; one that succeeds is kept and not
 * repeated. `routeParams.ts` reads the entry types to learn which parameters a sheet takes from
 * its route, so the export name given to `lazyScreen` also decides what callers must pass.
 */
import { lazyScreen, type RouteComponent } from './lazyScreen';

/** Every half-height sheet by the name under which `withModalName` opens it. */
export const SHEETS = {
  TokenSelectorWithoutContext: lazyScreen(
    () => import('@/features/sheets/tokenSelector/TokenSelectorWithoutContext'),
    'TokenSelectorWithoutContext',
  ),
  SubFunctionBarModal: lazyScreen(
    () => import('@/features/sheets/functionBar/SubFunctionBarModal'),
    'SubFunctionBarModal',
  ),
  FunctionBarModal: lazyScreen(
    () => import('@/features/sheets/functionBar/FunctionBarModal'),
    'FunctionBarModal',
  ),
  TokenSelectorModal: lazyScreen(
    () => import('@/features/sheets/tokenSelector/TokenSelectorModal'),
    'TokenSelectorModal',
  ),
  ZksyncPreviewModal: lazyScreen(
    () => import('@/features/Zksync/payments/ZksyncPreviewModal'),
    'ZksyncPreviewModal',
  ),
  MarketDetailModal: lazyScreen(() => import('@/features/Market/MarketDetail'), 'MarketDetailModal'),
  ProtocolModal: lazyScreen(() => import('@/features/Assets/defi/ProtocolModal'), 'ProtocolModal'),
  MyModal: lazyScreen(() => import('@/features/sheets/samples/MyModal'), 'MyModal'),
  LiteModal: lazyScreen(() => import('@/features/sheets/samples/LiteModal'), 'LiteModal'),
  NodePreviewModal: lazyScreen(() => import('@/features/Dapp/requests/NodePreviewModal'), 'NodePreviewModal'),
  NodeSwitcherModal: lazyScreen(() => import('@/features/Network/NodeSwitcherModal'), 'NodeSwitcherModal'),
  WebViewMenu: lazyScreen(() => import('@/features/Dapp/requests/WebViewMenu'), 'WebViewMenu'),
  DAppApproveAddress: lazyScreen(
    () => import('@/features/Dapp/requests/DAppApproveAddress'),
    'DAppApproveAddress',
  ),
  EIP1559OnboardModal: lazyScreen(
    () => import('@/features/FeeSetting/EIP1559OnboardModal'),
    'EIP1559OnboardModal',
  ),
  WalletSelectorModal: lazyScreen(
    () => import('@/features/sheets/walletSelector/WalletSelectorModal'),
    'WalletSelectorModal',
  ),
  NetworkOnboardWrapperModal: lazyScreen(
    () => import('@/features/Network/NetworkOnboardWrapperModal'),
    'NetworkOnboardWrapperModal',
  ),
  Layer2OnboardModal: lazyScreen(() => import('@/features/Network/Layer2OnboardModal'), 'Layer2OnboardModal'),
  SendOrderModesIntroModal: lazyScreen(
    () => import('@/features/Exchange/settings/SendOrderModesIntroModal'),
    'SendOrderModesIntroModal',
  ),
  NewVersionOnboardModal: lazyScreen(
    () => import('@/features/sheets/onboarding/NewVersionOnboardModal'),
    'NewVersionOnboardModal',
  ),
  IdentityOnboardModal: lazyScreen(
    () => import('@/features/sheets/onboarding/IdentityOnboardModal'),
    'IdentityOnboardModal',
  ),
  TermsModal: lazyScreen(() => import('@/features/sheets/onboarding/TermsModal'), 'TermsModal'),
  DatePickerModal: lazyScreen(
    () => import('@/features/TxHistory/filters/DatePickerModal'),
    'DatePickerModal',
  ),
  BizPickerModal: lazyScreen(() => import('@/features/TxHistory/filters/BizPickerModal'), 'BizPickerModal'),
  NftTradeModal: lazyScreen(() => import('@/features/Assets/nft/detail/NftTradeModal'), 'NftTradeModal'),
  TokenRiskWarningModal: lazyScreen(
    () => import('@/features/sheets/tokenRisk/TokenRiskWarningModal'),
    'TokenRiskWarningModal',
  ),
} satisfies Record<string, RouteComponent>;

/**
 * The literal keys of the table, kept exact by `satisfies`: 'TermsModal' is a member, 'Terms' is
 * not. Sheets are apart from `RouteName`: `navigate(withModalName('TermsModal'))` passes the type
 * check, while `navigate({ screen: 'TermsModal' })` is refused. A sheet may still share a module
 * with a full screen, as `MarketDetailModal` does with the route `MarketDetail`; the two are
 * separate exports under separate names.
 */
export type SheetName = keyof typeof SHEETS;
