import type { Ref } from 'react';
import { WebView as NativeWebView } from 'react-native-webview';
import type { WebViewComponentProps } from './webViewTypes';

export const WebView = ({ ref, ...props }: WebViewComponentProps) => (
  <NativeWebView {...props} ref={ref as Ref<NativeWebView>} />
);
