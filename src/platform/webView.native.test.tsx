import { act, render } from '@testing-library/react';
import { useEffect, useImperativeHandle } from 'react';
import type { WebViewProps } from 'react-native-webview';
import { expect, test, vi } from 'vitest';
import * as linking from './linking';
import { WebView } from './webView.native';
import type { WebViewComponentProps } from './webViewTypes';

const view = vi.hoisted(() => ({
  props: {} as WebViewProps,
  scripts: [] as string[],
  calls: [] as string[],
}));
vi.mock('react-native', async (load) => ({ ...(await load<object>()), Platform: { OS: 'android' } }));
vi.mock('react-native-webview', () => ({
  WebView({ ref, ...props }: WebViewComponentProps) {
    useImperativeHandle(
      ref,
      () =>
        ({
          injectJavaScript: (script: string) => view.scripts.push(script),
          reload: () => view.calls.push('loaded'),
        }) as never,
    );
    useEffect(() => void view.calls.push('made'), []);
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

test('a link to a mail address leaves the page where it is, and opens from texts of the app alone', () => {
  const openUrl = vi.spyOn(linking, 'openUrl').mockResolvedValue();
  const isLoaded = (url: string) => view.props.onShouldStartLoadWithRequest?.({ url } as never);
  render(<WebView source={{ html: '<p>Terms</p>' }} />);
  const links = ['about:blank', 'https://shop.example/', 'mailto:shop@shop.example', 'tg://resolve'];
  expect(links.map(isLoaded)).toEqual([true, true, false, false]);
  render(<WebView source={{ uri: 'https://shop.example' }} />);
  expect(isLoaded('mailto:ad@shop.example')).toBe(false);
  expect(openUrl).toHaveBeenCalledExactlyOnceWith('mailto:shop@shop.example');
});

test.each<[string, 'onRenderProcessGone' | 'onContentProcessDidTerminate', WebViewProps['source'], string]>([
  ['a page on Android', 'onRenderProcessGone', { uri: 'https://shop.example' }, 'made'],
  ['a page on an iPhone', 'onContentProcessDidTerminate', { uri: 'https://shop.example' }, 'loaded'],
  ['a text on an iPhone', 'onContentProcessDidTerminate', { html: '<p>Terms</p>' }, 'made'],
])('%s that the system has ended comes back', (_, event, source, outcome) => {
  render(<WebView source={source} />);
  view.calls = [];
  act(() => view.props[event]?.({} as never));
  expect(view.calls).toEqual([outcome]);
});

test('a page that is too heavy for the phone is given up, but not one that stays open for long', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  render(<WebView source={{ uri: 'https://shop.example' }} />);
  const countRestarts = (pause: number) => {
    view.calls = [];
    for (let end = 0; end < 20; end += 1) {
      vi.advanceTimersByTime(pause);
      act(() => view.props.onContentProcessDidTerminate?.({} as never));
    }
    return view.calls.length;
  };
  expect([countRestarts(10_000), countRestarts(600_000)]).toEqual([5, 20]);
  vi.useRealTimers();
});
