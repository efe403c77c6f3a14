import axios from 'axios';
import { expect, test, vi } from 'vitest';
import { getEndpoint } from './gateway';

test('a domain out of reach is served by a stand-in that answers', async () => {
  vi.spyOn(axios, 'head').mockImplementation(async (url) => {
    if (!url.includes('second')) throw new Error('Network Error');
    return { status: 404 };
  });
  const domain = { ident: 'maker.com', stands: 'first.net, second.net' };
  const endpoint = await getEndpoint(domain);
  expect(endpoint?.host).toBe('second.net');

  const moved: [string, string | undefined][] = [
    ['https://eth-mainnet.maker.com/rpc?x=maker.com', 'https://eth-mainnet.second.net/rpc?x=maker.com'],
    ['maker.com', 'second.net'],
    ['https://maker.com:8443', 'https://second.net:8443'],
    ['https://maker.com.evil.org/', 'https://maker.com.evil.org/'],
    ['https://notmaker.com/', 'https://notmaker.com/'],
    ['https://other.org/maker.com', 'https://other.org/maker.com'],
  ];
  for (const [url, expected] of moved) expect(endpoint?.purge(url)).toBe(expected);
  expect(await getEndpoint({ ident: 'alone.com', stands: '' })).toBeUndefined();
});

test('a start without a connection settles nothing', async () => {
  const domain = { ident: 'far.com', stands: 'near.net' };
  const probe = vi.spyOn(axios, 'head').mockRejectedValue(new Error('Network Error'));
  expect(await getEndpoint(domain)).toBeUndefined();

  probe.mockImplementation(async (url) => {
    if (!url.includes('near.net')) throw new Error('Network Error');
    return { status: 200 };
  });
  expect((await getEndpoint(domain))?.host).toBe('near.net');
});
