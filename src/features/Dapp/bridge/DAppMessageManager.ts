import { eventBus, openEventBus } from '@/base/eventBus';
import { toScriptSource } from '@/base/scriptSource';
import { dappAction, scopes } from '@/features/Dapp/flows/dappAction';
import { type Ask, ask, PAUSE } from '@/features/Dapp/flows/questions';
import { t } from '@/i18n/translate';
import type { AlertButton } from '@/platform/alertTypes';
import { getHeaders } from '@/services/http/client';
import { isOwnHost } from '@/store/localData/ownHosts';
import { isSelfSite } from '@/store/localData/ownSites';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { Toast, type ToastOptions } from '@/ui/toast/Toast';
import { device } from './device';
import { layout } from './layout';
import { legacyEos } from './legacyEos';
import { parseMessage } from './messages';
import { native } from './native';
import { navigator } from './navigator';
import { closePageAlert, showPageAlert } from './pageAlert';
import { toFields, toOptionalText, toText } from './payload';
import {
  type BridgeWebView,
  DAPP_ERROR_CODES,
  type DAppBridge,
  type DAppError,
  type DAppHandler,
  type DAppMessage,
  type DAppMessageAnswer,
  type DAppScreen,
} from './types';
import { user } from './user';

/** Whoever serves an event that a page of the maker's own calls for answers under this name. */
export type PageCallbackId = `dapp/private/${string}`;

declare module '@/base/eventBus' {
  interface AppEvents {
    [callbackId: PageCallbackId]: [answer: { err: DAppError | null; result: unknown }];
  }
}

/** A little longer than an ordinary toast shows: one that another toast replaced never tells of its end. */
const TOAST_MARGIN = 100;
const TOAST_TIME = 1500;
/** A page that fails before it takes its loading notice away must not block the app. */
const LONGEST_LOADING = 60_000;

const tables: Record<string, Record<string, DAppHandler>> = {
  navigator,
  native,
  layout,
  user,
  device,
  legacyEos,
};

const PRIVATE_METHODS = ['historyChange', 'log', 'emitEvent', 'getHeaders', 'onContentLoad'];

/** What every page may call beside the chains. */
export const DAPP_API_WHITELIST: readonly string[] = [
  ...Object.entries(tables).flatMap(([name, table]) =>
    Object.keys(table).map((method) => `${name}.${method}`),
  ),
  ...PRIVATE_METHODS.map((method) => `private.${method}`),
];

/** What would reach into a screen or a sheet that lies over the page: dialogs, the clipboard, requests to sign. */
const isForFront = (apiName: string) =>
  /^(native|user|legacyEos)\.|^navigator\.routeTo$/.test(apiName) && !isToast(apiName);

/** These are answered as ever, also where nothing is drawn. */
const isToast = (apiName: string) => /^native\.(toast|toastInfo|showLoading|hideLoading)$/.test(apiName);

/** These open another screen over the page. */
const leadsAway = (apiName: string) => /^(navigator\.routeTo|native\.(scanQRCode|toFeedback))$/.test(apiName);

const isScope = (namespace: string) => (scopes as readonly string[]).includes(namespace);

/** The road between a web view's pages and the app: reads their requests, has them served, and answers. */
export class DAppMessageManager implements DAppBridge {
  readonly dappView: DAppScreen;
  private readonly privateListeners = new Map<PageCallbackId, (answer: unknown) => void>();
  private hasLedAway = false;
  private restUntil = 0;
  private toast?: { hide: () => void; isLoading: boolean; timer: ReturnType<typeof setTimeout> };

  constructor(
    /** A fragment's page has no screen of its own: there, what needs one fails. */
    dappView: Pick<DAppScreen, 'onNavigationStateChange'> & Partial<DAppScreen>,
    readonly webView: BridgeWebView,
  ) {
    this.dappView = dappView as DAppScreen;
  }

  static isDappAction(apiName: string): boolean {
    return isScope(apiName.split('.')[0] ?? '');
  }

  getParsedAPIParams(text: string): DAppMessage | null {
    return parseMessage(text, (title, message) => this.alert(title, message));
  }

  /** Serves a text that a page posted. Only pages of the app's own sites may reach its identity. */
  handleAPICall(text: string, pageUrl?: string, wallet?: WalletRecord, network?: NetworkRecord): unknown {
    const message = this.getParsedAPIParams(text);
    if (!message) return false;
    const { apiName, messageId, payload } = message;
    const [namespace = '', method = ''] = apiName.split('.');
    const bridge = this.makeBridgeToPage();
    const call = (handler: DAppHandler | undefined, given: unknown) =>
      handler?.(bridge, messageId, given, wallet as WalletRecord, network as NetworkRecord);

    if (isScope(namespace)) return call(dappAction[namespace], { actionName: method, payload });
    const isBelow = isForFront(apiName) && !this.isInFront();
    if (isBelow || (leadsAway(apiName) && !this.leadAway())) {
      const err = { message: t('user_canceled'), code: DAPP_ERROR_CODES.USER_CANCELED };
      return bridge.invokeAPICallback({ messageId, err, result: null });
    }
    if (DAPP_API_WHITELIST.includes(apiName)) {
      if (namespace !== 'private') return call(tables[namespace]?.[method], payload);
      if (this.handlePrivate(bridge, message, method, pageUrl)) return undefined;
    }
    const err = { message: `method ${apiName} not found` };
    return bridge.invokeAPICallback({ messageId, err, result: null });
  }

  invokeAPICallback(answer: DAppMessageAnswer): unknown {
    return this.callSDK('_handleApiCallback', answer);
  }

  async callSDK(method: string, argument: unknown = {}): Promise<unknown> {
    if (this.webView.unmounted) return false;
    try {
      return await this.webView.injectJavaScript(`Velmora.${method}(${toScriptSource(argument)})`);
    } catch {
      // The page has gone.
      return undefined;
    }
  }

  /** A question that has had to wait is asked only where its page still shows. */
  readonly ask: Ask = (question) => {
    const getHost = () => this.dappView.getOriginHost?.() ?? '';
    const host = getHost();
    return ask(host, async (onShown) => {
      const isThere = !this.webView.unmounted && getHost() === host && this.isInFront();
      if (!isThere) throw new Error('user_canceled');
      return question(onShown);
    });
  };

  alert(title: string, message: string | null, buttons?: AlertButton[]): void {
    showPageAlert(this, title, message, buttons);
  }

  permissionControl(message: string, onAllow: () => void, onDeny: () => void): void {
    const buttons = [
      { text: t('deny'), style: 'cancel' as const, onPress: onDeny },
      { text: t('allow'), onPress: onAllow },
    ];
    this.alert(t('permission_request'), message, buttons);
  }

  /**
   * Resolves when the toast has gone, also when another one has taken its place. Neither over a sheet nor in the place
   * of one of the app's own is it drawn.
   */
  showToast(options: ToastOptions): Promise<void> {
    this.endToast();
    if (!this.isInFront() || Toast.isShown()) return Promise.resolve();
    return new Promise((resolve) => {
      // Again and again it could keep the user in the page.
      const { hide } = Toast.show({ ...options, letsTouchesPass: true, numberOfLines: 2, onClose: resolve });
      const isLoading = options.type === 'loading';
      const longest = isLoading ? LONGEST_LOADING : (options.duration ?? TOAST_TIME) + TOAST_MARGIN;
      const end = () => {
        hide();
        resolve();
      };
      this.toast = { hide: end, isLoading, timer: setTimeout(end, longest) };
    });
  }

  async hideToast(): Promise<void> {
    this.endToast();
  }

  /** Takes away what a page leaves behind that has been closed or has loaded anew. */
  endLoading(): void {
    if (this.toast?.isLoading) this.endToast();
  }

  /** The user sees the page again. */
  comeToFront(): void {
    if (this.hasLedAway) this.restUntil = Date.now() + PAUSE;
    this.hasLedAway = false;
  }

  /** A page that led the user away as soon as he is back would never let him close it. */
  private leadAway(): boolean {
    if (Date.now() < this.restUntil) return false;
    this.hasLedAway = true;
    return true;
  }

  /** A sheet or another screen opens over the page. */
  leaveFront(): void {
    this.endToast();
    closePageAlert();
  }

  private endToast(): void {
    clearTimeout(this.toast?.timer);
    this.toast?.hide();
    this.toast = undefined;
  }

  private isInFront(): boolean {
    return this.dappView.isInFront?.() ?? true;
  }

  /** The web view has gone. */
  dispose(): void {
    this.endLoading();
    for (const [event, listener] of this.privateListeners) eventBus.removeListener(event, listener);
    this.privateListeners.clear();
  }

  /** The bridge for one request. Its answer is for the site that asked, not for one that has come since. */
  private makeBridgeToPage(): DAppBridge {
    const getHost = () => this.dappView.getOriginHost?.();
    const host = getHost();
    return {
      dappView: this.dappView,
      webView: this.webView,
      invokeAPICallback: (answer) => (getHost() === host ? this.invokeAPICallback(answer) : false),
      ask: this.ask,
      alert: (...dialog) => this.alert(...dialog),
      permissionControl: (...question) => this.permissionControl(...question),
      showToast: (options) => this.showToast(options),
      hideToast: () => this.hideToast(),
    };
  }

  /** False for what the page may not call. */
  private handlePrivate(
    bridge: DAppBridge,
    { messageId, payload }: DAppMessage,
    method: string,
    pageUrl?: string,
  ): boolean {
    switch (method) {
      case 'onContentLoad':
        this.dappView.onContentLoad?.();
        return true;
      case 'historyChange': {
        const { url, title, api } = toFields(payload);
        this.dappView.onNavigationStateChange({
          url: toOptionalText(url),
          title: toOptionalText(title),
          api: toOptionalText(api),
        });
        return true;
      }
      case 'getHeaders':
        if (!isOwnHost(pageUrl)) return false;
        bridge.invokeAPICallback({ messageId, err: null, result: JSON.stringify(getHeaders()) });
        return true;
      case 'emitEvent':
        if (!isSelfSite(pageUrl)) return false;
        this.emitEvent(bridge, { messageId, payload });
        return true;
      default:
        return method === 'log';
    }
  }

  /** Whoever serves the event answers with an event named by the callback id. */
  private emitEvent(bridge: DAppBridge, { messageId, payload }: Omit<DAppMessage, 'apiName'>): void {
    const { eventName, params } = toFields(payload);
    const callbackId: PageCallbackId = `dapp/private/${messageId}`;
    const answer = (event: unknown) => {
      this.privateListeners.delete(callbackId);
      const { err = null, result } = toFields(event);
      bridge.invokeAPICallback({ messageId, err: err as DAppError | null, result });
    };
    this.privateListeners.set(callbackId, answer);
    eventBus.once(callbackId, answer);
    openEventBus.emit(toText(eventName), { params, callbackId });
  }
}
