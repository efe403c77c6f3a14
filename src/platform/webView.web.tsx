import { type IframeHTMLAttributes, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { randomUUID } from './randomBytes';
import { isLocalSite, leaveScript } from './siteFrame';
import { isOnThisDevice } from './thisDevice';
import { makeSiteBridge, type PageReport, preparePage } from './webViewPage';
import type { WebViewComponentProps, WebViewNavigation } from './webViewTypes';

interface Place {
  history: string[];
  index: number;
  /** Grows with every load, also of the same address. */
  visit: number;
}

type FrameContent = Pick<IframeHTMLAttributes<HTMLIFrameElement>, 'name' | 'src' | 'srcDoc' | 'sandbox'>;

const SANDBOX = 'allow-scripts allow-forms allow-modals allow-popups allow-downloads';

function placeAfterOpening({ history, index, visit }: Place, url: string): Place {
  const kept = history.slice(0, index + 1);
  return { history: [...kept, url], index: kept.length, visit: visit + 1 };
}

const isWebAddress = (url: unknown): url is string =>
  typeof url === 'string' && /^https?:\/\//i.test(url) && URL.canParse(url);

// A page of the app's own origin could reach into the app.
function plainFrame(src: string): FrameContent {
  const isForeign = isWebAddress(src) && new URL(src).origin !== window.location.origin;
  return { src, sandbox: isForeign ? `${SANDBOX} allow-same-origin` : SANDBOX };
}

async function fetchPage(url: string): Promise<{ html: string; url: string } | undefined> {
  try {
    const answer = await fetch(url, { credentials: 'omit' });
    const isPage = answer.headers.get('content-type')?.includes('html');
    return isPage ? { html: await answer.text(), url: answer.url || url } : undefined;
  } catch {
    // Most sites let no other site read their pages.
    return undefined;
  }
}

// The handlers take the toolkit's synthetic events; they read the native part alone.
const eventOf = <Event,>(nativeEvent: object) => ({ nativeEvent }) as Event;

/** The place once the page shows another address; a redirect takes the place of the address that led to it. */
function placeAfterMoving(place: Place, url: string, isRedirect: boolean): Place {
  const { history, index } = place;
  if (isRedirect) return { ...place, history: history.map((one, at) => (at === index ? url : one)) };
  if (history[index - 1] === url) return { ...place, index: index - 1 };
  return { ...placeAfterOpening(place, url), visit: place.visit };
}

/** The last place that may be shown. */
function placeAfterRefusal({ history, index, visit }: Place, isRedirect: boolean): Place {
  if (!isRedirect) return { history, index, visit: visit + 1 };
  return index > 0
    ? { history: history.slice(0, index), index: index - 1, visit: visit + 1 }
    : { history: ['about:blank'], index: 0, visit: visit + 1 };
}

const isSamePage = (one: string, other: string) =>
  one === other || (URL.canParse(one) && URL.canParse(other) && new URL(one).href === new URL(other).href);

/** What is certain not to come, in the browser's own words. Many sites refuse a `fetch` and show in a frame. */
const FAILURES = {
  offline: { description: 'net::ERR_INTERNET_DISCONNECTED', code: -106 },
  unreachable: { description: 'net::ERR_CONNECTION_FAILED', code: -104 },
};

const originOf = (url: string) => (URL.canParse(url) ? new URL(url).origin : '');

/**
 * The web view in a browser: a frame. Sites of the local network run the app's scripts and keep their origin. Of
 * other pages, one that may be read is loaded as a copy with its bridge to the app, and any other is shown as it is,
 * without injected scripts and messages.
 */
export function WebView(props: WebViewComponentProps) {
  const { source, style, containerStyle, testID, ref } = props;
  const latest = useRef(props);
  latest.current = props;

  const firstUrl = source && 'uri' in source ? source.uri : '';
  const html = source && 'html' in source ? source.html : undefined;
  const baseUrl = (source && 'html' in source && source.baseUrl) || 'about:blank';

  const [{ history, index, visit }, setPlace] = useState<Place>({ history: [firstUrl], index: 0, visit: 0 });
  const [frame, setFrame] = useState<{ visit: number; content: FrameContent }>();
  const element = useRef<HTMLIFrameElement>(null);
  const channel = useRef(randomUUID()).current;
  const title = useRef('');
  const url = history[index] ?? '';

  const eventFor = (loading: boolean): WebViewNavigation => ({
    url: html === undefined ? url : baseUrl,
    title: title.current,
    loading,
    canGoBack: index > 0,
    canGoForward: index < history.length - 1,
    lockIdentifier: 0,
    navigationType: 'other',
  });
  const makeEvent = useRef(eventFor);
  makeEvent.current = eventFor;

  const go = (step: number) =>
    setPlace((place) => {
      const next = place.index + step;
      return next in place.history ? { ...place, index: next, visit: place.visit + 1 } : place;
    });
  const isSite = html === undefined && isLocalSite(url);
  // What is meant for one site must not reach another that the frame shows by now.
  const run = (script: string) =>
    element.current?.contentWindow?.postMessage({ channel, script }, isSite ? originOf(url) : '*');

  const runLatest = useRef(run);
  runLatest.current = run;
  /** The visit has brought a page that could tell so. */
  const hasStarted = useRef(false);
  const latestUrl = useRef(url);
  latestUrl.current = url;

  useImperativeHandle(ref, () => ({
    goBack: () => go(-1),
    goForward: () => go(1),
    reload: () => go(0),
    stopLoading: () => setFrame(undefined),
    injectJavaScript: (script) => runLatest.current(script),
    clearCache() {},
  }));

  // Another source loads in the same view, behind the pages that it has shown.
  useEffect(() => {
    setPlace((place) => {
      const shown = place.history[place.index];
      if (shown === firstUrl) return place;
      return placeAfterOpening(shown === 'about:blank' ? { ...place, index: -1 } : place, firstUrl);
    });
  }, [firstUrl]);

  const frameName = `velmora-${channel}`;
  const siteScript = `${makeSiteBridge(channel)}\n${props.injectedJavaScriptBeforeContentLoaded ?? ''}`;
  const latestSiteScript = useRef(siteScript);
  latestSiteScript.current = siteScript;

  // The page may load anew, or go to another one, at any time.
  useEffect(() => {
    if (isSite) leaveScript(latestUrl.current, frameName, siteScript).catch(() => {});
  }, [isSite, frameName, siteScript]);

  // An address that the page has moved to by itself is loaded already.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each visit loads the address that it is for
  useEffect(() => {
    const url = latestUrl.current;
    let left = false;
    hasStarted.current = false;
    const { injectedJavaScriptBeforeContentLoaded: firstScript = '', onLoadStart } = latest.current;
    const needsBridge = firstScript !== '' || latest.current.onMessage !== undefined;
    title.current = '';
    const navigation = makeEvent.current(true);
    onLoadStart?.(eventOf(navigation));
    // A frame tells only when it has loaded.
    const tellProgress = (progress: number) =>
      latest.current.onLoadProgress?.(eventOf({ ...makeEvent.current(true), progress }));
    tellProgress(0.2);
    latest.current.onNavigationStateChange?.(navigation);

    const fail = (failure: (typeof FAILURES)[keyof typeof FAILURES]) => {
      if (left) return;
      setFrame(undefined);
      const { onLoadProgress, onError, onLoadEnd } = latest.current;
      const event = eventOf<never>({ ...makeEvent.current(false), ...failure, progress: 1 });
      onLoadProgress?.(event);
      onError?.(event);
      onLoadEnd?.(event);
    };

    const load = async () => {
      if (html === undefined && isLocalSite(url)) {
        try {
          await leaveScript(url, frameName, latestSiteScript.current);
        } catch {
          return fail(FAILURES.unreachable);
        }
        if (left) return;
        tellProgress(0.6);
        setFrame({ visit, content: { ...plainFrame(url), name: frameName } });
        return;
      }
      if (html === undefined && isWebAddress(url) && !navigator.onLine && !isOnThisDevice(url)) {
        return fail(FAILURES.offline);
      }
      const page = html === undefined ? needsBridge && url && (await fetchPage(url)) : { html, url: baseUrl };
      if (left) return;
      const content = page
        ? { srcDoc: preparePage(page.html, page.url, channel, firstScript), sandbox: SANDBOX }
        : plainFrame(url || 'about:blank');
      tellProgress(0.6);
      setFrame({ visit, content });
    };
    void load();
    return () => {
      left = true;
    };
  }, [html, baseUrl, visit, channel]);

  useEffect(() => {
    const receive = ({ source: sender, origin, data }: MessageEvent) => {
      if (!sender || sender !== element.current?.contentWindow || data?.channel !== channel) return;
      const report = data.report as PageReport;
      const { onMessage, onShouldStartLoadWithRequest, onNavigationStateChange } = latest.current;
      const navigation = makeEvent.current(false);
      const isOfSite = isLocalSite(origin);
      if (report.kind === 'message') {
        const sentFrom = originOf(report.url) === origin ? report.url : origin;
        onMessage?.(eventOf({ ...navigation, data: report.data, ...(isOfSite && { url: sentFrom }) }));
      } else if (report.kind === 'started' || report.kind === 'moved') {
        if (!isOfSite || originOf(report.url) !== origin) return;
        const isRedirect = !hasStarted.current;
        hasStarted.current = true;
        if (isSamePage(report.url, navigation.url)) return;
        const moved = { ...navigation, url: report.url, loading: report.kind === 'started' };
        if (moved.loading && onShouldStartLoadWithRequest?.({ ...moved, isTopFrame: true }) === false) {
          setPlace((place) => placeAfterRefusal(place, isRedirect));
          return;
        }
        setPlace((place) => placeAfterMoving(place, report.url, isRedirect));
        onNavigationStateChange?.({ ...moved, canGoBack: navigation.canGoBack || !isRedirect });
      } else if (report.kind === 'loaded') {
        title.current = report.title;
        onNavigationStateChange?.({ ...navigation, title: report.title });
      } else {
        const request = {
          ...navigation,
          url: report.url,
          navigationType: 'click' as const,
          isTopFrame: true,
        };
        // Any other scheme could reach the app, or another one, past its sandbox.
        if (isWebAddress(report.url) && (onShouldStartLoadWithRequest?.(request) ?? true))
          setPlace((place) => placeAfterOpening(place, report.url));
      }
    };
    window.addEventListener('message', receive);
    return () => window.removeEventListener('message', receive);
  }, [channel]);

  const finishLoad = () => {
    const { injectedJavaScript, onLoadProgress, onLoad, onLoadEnd, onNavigationStateChange } = latest.current;
    if (injectedJavaScript) run(injectedJavaScript);
    const navigation = eventFor(false);
    onLoadProgress?.(eventOf({ ...navigation, progress: 1 }));
    onLoad?.(eventOf(navigation));
    onLoadEnd?.(eventOf(navigation));
    onNavigationStateChange?.(navigation);
  };

  return (
    <View style={[styles.container, containerStyle, style]} testID={testID}>
      {frame && (
        <iframe
          // Each visit has a frame of its own: a frame keeps the rights it was made with.
          key={frame.visit}
          ref={element}
          title={title.current || 'web page'}
          {...frame.content}
          allow="clipboard-write; fullscreen"
          referrerPolicy="no-referrer"
          onLoad={finishLoad}
          style={{ width: '100%', height: '100%', border: 0 }}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, overflow: 'hidden', backgroundColor: '#fff' },
});
