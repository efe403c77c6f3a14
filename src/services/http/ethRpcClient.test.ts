import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { globalIsOfflineDb } from '@/store/localData/globalStates';
import { startLocalDataStore } from '@/store/localData/testStore';
import { showLocalData } from '@/store/testStore';
import { createEthClient, ethRpcClient } from './ethRpcClient';
import { type Answer, type Received, startServer } from './testServer';

vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: () => {} }));

interface Payload {
  id: number;
  method: string;
}

let node: Awaited<ReturnType<typeof startServer>>;
let answer: (request: Received) => Answer;

beforeAll(async () => {
  node = await startServer((request) => answer(request));
});
afterAll(() => node.stop());
beforeEach(() => {
  startLocalDataStore();
  node.received.length = 0;
});

it('follows its provider, while a bound client stays with its node', async () => {
  answer = ({ url }) => ({ body: { jsonrpc: '2.0', id: 1, result: url } });
  await expect(ethRpcClient.request('eth_chainId')).rejects.toThrow('Provider not set');
  const bound = createEthClient(`${node.url}/first`);
  ethRpcClient.setProvider(`${node.url}/first`);
  await expect(ethRpcClient.request('eth_chainId')).resolves.toBe('/first');
  ethRpcClient.setProvider(`${node.url}/second`);
  await expect(ethRpcClient.request('eth_chainId')).resolves.toBe('/second');
  await expect(bound.request('eth_chainId')).resolves.toBe('/first');
  expect(node.received[0]?.headers).not.toHaveProperty('x-device-token');
});

it.each<[string, Answer, object]>([
  [
    "the node's error",
    { status: 400, body: { error: { code: 3, message: 'reverted', data: '0x08' } } },
    { code: 3, message: 'reverted', data: '0x08' },
  ],
  [
    'an HTML page',
    { status: 502, body: '<html>down' },
    { message: 'Invalid JSON RPC response: network_error' },
  ],
  ['another text', { body: 'busy' }, { message: 'Invalid JSON RPC response: busy' }],
  ['no result', { body: { id: 1 } }, { message: 'Invalid JSON RPC response: {"id":1}' }],
])('rejects with %s', async (_name, given, expected) => {
  answer = () => given;
  await expect(createEthClient(node.url).request('eth_call')).rejects.toMatchObject(expected);
});

it.each<[unknown, object]>([
  [
    { id: 7, result: null },
    { jsonrpc: '2.0', id: 7, result: null },
  ],
  [{ error: { code: 3, message: 'reverted' } }, { jsonrpc: '2.0', error: { code: 3, message: 'reverted' } }],
  [{ message: 'Too many requests' }, new Error('Invalid JSON RPC response: {"message":"Too many requests"}')],
  [{ error: 'Too many requests' }, new Error('Invalid JSON RPC response: {"error":"Too many requests"}')],
])("hands on a page's request, but no gateway's notice as its result: %j", async (body, expected) => {
  answer = () => ({ body });
  const payload = { jsonrpc: '2.0', id: 7, method: 'eth_getTransactionReceipt', params: [] } as const;
  const outcome = await createEthClient(node.url)
    .send(payload)
    .catch((error) => new Error(error.message));
  expect(outcome).toEqual(expected);
});

it('tells a node that cannot be reached from a device that is offline', async () => {
  const client = createEthClient('http://me:secret@127.0.0.1:1');
  await expect(client.request('eth_chainId')).rejects.toThrow("Couldn't connect to node 127.0.0.1:1.");
  showLocalData(globalIsOfflineDb, true);
  await expect(client.request('eth_chainId')).rejects.toThrow('network_request_failed');
});

it('gives each request of a batch its own answer, whatever the order', async () => {
  const outcomes: Record<string, unknown> = {};
  const run = async () => {
    const batch = createEthClient(node.url).createBatch();
    for (const method of ['good', 'bad', 'lost']) {
      batch.add({
        method,
        params: [],
        onResult: (result) => {
          outcomes[method] = result;
        },
        onError: (error) => {
          outcomes[method] = error.message;
        },
      });
    }
    await batch.execute();
    return outcomes;
  };
  answer = ({ body }) => {
    const [good, bad] = body as Payload[];
    return {
      body: [
        { id: bad?.id, error: { message: 'refused' } },
        { id: good?.id, result: '0x1' },
      ],
    };
  };
  expect(await run()).toEqual({
    good: '0x1',
    bad: 'refused',
    lost: expect.stringContaining('Invalid JSON RPC response'),
  });
  expect(node.received).toHaveLength(1);

  answer = () => ({ body: { error: { message: 'no batches' } } });
  expect(await run()).toEqual({ good: 'no batches', bad: 'no batches', lost: 'no batches' });
});
