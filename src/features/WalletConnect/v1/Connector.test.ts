import { beforeEach, expect, it, vi } from 'vitest';
import { Connector } from './Connector';
import { seal, unseal } from './messageCipher';

type Deliver = (topic: string, payload: string) => void;

const { bridge } = vi.hoisted(() => ({
  bridge: { deliver: undefined as Deliver | undefined, sent: [] as [string, string][], isClosed: false },
}));

vi.mock('./bridgeSocket', () => ({
  openBridgeSocket: (_url: string, _topics: string[], deliver: Deliver) => {
    bridge.deliver = deliver;
    return {
      publish: (topic: string, payload: string) => void bridge.sent.push([topic, payload]),
      close: () => {
        bridge.isClosed = true;
      },
    };
  },
}));

const KEY = 'ab'.repeat(32);
const clientMeta = { name: 'Wallet', url: 'https://wallet.example', icons: [] };

const open = () =>
  new Connector({ uri: `wc:hand-shake@1?bridge=https%3A%2F%2Fb.example&key=${KEY}`, clientMeta });
const receive = (topic: string, message: object, key = KEY) => bridge.deliver?.(topic, seal(message, key));
const ask = (peerId: string) => {
  const peerMeta = { name: peerId, url: '', icons: [] };
  receive('hand-shake', { id: 7, method: 'wc_sessionRequest', params: [{ peerId, peerMeta }] });
};
const answers = () => bridge.sent.map(([topic, payload]) => [topic, unseal(payload, KEY)]);

beforeEach(() => {
  Object.assign(bridge, { sent: [], isClosed: false });
});

it('serves the first who asks, and only once the user has agreed', () => {
  const connector = open();
  const onCall = vi.fn();
  connector.on('call_request', onCall);
  const call = { id: 8, method: 'eth_accounts', params: [] };

  ask('shop');
  ask('thief');
  receive('hand-shake', call);
  expect(onCall).not.toHaveBeenCalled();
  connector.approveSession({ accounts: ['0xA'], chainId: 1 });
  receive(connector.session.clientId, call);
  expect(onCall).toHaveBeenCalledExactlyOnceWith(call);

  expect(connector.peerMeta?.name).toBe('shop');
  expect(answers()).toEqual([
    ['shop', expect.objectContaining({ id: 8, error: { code: -32000, message: 'Session not approved' } })],
    ['shop', expect.objectContaining({ id: 7, result: expect.objectContaining({ accounts: ['0xA'] }) })],
  ]);
});

it('takes nothing that was written without the key', () => {
  open();
  expect(() =>
    receive('hand-shake', { id: 1, method: 'wc_sessionUpdate', params: [] }, 'cd'.repeat(32)),
  ).toThrow();
});

it('tells the end once, whoever brings it about', () => {
  const connector = open();
  const onEnd = vi.fn(() => connector.killSession());
  connector.on('disconnect', onEnd);
  ask('shop');
  connector.approveSession({ accounts: ['0xA'], chainId: 1 });
  receive(connector.session.clientId, { id: 9, method: 'wc_sessionUpdate', params: [{ approved: false }] });
  expect(onEnd).toHaveBeenCalledOnce();
  expect([bridge.isClosed, connector.connected, bridge.sent.length]).toEqual([true, false, 1]);
});

it('serves a request for a signature once, however often the bridge delivers it', () => {
  const connector = open();
  ask('shop');
  connector.approveSession({ accounts: ['0xA'], chainId: 1 });
  const payments = [8, 8].map((id) => seal({ id, method: 'eth_sendTransaction', params: [] }, KEY)) as [
    string,
    string,
  ];
  const deliverTo = (to: Connector, payload: string) => {
    const onCall = vi.fn();
    to.on('call_request', onCall);
    bridge.deliver?.(to.session.clientId, payload);
    return onCall.mock.calls.length;
  };
  expect(deliverTo(connector, payments[0])).toBe(1);
  expect(
    deliverTo(
      connector,
      payments[0].replace(/"hmac":"\w+"/, (hmac) => hmac.toUpperCase().replace('HMAC', 'hmac')),
    ),
  ).toBe(0);
  const stored = JSON.parse(JSON.stringify(connector.session));
  const restored = new Connector({ uri: '', session: stored, clientMeta });
  expect(payments.map((payload) => deliverTo(restored, payload))).toEqual([0, 1]);
});
