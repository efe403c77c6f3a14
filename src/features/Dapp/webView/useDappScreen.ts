import { useEffect, useMemo, useRef, useState } from 'react';
import type { ChainType } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { disposeTask, type TaskHandler, type TaskName } from '@/base/globalTasks';
import { is } from '@/base/is';
import { getHostFromUrl } from '@/base/url';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { t } from '@/i18n/translate';
import { setString } from '@/platform/clipboard';
import { openUrl } from '@/platform/linking';
import { getOrientation, lockLandscape, lockPortrait } from '@/platform/orientation';
import { makeHostTest } from '@/platform/pageFrame';
import type { WebViewHandle } from '@/platform/webViewTypes';
import { openShareSheet } from '@/services/support/sharing';
import { selectDappById, selectStarDappById } from '@/store/dapps/dappSelectors';
import { removeStarDApp } from '@/store/dapps/dappTables';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';
import { DAppMessageManager } from '../bridge/DAppMessageManager';
import { keepHeaderReadable, type PageOptions, PagePreloadOptions } from '../bridge/pageOptions';
import type { DAppScreen, NavigatorConfiguration, PageNotice } from '../bridge/types';
import { refuseAll } from '../flows/approvalQueue';
import { DAppFlowBase } from '../flows/DAppFlowBase';
import { forgive } from '../flows/questions';
import type { WebViewMenuParams } from '../requests/WebViewMenu';
import { type DappPage, isCatalogueId, isExplorerId, recordDApp, starDApp } from './knownDapps';
import { followNavigation, isArchive, type NavigationState } from './navigationState';
import { getRiskLevelFromURL } from './risk';
import { switchWallet } from './switchWallet';

export interface DappViewParams extends DappPage {
  url: string;
  /** Shown on the opened site in place of the page's own. */
  title?: string | null;
  /** The catalogue asks to give the page the account from the start. */
  needInjectWeb3?: boolean;
  /** Given by some callers and not read: every page gets the app's language, and its menu. */
  addLocaleParams?: unknown;
  disableActionSheet?: unknown;
}

export const originOf = (url: string): string => (URL.canParse(url) ? new URL(url).origin : '');

/** A menu for a page of no catalogue has one row. */
const SHORT_MENU = 165;

const matches = (value: unknown, words: string[]) =>
  words.some((word) => String(value).toLowerCase().includes(word));

function checkChoice(name: string, value: unknown, words: [string, string]): void {
  if (!value || matches(value, words)) return;
  throw new Error(`configure *${name}* is invalid, optional value is *${words[0]}* or *${words[1]}*`);
}

function getPresetTitle({ title, id }: DappViewParams): string {
  const preset = title || (isCatalogueId(id) && selectDappById(id)?.name) || '';
  return is.httpOrHttps(preset) ? '' : preset;
}

const openOutside = (url: string) => {
  // The app's own links are not for pages to open.
  if (is.httpOrHttps(url)) openUrl(url).catch(doNothing);
};

/** The state of a browser screen, and what its page, its header and its menu may do. */
export function useDappScreen(
  params: DappViewParams,
  { isInFront, isCovered }: { isInFront: () => boolean; isCovered: () => boolean },
) {
  const { url: routeUrl, id } = params;
  const [options, setOptions] = useState<PageOptions>(() => new PagePreloadOptions(routeUrl).getOptions());
  const [page, setPage] = useState<NavigationState>(() => ({
    title: options.title || getPresetTitle(params),
    url: routeUrl,
    canGoBack: false,
    pushCount: 0,
    previousHost: '',
  }));
  const [isLoading, setIsLoading] = useState(true);
  /** Grows with each time that the user loads the page anew. */
  const [visit, setVisit] = useState(0);
  const [error, setError] = useState<{ description?: string; code?: number }>();
  const [isStarred, setIsStarred] = useState(() => Boolean(selectStarDappById(id)));
  const webView = useRef<WebViewHandle>(null);

  // Requests of the page come between renders: they find the values of now here.
  const now = useRef({ page, options, isRecorded: false, isUnmounted: false });
  now.current.options = options;

  const make = () => {
    const originHost = getHostFromUrl(routeUrl);
    const presetTitle = getPresetTitle(params);
    const getHost = () => getHostFromUrl(now.current.page.url);
    const update = (next: NavigationState) => {
      now.current.page = next;
      setPage(next);
    };

    const follow = (notice: PageNotice) => {
      if (now.current.isUnmounted) return;
      if (isArchive(notice)) {
        openOutside(notice.url ?? '');
        webView.current?.stopLoading();
        return;
      }
      const next = followNavigation(now.current.page, notice, {
        originHost,
        presetTitle,
        getFallback: ({ title }) => now.current.options.title || title || presetTitle,
      });
      update(next);
      DAppFlowBase.closeLeftSheet();
      if (notice.canGoBack || notice.loading || now.current.isRecorded) return;
      now.current.isRecorded = true;
      recordDApp(next.url, next.title, params);
    };

    // Pages may close themselves more than once, or when another screen lies over them.
    const close = () => {
      if (isInFront()) NavigationService.pop();
    };
    const goBack = () => {
      if (!now.current.page.canGoBack) return close();
      setError(undefined);
      webView.current?.goBack();
    };
    const reload = () => {
      forgive(getHost());
      setError(undefined);
      setIsLoading(true);
      setVisit((count) => count + 1);
      webView.current?.reload();
    };

    const configureNavigator = ({ orientation: wanted, navigationStyle }: NavigatorConfiguration) => {
      checkChoice('orientation', wanted, ['portrait', 'landscape']);
      checkChoice('navigationStyle', navigationStyle, ['default', 'transparent']);
      if (!wanted) return;
      const lock = matches(wanted, ['landscape']) ? lockLandscape : lockPortrait;
      lock().catch(doNothing);
    };

    const screen: DAppScreen = {
      isInFront,
      isCovered,
      close,
      goBack,
      toggleNavbar: () =>
        configureNavigator({ orientation: 'landscape', navigationStyle: 'transparent', navigatorColor: '' }),
      setTitle: (title) => update({ ...now.current.page, title }),
      configureNavigator,
      showWalletSelector: ({ chainType, onSelect, onCancel }) => {
        // The picked wallet also becomes the current one.
        void showWalletSwitcher({
          chainType: chainType as ChainType | undefined,
          isHalfModal: true,
          afterSwitch: (wallet) => (wallet.address ? onSelect(wallet) : onCancel()),
          onCancelSwitch: onCancel,
        });
      },
      setWebViewOptions: (more) => setOptions((current) => ({ ...current, ...more })),
      onContentLoad: () => setIsLoading(false),
      // A page tells where it stands within its site; only the web view itself tells of another site.
      onNavigationStateChange: ({ url = '', title, api }) => {
        if (originOf(url) === originOf(now.current.page.url)) follow({ url, title, api });
      },
      getOriginHost: getHost,
      getPageUrl: () => now.current.page.url,
      getOriginTitle: () => (getHost() === originHost && presetTitle) || now.current.page.title,
    };

    const bridgeView = {
      unmounted: false,
      // The site that is answered may have given way to another by the time that the script runs.
      injectJavaScript: (script: string) =>
        webView.current?.injectJavaScript(`if(${makeHostTest(JSON.stringify(getHost()))}){${script}}true;`),
    };
    return { screen, follow, reload, bridgeView, originHost };
  };
  const made = useRef<ReturnType<typeof make>>(undefined);
  made.current ??= make();
  const { screen, follow, reload, bridgeView, originHost } = made.current;

  const bridge = useRef<DAppMessageManager>(undefined);
  useEffect(() => {
    // Approvals that an earlier page still waits for end with it.
    refuseAll();
    now.current.isUnmounted = bridgeView.unmounted = false;
    if (getRiskLevelFromURL(routeUrl) !== 'BLOCK')
      bridge.current = new DAppMessageManager(screen, bridgeView);
    return () => {
      now.current.isUnmounted = bridgeView.unmounted = true;
      bridge.current?.dispose();
      bridge.current = undefined;
      getOrientation()
        .then((current) => (current.startsWith('LANDSCAPE') ? lockPortrait() : undefined))
        .catch(doNothing);
    };
  }, [routeUrl, screen, bridgeView]);

  const star = () => {
    if (isStarred) {
      Toast.info(t('unstarred_dapp'));
      if (id !== undefined) removeStarDApp(id);
      setIsStarred(false);
    } else if (starDApp(id, { ...params, url: now.current.page.url })) setIsStarred(true);
  };

  const tasks: Record<TaskName, TaskHandler> = {
    webviewOnShare: () =>
      requestAnimationFrame(() => {
        const { title, url } = now.current.page;
        openShareSheet({ title, url, message: '' }).catch(doNothing);
      }),
    webviewOnCopy: () =>
      void setString(now.current.page.url).then(() => Toast.info(t('copy_success')), doNothing),
    webviewOnRefresh: reload,
    webviewSwitchWallet: (chainType) => {
      const wallet = selectCurrentWallet();
      const choose = (wanted: string | undefined) => switchWallet(reload, id, wanted, wallet?.address);
      // A page that needs another wallet names its chain.
      const outcome = is.string(chainType)
        ? bridge.current?.ask((onShown) => {
            onShown();
            return choose(chainType);
          })
        : choose(wallet?.chainType);
      outcome?.catch(doNothing);
    },
    webviewOnStar: star,
  };
  const latestTasks = useRef(tasks);
  latestTasks.current = tasks;

  /** The menu belongs to the browser screen that the user sees. */
  const takeMenu = () => {
    for (const name of Object.keys(tasks) as TaskName[]) {
      disposeTask(name, (payload) => {
        if (!now.current.isUnmounted) latestTasks.current[name](payload);
      });
    }
  };

  const showMenu = () => {
    const isOfficial = isCatalogueId(id) || isExplorerId(id);
    const menu: WebViewMenuParams = {
      isStarred,
      isOfficial,
      ...(!isOfficial && { overrideModalHeight: SHORT_MENU }),
    };
    NavigationService.navigate(withModalName('WebViewMenu', menu));
  };

  return {
    page,
    options: useMemo(() => keepHeaderReadable(options), [options]),
    isLoading,
    setIsLoading,
    visit,
    error,
    setError,
    webView,
    bridge,
    screen,
    follow,
    originHost,
    takeMenu,
    showMenu,
    openOutside,
  };
}
