import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { createRequest, uploadFiles } from '@/services/support/tickets';
import { setLocale, updateAuthToken } from '@/store/deviceActions';
import { updateIdentity } from '@/store/identityActions';
import { dispatch } from '@/store/storeAccessor';

interface Received {
  url: string;
  headers: Record<string, unknown>;
  body: Buffer;
}

const app = vi.hoisted(() => ({ host: '', logins: 0, timeouts: [] as unknown[] }));

vi.mock('@/services/http/client', async (load) => {
  const client = await load<typeof import('@/services/http/client')>();
  const sendRequest: typeof client.sendRequest = (config) => {
    app.timeouts.push(config.timeout);
    return client.sendRequest(config);
  };
  return { ...client, sendRequest };
});

vi.mock('@/platform/settings', () => ({
  setting: (name: string, fallback: string) =>
    ({ HELP_DESK_HOST: app.host, HELP_DESK_EMPTY_FIELD: '11', HELP_DESK_PORTRAIT_FIELD: '12' })[name] ??
    fallback,
}));
vi.mock('@/services/login/login', () => ({
  authFailedHandle: async () => {
    app.logins += 1;
  },
}));
vi.mock('@/base/device', async (load) => ({
  ...(await load<object>()),
  getDeviceToken: () => 'device-1',
  getReadableVersion: () => '2.13.0.7',
  getDeviceLocale: () => 'de-AT',
  getTimeZone: () => 'Europe/Vienna',
  getCountry: () => ({ code: 'AT', name: 'Austria' }),
}));
vi.mock('@/platform/deviceInfo', async (load) => {
  const { deviceInfo } = await load<{ deviceInfo: object }>();
  const phone = { getBrand: () => 'Brand', getModel: () => 'One', getSystemVersion: () => '14' };
  return { deviceInfo: { ...deviceInfo, ...phone } };
});

let received: Received[];
let answer: (request: Received) => Promise<[status: number, body: unknown]>;

const server = createServer(async (request, response) => {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  const entry = { url: request.url ?? '', headers: request.headers, body: Buffer.concat(chunks) };
  received.push(entry);
  const [status, body] = await answer(entry);
  response.writeHead(status).end(JSON.stringify(body));
});

beforeAll(async () => {
  // One that closes a resting connection can do so just when the next request is on its way.
  server.keepAliveTimeout = 0;
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  app.host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => server.close());

beforeEach(() => {
  received = [];
  app.logins = 0;
  app.timeouts = [];
  startStore();
  dispatch(setLocale('en-US'));
  dispatch(updateAuthToken('secret'));
  dispatch(updateIdentity({ identifier: 'identity-1' }));
});

const ticket = {
  email: 'a@b.c',
  subject: 'Help',
  comment: 'It fails',
  currentAddress: '0x1',
  attachments: ['t1'],
  tags: ['swap'],
};

it('files a ticket that describes device and user', async () => {
  answer = async () => [201, { request: { id: 5 } }];
  expect(await createRequest(ticket)).toEqual({ request: { id: 5 } });

  const [{ url, headers, body }] = received as [Received];
  expect(url).toBe('/api/v2/requests');
  expect(headers).toMatchObject({ 'content-type': 'application/json' });
  expect(Object.keys(headers).filter((name) => /^x-|authorization/.test(name))).toEqual([]);
  const { request } = JSON.parse(body.toString());
  const portrait = request.custom_fields[1].value.split('\n    \n');
  expect(request).toEqual({
    requester: { name: 'device-1', email: 'a@b.c' },
    subject: 'Help',
    comment: { body: 'It fails', uploads: ['t1'] },
    tags: ['2.0', 'en-US', 'web', '2.13.0.7', 'swap'],
    custom_fields: [
      { id: 11, value: null },
      { id: 12, value: expect.any(String) },
    ],
  });
  expect(portrait).toEqual([
    'Device And OS: Brand One 14',
    'Device Locale: de-AT',
    'Location: Europe/Vienna',
    'Country: Austria',
    'App Version: 2.13.0.7',
    'App Locale: en-US',
    expect.stringMatching(/^Screen Size: \d+x\d+$/),
    expect.stringMatching(/^Density: @\d+x$/),
    'Wallet Address: 0x1',
    'Device Token: device-1',
    'Identifier: identity-1',
  ]);
});

it('uploads the bytes of each file and keeps the order of the files', async () => {
  answer = async ({ url }) => {
    const [, number = ''] = /(\d)\.png$/.exec(url) ?? [];
    await new Promise((resolve) => setTimeout(resolve, 60 - 20 * Number(number)));
    return [201, { upload: { token: `token ${number}` } }];
  };
  const files = ['a 1.png', 'b&c=2.png', 'd3.png'].map((fileName, index) => ({
    fileName,
    data: Buffer.from([0, 255, index]).toString('base64'),
  }));
  expect(await uploadFiles(files)).toEqual(['token 1', 'token 2', 'token 3']);
  expect(received.map(({ url }) => url).sort()).toEqual([
    '/api/v2/uploads?filename=a%201.png',
    '/api/v2/uploads?filename=b%26c%3D2.png',
    '/api/v2/uploads?filename=d3.png',
  ]);
  for (const { url, headers, body } of received) {
    expect(headers['content-type']).toBe('application/binary');
    expect([...body]).toEqual([0, 255, Number(/(\d)\.png$/.exec(url)?.[1]) - 1]);
  }
  expect(await uploadFiles([])).toEqual([]);
});

it('leaves a slow line time for pictures, which share it, and for the ticket', async () => {
  answer = async () => [201, {}];
  const picture = { fileName: 'a.png', data: Buffer.alloc(1_000_000).toString('base64') };
  await uploadFiles([picture, picture]);
  await createRequest(ticket);
  expect(app.timeouts).toEqual([50_000, 50_000, 30_000]);
});

it('fails when the help desk refuses, without a login or another attempt', async () => {
  answer = async () => [401, { error: 'Unauthorized' }];
  await expect(createRequest(ticket)).rejects.toThrow();
  await expect(uploadFiles([{ fileName: 'a.png', data: 'AA==' }])).rejects.toThrow();
  expect(received).toHaveLength(2);
  expect(app.logins).toBe(0);
});
