import { lazyScreen, type RouteComponent } from './lazyScreen';
import { ComingSoonSheet } from './placeholders/ComingSoon';

/**
 * Every half-height sheet by the name under which `withModalName` opens it. `ComingSoonSheet` marks those
 * that are still to be built; a built one is registered like a screen of `ROUTES`, with `lazyScreen`.
 */
export const SHEETS = {
  TokenSelectorWithoutContext: lazyScreen(
    () => import('@/sheets/tokenSelector/TokenSelectorWithoutContext'),
    'TokenSelectorWithoutContext',
  ),
  SubFunctionBarModal: lazyScreen(
    () => import('@/sheets/functionBar/SubFunctionBarModal'),
    'SubFunctionBarModal',
  ),
  FunctionBarModal: lazyScreen(() => import('@/sheets/functionBar/FunctionBarModal'), 'FunctionBarModal'),
  TokenSelectorModal: lazyScreen(
    () => import('@/sheets/tokenSelector/TokenSelectorModal'),
    'TokenSelectorModal',
  ),
  ZksyncPreviewModal: ComingSoonSheet,
  MarketDetailModal: ComingSoonSheet,
  ProtocolModal: ComingSoonSheet,
  MyModal: lazyScreen(() => import('@/sheets/samples/MyModal'), 'MyModal'),
  LiteModal: lazyScreen(() => import('@/sheets/samples/LiteModal'), 'LiteModal'),
  NodePreviewModal: ComingSoonSheet,
  NodeSwitcherModal: lazyScreen(() => import('@/components/Network/NodeSwitcherModal'), 'NodeSwitcherModal'),
  WebViewMenu: ComingSoonSheet,
  DAppApproveAddress: ComingSoonSheet,
  EIP1559OnboardModal: ComingSoonSheet,
  WalletSelectorModal: lazyScreen(
    () => import('@/sheets/walletSelector/WalletSelectorModal'),
    'WalletSelectorModal',
  ),
  NetworkOnboardWrapperModal: lazyScreen(
    () => import('@/components/Network/NetworkOnboardWrapperModal'),
    'NetworkOnboardWrapperModal',
  ),
  Layer2OnboardModal: lazyScreen(
    () => import('@/components/Network/Layer2OnboardModal'),
    'Layer2OnboardModal',
  ),
  SendOrderModesIntroModal: ComingSoonSheet,
  NewVersionOnboardModal: lazyScreen(
    () => import('@/sheets/onboarding/NewVersionOnboardModal'),
    'NewVersionOnboardModal',
  ),
  IdentityOnboardModal: lazyScreen(
    () => import('@/sheets/onboarding/IdentityOnboardModal'),
    'IdentityOnboardModal',
  ),
  TermsModal: lazyScreen(() => import('@/sheets/onboarding/TermsModal'), 'TermsModal'),
  DatePickerModal: ComingSoonSheet,
  BizPickerModal: ComingSoonSheet,
  NftTradeModal: ComingSoonSheet,
  TokenRiskWarningModal: lazyScreen(
    () => import('@/sheets/tokenRisk/TokenRiskWarningModal'),
    'TokenRiskWarningModal',
  ),
} satisfies Record<string, RouteComponent>;

export type SheetName = keyof typeof SHEETS;
