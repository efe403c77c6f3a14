import { useImperativeHandle, useReducer, useRef } from 'react';
import { Platform } from 'react-native';
import { WebView as NativeWebView, type WebViewProps } from 'react-native-webview';
import { openUrl } from './linking';
import type { WebViewComponentProps, WebViewHandle } from './webViewTypes';

/** A page that ends more often, each time within a minute, is too heavy for the phone. */
const MOST_RESTARTS = 5;
const MINUTE = 60_000;

export function WebView({ ref, ...props }: WebViewComponentProps) {
  const view = useRef<NativeWebView>(null);
  const [life, beginAnew] = useReducer((count: number) => count + 1, 0);
  useImperativeHandle(ref, () => view.current as WebViewHandle);
  const hasAddress = props.source && 'uri' in props.source;
  const ends = useRef({ count: 0, last: 0 });

  const restart = (load: () => void) => () => {
    const { count, last } = ends.current;
    const now = Date.now();
    ends.current = { count: now - last < MINUTE ? count + 1 : 1, last: now };
    if (ends.current.count <= MOST_RESTARTS) load();
  };

  const openInPlace: WebViewProps['onOpenWindow'] = ({ nativeEvent: { targetUrl } }) => {
    // What the view would run or show itself may be the work of a frame in the page.
    if (/^(javascript|data|blob|file|about):/i.test(targetUrl)) return;
    view.current?.injectJavaScript(`location.href=${JSON.stringify(targetUrl)};true;`);
  };

  /** For pages without a handler of their own: a link that the view can't show would put an error in their place. */
  const keepPage: WebViewProps['onShouldStartLoadWithRequest'] = ({ url }) => {
    // What comes from the web can follow its links by itself: only the app's own texts open the mail app.
    if (!hasAddress && /^mailto:/i.test(url)) openUrl(url).catch(() => {});
    return /^(https?|about|file|data|blob):/i.test(url);
  };

  return (
    <NativeWebView
      key={life}
      // Where memory runs short, the systems end pages, which would stay white. Android's view ends with its page.
      onRenderProcessGone={restart(beginAnew)}
      onContentProcessDidTerminate={restart(hasAddress ? () => view.current?.reload() : beginAnew)}
      // Left alone, Android opens links for new windows where nobody sees them.
      onOpenWindow={Platform.OS === 'android' ? openInPlace : undefined}
      onShouldStartLoadWithRequest={keepPage}
      {...props}
      ref={view}
    />
  );
}
