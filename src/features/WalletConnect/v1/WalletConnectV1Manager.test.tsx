import { expect, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { DEEPLINKS } from '@/store/dapps/constants';
import { selectWalletConnectSessions } from '@/store/dapps/dappSelectors';
import { openRealm } from '@/store/database/realm';
import { ALICE, mainnet } from '@/store/wallets/testStore';
import { WalletConnectV1Manager } from './WalletConnectV1Manager';

const app = vi.hoisted(() => ({ isSigning: false, answers: [] as string[], goBack: vi.fn() }));
vi.mock('@/platform/callerApp', () => ({ callerApp: { goBack: app.goBack } }));
vi.mock('./Connector', async () => {
  const { default: EventEmitter } = await import('eventemitter3');
  class Connector extends EventEmitter {
    session: object;
    connected: boolean;
    constructor({ uri, session }: { uri: string; session?: object }) {
      super();
      const [, handshakeTopic, key] = /wc:(.)@.*key=(.*)/.exec(uri) ?? [];
      this.session = session ?? { handshakeTopic, bridge: 'b', key, accounts: [] };
      this.connected = Boolean(session);
    }
    approveSession = () => {
      this.connected = true;
    };
    updateSession = () => {};
    close = () => {};
    killSession = () => app.answers.push(`ended ${(this.session as { key: string }).key}`);
    approveRequest = () => app.answers.push('approved');
    rejectRequest = () => app.answers.push('rejected');
  }
  return { Connector };
});
vi.mock('./WalletConnectDAppFlow', () => ({
  WalletConnectDAppFlow: class {
    static signFlowIsDisplaying = () => app.isSigning;
    handleRequest = async () => {
      if (app.isSigning) throw new Error('wallet_is_in_another_signing');
    };
  },
}));

const wallet = { id: '', chainType: 'ETHEREUM', address: ALICE, networkConfig: { currentId: null } } as const;

test('a session goes on until the user has approved another one', async () => {
  startStore([mainnet]);
  await openRealm();
  app.answers = [];
  const open = (key: string) =>
    WalletConnectV1Manager.createInstance({
      uri: `wc:${key}@1?bridge=b&key=${key}`,
      currentWallet: wallet,
      currentNetwork: mainnet,
    });
  const stored = () => selectWalletConnectSessions().map((session) => (session as { key: string }).key);
  await open('a').approve([ALICE], 1);
  await open('b').killSession();
  expect([stored(), app.answers]).toEqual([['a'], ['ended b']]);
  const next = open('c');
  // The user chooses another wallet for it meanwhile.
  WalletConnectV1Manager.resetInstance();
  WalletConnectV1Manager.updateSession(wallet, mainnet);
  await next.approve([ALICE], 1);
  expect([stored(), app.answers]).toEqual([['c'], ['ended b', 'ended a']]);
  expect(WalletConnectV1Manager.getInstance()).toBe(next);

  // What the connection notes of a request is stored before it is served.
  Object.assign(next.connector?.session ?? {}, { served: ['mark'] });
  next.connector?.emit('call_request', { id: 1, method: 'personal_sign', params: [] });
  expect(selectWalletConnectSessions()).toMatchObject([{ served: ['mark'] }]);
  await WalletConnectV1Manager.killSession();
  app.answers = [];
});

test('the user returns to the calling app after an answer, but not out of another signature', async () => {
  vi.useFakeTimers();
  const { connector } = WalletConnectV1Manager.createInstance({
    uri: 'wc:a@1?bridge=b&key=c',
    currentWallet: wallet,
    currentNetwork: mainnet,
    requestOriginatedFrom: DEEPLINKS.ORIGIN_DEEPLINK,
  });
  const ask = async (id: number) => {
    connector?.emit('call_request', { id, method: 'personal_sign', params: [] });
    await vi.runAllTimersAsync();
  };

  app.isSigning = true;
  await ask(1);
  expect(app.goBack).not.toHaveBeenCalled();
  app.isSigning = false;
  await ask(2);
  expect(app.goBack).toHaveBeenCalledOnce();
  expect(app.answers).toEqual(['rejected', 'approved']);
});
