/*
 * Adds to the library's web view props a ref that exposes just a small set of commands, not the
 * library's own instance.
 */
import type { Ref } from 'react';
import type { WebViewProps } from 'react-native-webview';

export type { WebViewNavigation, WebViewProps } from 'react-native-webview';

export interface WebViewHandle {
  goBack(): void;
  goForward(): void;
  reload(): void;
  stopLoading(): void;
  injectJavaScript(script: string): void;
  clearCache(includeDiskFiles: boolean): void;
}

export type WebViewComponentProps = WebViewProps & { ref?: Ref<WebViewHandle> };
