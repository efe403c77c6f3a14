import type { Ask } from '@/features/Dapp/flows/questions';
import type { AlertButton } from '@/platform/alertTypes';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { ToastOptions } from '@/ui/toast/Toast';
import type { PageOptions } from './pageOptions';

/** A request of a page, posted as JSON text. */
export interface DAppMessage {
  /** Namespace and method, such as "ethereum.sendAsync". */
  apiName: string;
  messageId: MessageId;
  payload?: unknown;
}

/** Chosen by the page, which finds the waiting call by it. */
export type MessageId = string | number;

export interface DAppError {
  message: string;
  code?: number;
}

export interface DAppMessageAnswer {
  messageId: MessageId;
  err: DAppError | null;
  result?: unknown;
}

export const DAPP_ERROR_CODES = {
  /** The user refused or closed the request. */
  USER_CANCELED: 4001,
  /** Another request is being signed. */
  EXCEED_TX_LIMIT: 1002,
} as const;

export interface NavigatorConfiguration {
  orientation?: unknown;
  navigationStyle?: unknown;
  navigatorColor?: unknown;
}

export interface WalletSelectorRequest {
  chainType?: string;
  onSelect: (wallet: WalletRecord) => void;
  onCancel: () => void;
}

/** What a page, or the view that shows it, tells about where it stands now. */
export interface PageNotice {
  url?: string;
  title?: string;
  canGoBack?: boolean;
  loading?: boolean;
  /** The call of the page's history that it comes from. */
  api?: string;
}

/** The browser screen, as the requests of its page see it. */
export interface DAppScreen {
  close: () => void;
  goBack: () => void;
  toggleNavbar: () => void;
  setTitle: (title: string) => void;
  /** Fails for a value that it doesn't know. */
  configureNavigator: (configuration: NavigatorConfiguration) => void;
  showWalletSelector: (request: WalletSelectorRequest) => void;
  setWebViewOptions: (options: Partial<PageOptions>) => void;
  onContentLoad: () => void;
  onNavigationStateChange: (notice: PageNotice) => void;
  /** The host of the page that is loaded now: the one who asks. */
  getOriginHost: () => string;
  /** Its whole address, which also tells whether it came with encryption. */
  getPageUrl: () => string;
  getOriginTitle: () => string;
  /** Whether another screen lies over this one. A sheet above both doesn't count. */
  isCovered?: () => boolean;
  /** Whether neither a screen nor a sheet lies over this one. */
  isInFront?: () => boolean;
}

/** The web view that a bridge answers into. */
export interface BridgeWebView {
  unmounted?: boolean;
  injectJavaScript: (script: string) => unknown;
}

/** What the handlers of a page's requests get of `DAppMessageManager`. */
export interface DAppBridge {
  readonly dappView: DAppScreen;
  readonly webView: BridgeWebView;
  invokeAPICallback: (answer: DAppMessageAnswer) => unknown;
  /** Puts a question to the user in the page's turn. */
  ask: Ask;
  /** Shows a dialog; without buttons it only tells something. */
  alert: (title: string, message: string | null, buttons?: AlertButton[]) => void;
  permissionControl: (message: string, onAllow: () => void, onDeny: () => void) => void;
  /** Resolves when the toast has gone. A loading toast goes with the page, if the page doesn't hide it. */
  showToast: (options: ToastOptions) => Promise<void>;
  hideToast: () => Promise<void>;
}

/** Serves a request of a page and answers it through the bridge, once it has an answer. */
export type DAppHandler = (
  bridge: DAppBridge,
  messageId: MessageId,
  payload: unknown,
  wallet: WalletRecord,
  network: NetworkRecord,
) => unknown;
