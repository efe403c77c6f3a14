import { render } from '@testing-library/react';
import { useImperativeHandle } from 'react';
import type { WebViewProps } from 'react-native-webview';
import { expect, test, vi } from 'vitest';
import { WebView } from './webView.native';
import type { WebViewComponentProps } from './webViewTypes';

const view = vi.hoisted(() => ({ props: {} as WebViewProps, scripts: [] as string[] }));
vi.mock('react-native', async (load) => ({ ...(await load<object>()), Platform: { OS: 'android' } }));
vi.mock('react-native-webview', () => ({
  WebView({ ref, ...props }: WebViewComponentProps) {
    useImperativeHandle(
      ref,
      () => ({ injectJavaScript: (script: string) => view.scripts.push(script) }) as never,
    );
    view.props = props;
    return null;
  },
}));

test('on Android a link for a new window is followed in place, also to another app', () => {
  render(<WebView source={{ uri: 'https://shop.example' }} />);
  const links = ['https://shop.example/cups', 'tg://resolve?domain=shop', 'mailto:shop@shop.example'];
  const tricks = [
    'javascript:alert(1)',
    'data:text/html,x',
    'blob:https://ad.example/1',
    'file:///etc/hosts',
  ];
  for (const targetUrl of [...tricks, ...links])
    view.props.onOpenWindow?.({ nativeEvent: { targetUrl } } as never);
  expect(view.scripts).toEqual(links.map((link) => `location.href=${JSON.stringify(link)};true;`));
});
