import { act, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { WebViewComponentProps } from '@/platform/webViewTypes';
import { type FragmentWebView, providePageServices } from './pageServices';
import { pipeToFragmentsEvent } from './protocol';
import { RemoteFragments, type RemoteFragmentsHandle } from './RemoteFragments';

const view = vi.hoisted(() => ({ props: {} as WebViewComponentProps, scripts: [] as string[] }));
vi.mock('@/platform/webView', async () => {
  const { useImperativeHandle } = await import('react');
  return {
    WebView: (props: WebViewComponentProps) => {
      view.props = props;
      useImperativeHandle(
        props.ref,
        () => ({ injectJavaScript: (script: string) => view.scripts.push(script) }) as never,
      );
      return null;
    },
  };
});
const captureMessage = vi.hoisted(() => vi.fn());
vi.mock('@/base/errorReporter', () => ({ captureMessage }));

const URI = 'https://fragments.example/nft?id=1';
const apiCalls: string[] = [];
let managersView: FragmentWebView | undefined;

class DAppMessageManager {
  constructor(_: object, webView: FragmentWebView) {
    managersView = webView;
  }
  handleAPICall(text: string) {
    apiCalls.push(text);
  }
}

const show = async (props: object = {}) => {
  const result = render(<RemoteFragments uri={URI} {...props} />);
  await act(async () => {});
  return result;
};
const post = (message: unknown, url = URI) => {
  const data = typeof message === 'string' ? message : JSON.stringify(message);
  view.props.onMessage?.({ nativeEvent: { data, url } } as never);
};
/** Runs a script for the page and gives what it left in its window. */
function run(script: string) {
  const events: unknown[] = [];
  const page = {
    addEventListener: vi.fn(),
    dispatchEvent: (event: MessageEvent) => events.push(JSON.parse(event.data)),
  } as { velmoraFragments?: unknown; dispatchEvent: unknown; addEventListener: unknown };
  new Function('window', script)(page);
  return { page, events };
}

beforeEach(() => {
  apiCalls.length = 0;
  view.scripts.length = 0;
  providePageServices(async () => ({
    pageSdkScripts: [';/*1*/', ';/*2*/'],
    makeNavigatorLanguageScript: () => ';/*3*/',
    pageClosingScript: ';/*4*/',
    getHeaders: async () => ({ 'X-APP-ID': 'app' }),
    DAppMessageManager,
  }));
});

it('gives the page its data before it loads, whatever they hold', async () => {
  const data = { name: '</script><script>alert(1)</script>\u2028"\\' };
  await show({ data });
  const script = view.props.injectedJavaScriptBeforeContentLoaded ?? '';
  expect(script).not.toMatch(/[<\u2028]/);
  expect(run(script).page.velmoraFragments).toEqual(data);
  expect(script.match(/\/\*\d\*\//g)?.join('')).toBe('/*1*//*2*//*3*//*4*/');
  expect(view.props.source).toEqual({ uri: URI, headers: { 'X-APP-ID': 'app' } });
});

it('lets a page call only what its screen offers', async () => {
  const [onPress, onInjectLoad, onSourceLoaded, onError] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()];
  await show({ onPress, onInjectLoad, onSourceLoaded, onError, title: 'text' });
  post({ type: 'click', invokeBy: 'AUTO', context: 1 });
  post({ type: 'scroll', invokeBy: 'AUTO', context: 2 });
  for (const type of ['onSourceLoaded', 'onPress', 'onError', 'title', 'constructor', 'toString']) {
    post({ type, invokeBy: 'DIRECTLY', context: 3 });
  }
  post({ type: 'message', invokeBy: 'LOAD' });
  expect([onPress.mock.calls, onInjectLoad.mock.calls, onSourceLoaded.mock.calls]).toEqual([
    [[1]],
    [[]],
    [[3]],
  ]);
  expect([onError.mock.calls, apiCalls]).toEqual([[], []]);
});

it('hands calls of the DApp API on', async () => {
  const call = '{"apiName":"native.toast","messageId":1}';
  await show();
  post('');
  post(call);
  post('no JSON');
  post('null');
  post({ type: 'x', invokeBy: 'toString' });
  post({ type: 'x', invokeBy: 'BY_DAPP_MESSAGE_MANAGER', context: call });
  post({ type: 'x', invokeBy: 'BY_DAPP_MESSAGE_MANAGER', context: {} });
  expect(apiCalls).toEqual([call, 'no JSON', 'null', '{"type":"x","invokeBy":"toString"}', call]);
});

it.each([
  'https://evil.example/',
  'https://fragments.example.evil.example/',
  'http://fragments.example/',
  'null',
  '',
])('ignores messages of the foreign page "%s"', async (url) => {
  const onPress = vi.fn();
  await show({ onPress });
  post({ type: 'click', invokeBy: 'AUTO' }, url);
  post('{"apiName":"native.toast","messageId":1}', url);
  expect([onPress.mock.calls, apiCalls]).toEqual([[], []]);
});

it('sends new data and events into the page', async () => {
  const ref = createRef<RemoteFragmentsHandle>();
  const data = { count: 1 };
  const { rerender, unmount } = await show({ ref, data });
  rerender(<RemoteFragments ref={ref} uri={URI} data={data} />);
  expect(view.scripts).toEqual([]);
  rerender(<RemoteFragments ref={ref} uri={URI} data={{ ...data }} />);
  ref.current?.dispatch('onFilter', 'a');
  expect(view.scripts.flatMap((script) => run(script).events)).toEqual([
    { type: 'onUpdate', data },
    { type: 'onFilter', data: 'a' },
  ]);
  expect(pipeToFragmentsEvent(1, 'x')).toBe('{"type":"x","data":1}');
  unmount();
  expect(managersView?.unmounted).toBe(true);
});

it('shows its placeholder until the page has loaded, and reports a failed load first', async () => {
  const order: string[] = [];
  captureMessage.mockImplementation((text) => order.push(text));
  await show({ placeholder: <hr />, onError: () => order.push('onError') });
  expect(screen.getByRole('separator')).toBeTruthy();
  view.props.onError?.({ nativeEvent: { code: -2 } } as never);
  expect(order).toEqual(['{"code":-2}', 'onError']);
  act(() => view.props.onLoadEnd?.({} as never));
  expect(screen.queryByRole('separator')).toBeNull();
});
