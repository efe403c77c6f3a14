import { act, render, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { WebView } from './webView';

test('a framed page leads to web pages alone: other addresses would run with the rights of the app', async () => {
  const onShouldStartLoadWithRequest = vi.fn(() => false);
  const view = render(<WebView source={{ html: '<p>page</p>' }} {...{ onShouldStartLoadWithRequest }} />);
  const frame = await waitFor(() => view.container.querySelector('iframe') as HTMLIFrameElement);
  const [, channel] = /channel: "([^"]+)"/.exec(frame.srcdoc) ?? [];
  expect(channel).toBeTruthy();
  const open = (url: unknown) =>
    act(async () => {
      const data = { channel, report: { kind: 'open', url } };
      window.dispatchEvent(new MessageEvent('message', { source: frame.contentWindow, data }));
    });
  for (const url of ['javascript:alert(1)', 'data:text/html,x', 'tel:1', 'velmorav2://x', 'http://', 7]) {
    await open(url);
  }
  expect(onShouldStartLoadWithRequest).not.toHaveBeenCalled();
  await open('https://page.example/');
  expect(onShouldStartLoadWithRequest).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ url: 'https://page.example/' }),
  );
});

test.each([
  ['a site of this device that takes no script', 'http://shop.localhost/', true],
  ['any other site while the device is offline', 'https://shop.example/', false],
])('%s is told to be out of reach', async (_, uri, onLine) => {
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new TypeError('Failed to fetch')));
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(onLine);
  const onError = vi.fn();
  const view = render(<WebView source={{ uri }} onMessage={() => {}} onError={onError} />);
  await waitFor(() => expect(onError).toHaveBeenCalledOnce());
  expect(view.container.querySelector('iframe')).toBeNull();

  // A failed request alone proves nothing.
  online.mockReturnValue(true);
  view.rerender(
    <WebView source={{ uri: 'https://other.example/' }} onMessage={() => {}} onError={onError} />,
  );
  await waitFor(() => expect(view.container.querySelector('iframe')).not.toBeNull());
  expect(onError).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
  online.mockRestore();
});
