import type { RouteComponent } from './lazyScreen';
import { ComingSoonSheet } from './placeholders/ComingSoon';

/**
 * Every half-height sheet by the name under which `withModalName` opens it. `ComingSoonSheet` marks those
 * that are still to be built; a built one is registered like a screen of `ROUTES`, with `lazyScreen`.
 */
export const SHEETS = {
  TokenSelectorWithoutContext: ComingSoonSheet,
  SubFunctionBarModal: ComingSoonSheet,
  FunctionBarModal: ComingSoonSheet,
  TokenSelectorModal: ComingSoonSheet,
  ZksyncPreviewModal: ComingSoonSheet,
  MarketDetailModal: ComingSoonSheet,
  ProtocolModal: ComingSoonSheet,
  MyModal: ComingSoonSheet,
  LiteModal: ComingSoonSheet,
  NodePreviewModal: ComingSoonSheet,
  NodeSwitcherModal: ComingSoonSheet,
  WebViewMenu: ComingSoonSheet,
  DAppApproveAddress: ComingSoonSheet,
  EIP1559OnboardModal: ComingSoonSheet,
  WalletSelectorModal: ComingSoonSheet,
  NetworkOnboardWrapperModal: ComingSoonSheet,
  Layer2OnboardModal: ComingSoonSheet,
  SendOrderModesIntroModal: ComingSoonSheet,
  NewVersionOnboardModal: ComingSoonSheet,
  IdentityOnboardModal: ComingSoonSheet,
  TermsModal: ComingSoonSheet,
  DatePickerModal: ComingSoonSheet,
  BizPickerModal: ComingSoonSheet,
  NftTradeModal: ComingSoonSheet,
  TokenRiskWarningModal: ComingSoonSheet,
} satisfies Record<string, RouteComponent>;

export type SheetName = keyof typeof SHEETS;
