import { useImperativeHandle, useRef } from 'react';
import { Platform } from 'react-native';
import { WebView as NativeWebView, type WebViewProps } from 'react-native-webview';
import type { WebViewComponentProps, WebViewHandle } from './webViewTypes';

export function WebView({ ref, ...props }: WebViewComponentProps) {
  const view = useRef<NativeWebView>(null);
  useImperativeHandle(ref, () => view.current as WebViewHandle);

  const openInPlace: WebViewProps['onOpenWindow'] = ({ nativeEvent: { targetUrl } }) => {
    // What the view would run or show itself may be the work of a frame in the page.
    if (/^(javascript|data|blob|file|about):/i.test(targetUrl)) return;
    view.current?.injectJavaScript(`location.href=${JSON.stringify(targetUrl)};true;`);
  };
  return (
    <NativeWebView
      // Left alone, Android opens links for new windows where nobody sees them.
      onOpenWindow={Platform.OS === 'android' ? openInPlace : undefined}
      {...props}
      ref={view}
    />
  );
}
