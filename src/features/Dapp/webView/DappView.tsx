import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Platform, StatusBar, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isAppLink } from '@/base/appLinks';
import { isTron } from '@/base/chainTypes';
import { captureMessage, doNothing } from '@/base/errorReporter';
import { getHostFromUrl, getRootDomainFromUrl } from '@/base/url';
import { isValidURL } from '@/base/validators';
import { KeyboardFrame } from '@/features/Common/keyboard';
import { t } from '@/i18n/translate';
import { WebView } from '@/platform/webView';
import { selectIsAlwaysInjectWeb3, selectIsInBlockBlacklist } from '@/store/dapps/dappSelectors';
import { dappApproveCacheState } from '@/store/localData/dappStates';
import { isSelfSite } from '@/store/localData/ownSites';
import type { WalletRecord } from '@/store/models/types';
import { withFallbackByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { Placeholder } from '@/ui';
import { UnexpectedSheet } from '@/ui/modal/TouchPause';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { PagePreloadOptions } from '../bridge/pageOptions';
import { openPageLink } from '../flows/pageLinks';
import { afterLoadScript, makeDebugConsoleScript } from '../injected/pageScripts';
import { makeInjectedScript } from './injectedScript';
import { LoadingCard } from './LoadingCard';
import { PageOptionsContext } from './PageOptionsContext';
import { ProgressBar } from './ProgressBar';
import { getAgentProps, getHeaders, getUrlWithAdditionalParams } from './pageLoad';
import { RiskView } from './RiskView';
import { getRiskLevelFromURL, shouldLoadWithRequest } from './risk';
import { type DappViewParams, originOf, useDappScreen } from './useDappScreen';
import { useRiskyLinks } from './useRiskyLinks';
import { HeaderBoundary, type HeaderHandle, WebViewHeader } from './WebViewHeader';

/** A page that loads at once must not make the card flash. */
const SHORTEST_LOADING = 1000;

/** What the browser answers itself. Links to anything else are for this app or the phone's other ones. */
const PAGE_ADDRESS = /^(https?|about|file|data|blob):/i;

/** The web view itself would ask the phone whether an app takes a link, and hear of none that the build doesn't name. */
const ANY_ADDRESS = ['*'];

type Props = ScreenProps & DappViewParams;

interface PageLoad {
  source: { uri: string; headers: Record<string, string> };
  agent: ReturnType<typeof getAgentProps>;
}

/** What must be known before the page loads. */
function usePageLoad(url: string): PageLoad | undefined {
  const [load, setLoad] = useState<PageLoad>();
  useEffect(() => {
    let isLeft = false;
    const start = (headers: Record<string, string>) => {
      const uri = getUrlWithAdditionalParams(url, true);
      if (!isLeft) setLoad({ source: { uri, headers }, agent: getAgentProps() });
    };
    getHeaders().then(start, () => start({}));
    return () => {
      isLeft = true;
    };
  }, [url]);
  return load;
}

const loadTronLibrary = () => import('tronweb/dist/TronWeb.js');
const loadDebugConsole = () => import('eruda/eruda.js');

/** The text of a library for the page, empty where the page needs none; undefined until it is there. */
function usePageLibrary(isNeeded: boolean, load: () => Promise<{ default: string }>): string | undefined {
  const [library, setLibrary] = useState<string>();
  useEffect(() => {
    if (!isNeeded) return;
    load().then(
      (module) => setLibrary(module.default),
      () => setLibrary(''),
    );
  }, [isNeeded, load]);
  return isNeeded ? library : '';
}

function useLongEnough(visit: unknown): boolean {
  const [done, setDone] = useState<unknown>();
  useEffect(() => {
    const timer = setTimeout(() => setDone(visit), SHORTEST_LOADING);
    return () => clearTimeout(timer);
  }, [visit]);
  return done === visit;
}

function Browser({ navigation, route, ...params }: Props) {
  const { url: routeUrl, needInjectWeb3, logo, dappName } = params;
  const browser = useDappScreen(params, {
    isInFront: () => navigation?.isFocused() ?? true,
    isCovered: () => navigation !== undefined && navigation.getState().routes.at(-1)?.key !== route?.key,
  });
  const { page, options, isLoading, error, webView, screen, follow } = browser;
  const [hasSkippedWarning, setHasSkippedWarning] = useState(false);
  const links = useRiskyLinks(routeUrl);
  const [progress, setProgress] = useState(0);
  const header = useRef<HeaderHandle>(null);

  const wallet = useCurrentWallet() ?? ({} as WalletRecord);
  const network = withFallbackByWallet(useCurrentNetwork(), wallet, {
    chainType: 'ETHEREUM',
  });
  const isAlwaysInjected = useSelector((state: RootState) => selectIsAlwaysInjectWeb3(state));
  // The scripts hold what each site may see.
  useSelector((state: RootState) => dappApproveCacheState.get(state));

  const load = usePageLoad(routeUrl);
  const source = useMemo(
    () => load && { ...load.source, uri: links.openedUrl ?? load.source.uri },
    [load, links.openedUrl],
  );
  // The user may change to a Tron wallet while the page is open.
  const hasTronWallet = useSelector(() => selectWalletsByChain('TRON').length > 0);
  const loadedTronLibrary = usePageLibrary(hasTronWallet, loadTronLibrary);
  const tronLibrary = isTron(wallet.chainType) ? loadedTronLibrary : '';
  const debugConsole = usePageLibrary(routeUrl.includes('___debug'), loadDebugConsole);
  const isLongEnough = useLongEnough(browser.visit);

  const stayAway = () => {
    links.stay();
    // A redirect has come before any page.
    if (isLoading && !page.canGoBack) screen.close();
  };
  const goBack = links.heldUrl ? stayAway : screen.goBack;

  useScreenHandlers({
    onDidFocus: () => {
      browser.takeMenu();
      browser.bridge.current?.comeToFront();
    },
    onDidBlur: () => browser.bridge.current?.leaveFront(),
    onBackHandlerEvent: () => {
      goBack();
      return true;
    },
  });
  useLayoutEffect(
    () => navigation?.setOptions({ gestureEnabled: !page.canGoBack }),
    [navigation, page.canGoBack],
  );

  const isValid = isValidURL(routeUrl);
  const risk = isValid ? getRiskLevelFromURL(routeUrl) : undefined;
  if (risk && (risk === 'BLOCK' || !hasSkippedWarning)) {
    return (
      <RiskView type={risk} url={routeUrl} close={screen.close} skip={() => setHasSkippedWarning(true)} />
    );
  }

  const pageHost = getHostFromUrl(page.url);
  const shownTitle = page.title || pageHost;
  const headerElement = (
    <HeaderBoundary title={shownTitle}>
      <WebViewHeader
        ref={header}
        title={shownTitle}
        canGoBack={page.canGoBack}
        goBack={goBack}
        close={screen.close}
        showMenu={browser.showMenu}
      />
    </HeaderBoundary>
  );
  if (!isValid) {
    return (
      <View style={styles.screen}>
        {headerElement}
        <Placeholder type="NoConnection" titles={[t('website_not_accessible'), t('invalid_url')]} />
      </View>
    );
  }

  const isCompatible = isAlwaysInjected || (Boolean(needInjectWeb3) && pageHost === browser.originHost);
  const background = PagePreloadOptions.colorPipe(options.bbg);
  const isReady = load && tronLibrary !== undefined && debugConsole !== undefined;

  const handleMessage = ({ data, url }: { data: string; url: string }) => {
    const pageUrl = screen.getPageUrl();
    // Frames of other sites speak over the same channel, and so does a page that is being left.
    if (originOf(url) !== originOf(pageUrl)) return;
    if (Platform.OS === 'android' && selectIsInBlockBlacklist(getHostFromUrl(pageUrl))) return;
    browser.bridge.current?.handleAPICall(data, pageUrl, wallet, network);
  };

  const shouldStart = (request: { url: string; isTopFrame?: boolean }) => {
    const bridge = browser.bridge.current;
    if (!PAGE_ADDRESS.test(request.url)) {
      const mayAsk = isAppLink(request.url) || request.isTopFrame !== false;
      if (bridge && mayAsk) openPageLink(request.url, bridge, wallet, network).catch(doNothing);
      return false;
    }
    const tell = (message: string) => bridge?.showToast({ type: 'info', align: 'top', message });
    return !links.hold(request) && shouldLoadWithRequest(request, tell);
  };

  const report = (event: object, url: string, type: string) =>
    captureMessage(JSON.stringify(event), {
      tags: { dappDomain: getRootDomainFromUrl(url) },
      extras: { type },
    });

  return (
    <PageOptionsContext.Provider value={options}>
      {routeUrl.includes('sfg') ? (
        <StatusBar
          translucent
          backgroundColor="transparent"
          barStyle={PagePreloadOptions.statusStylePipe(options.sfg)}
        />
      ) : null}
      <KeyboardFrame style={styles.screen}>
        {headerElement}
        <ProgressBar progress={progress} />
        <View style={styles.page}>
          {isReady ? (
            <WebView
              ref={webView}
              testID="dappPage"
              source={source}
              {...load.agent}
              originWhitelist={ANY_ADDRESS}
              injectedJavaScriptBeforeContentLoaded={makeInjectedScript({
                pageUrl: page.url,
                wallet,
                network,
                isCompatible,
                tronLibrary,
              })}
              injectedJavaScriptBeforeContentLoadedForMainFrameOnly={false}
              injectedJavaScript={`${afterLoadScript}${debugConsole && makeDebugConsoleScript(debugConsole)}void(0);true;`}
              injectedJavaScriptForMainFrameOnly={false}
              mixedContentMode="compatibility"
              dataDetectorTypes="none"
              scalesPageToFit
              automaticallyAdjustContentInsets
              allowsInlineMediaPlayback
              // Without the header, a page could pass for the app.
              allowsFullscreenVideo={isSelfSite(page.url)}
              allowsBackForwardNavigationGestures
              geolocationEnabled
              style={{ backgroundColor: background }}
              containerStyle={{ backgroundColor: background }}
              onMessage={({ nativeEvent }) => handleMessage(nativeEvent)}
              onShouldStartLoadWithRequest={shouldStart}
              onLoadStart={() => browser.bridge.current?.endLoading()}
              onNavigationStateChange={({ url, title, loading, canGoBack }) =>
                follow({ url, title, loading, canGoBack })
              }
              onLoadProgress={({ nativeEvent }) => {
                setProgress(nativeEvent.progress);
                // A redirect is told in no other way before the page has loaded.
                const { url, loading, canGoBack } = nativeEvent;
                if (originOf(url) && originOf(url) !== originOf(screen.getPageUrl()))
                  follow({ url, loading, canGoBack });
              }}
              onScroll={({ nativeEvent }) => header.current?.onScroll(nativeEvent.contentOffset?.y ?? 0)}
              onHttpError={({ nativeEvent }) => {
                browser.setIsLoading(false);
                report(nativeEvent, nativeEvent.url, 'WebViewHTTPError');
              }}
              onError={({ nativeEvent }) => {
                browser.setError(nativeEvent);
                browser.setIsLoading(false);
                report(nativeEvent, nativeEvent.url, 'WebViewOnError');
              }}
              onLoadEnd={() => browser.setIsLoading(false)}
              onFileDownload={({ nativeEvent }) => browser.openOutside(nativeEvent.downloadUrl)}
            />
          ) : null}
          {error && !isLoading && isLongEnough ? (
            <Placeholder
              type="NoConnection"
              titles={[
                t('website_not_accessible'),
                t('website_load_error'),
                `${error.description ?? ''}:${error.code ?? ''}`,
              ]}
              containerStyle={[StyleSheet.absoluteFill, { backgroundColor: background }]}
            />
          ) : null}
          {!links.heldUrl && (isLoading || !isLongEnough) ? (
            <LoadingCard logo={logo} dappName={dappName} url={routeUrl} isOutside={!isSelfSite(routeUrl)} />
          ) : null}
          {links.heldUrl ? (
            <View style={StyleSheet.absoluteFill}>
              <UnexpectedSheet key={links.heldUrl}>
                <RiskView
                  type={getRiskLevelFromURL(links.heldUrl) ?? 'WARNING'}
                  url={links.heldUrl}
                  close={stayAway}
                  skip={links.goOn}
                />
              </UnexpectedSheet>
            </View>
          ) : null}
        </View>
      </KeyboardFrame>
    </PageOptionsContext.Provider>
  );
}

/** Shows one web page, which finds the wallet in it. Another address begins anew. */
function DappViewScreen({ url = '', ...props }: Props) {
  return <Browser key={url} url={url} {...props} />;
}
DappViewScreen.navigationOptions = { headerShown: false };

export const DappView = withScreenComponent(DappViewScreen);

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#fff' },
  page: { flex: 1 },
});
