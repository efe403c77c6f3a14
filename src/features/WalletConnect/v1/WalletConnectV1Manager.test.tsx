import { expect, test, vi } from 'vitest';
import { DEEPLINKS } from '@/store/dapps/constants';
import { ALICE, mainnet } from '@/store/wallets/testStore';
import { WalletConnectV1Manager } from './WalletConnectV1Manager';

const app = vi.hoisted(() => ({ isSigning: false, answers: [] as string[], goBack: vi.fn() }));
vi.mock('@/platform/callerApp', () => ({ callerApp: { goBack: app.goBack } }));
vi.mock('./Connector', async () => {
  const { default: EventEmitter } = await import('eventemitter3');
  class Connector extends EventEmitter {
    session = { key: '' };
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

test('the user returns to the calling app after an answer, but not out of another signature', async () => {
  vi.useFakeTimers();
  const { connector } = WalletConnectV1Manager.createInstance({
    uri: 'wc:a@1?bridge=b&key=c',
    currentWallet: { id: '', chainType: 'ETHEREUM', address: ALICE, networkConfig: { currentId: null } },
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
