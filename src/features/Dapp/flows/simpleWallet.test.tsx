import { beforeEach, expect, test, vi } from 'vitest';
import { storeAccessor } from '@/store/storeAccessor';
import { eos, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { DAppFlowRegistry } from './DAppFlowRegistry';

const app = vi.hoisted(() => ({ sign: vi.fn(), send: vi.fn(), told: [] as unknown[], alert: vi.fn() }));
vi.mock('@/platform/linking', () => ({ openUrl: async (url: string) => void app.told.push(url) }));
vi.mock('@/platform/gateway', async (load) => ({
  ...(await load<object>()),
  gatewayHttpClient: {
    post: async (url: string, { result }: { result: number }) => app.told.push([url, result]),
  },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/wallet/eos/transactions', () => ({
  getTxHex: async () => ({ txHex: '00', tr: { actions: [] } }),
}));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { eosSignTransaction: app.sign, hide: async () => {} },
  signApproveAndSwapFlowService: {},
}));
vi.mock('@/wallet/transfer/transferSend', () => ({ transferSend: app.send }));

beforeEach(() => {
  vi.clearAllMocks();
  app.told = [];
  startWalletStore();
  const wallet = { chainType: 'EOS', address: 'alice' } as const;
  storeAccessor.dispatch(createWallet({ wallet, network: eos }));
  app.sign.mockResolvedValue({ signResult: [], signParams: { chainType: 'EOS', from: 'alice' } });
});

const SHOP = 'https://shop.example/paid';
const payment = {
  ...{ protocol: 'simplewallet', action: 'transfer', from: 'alice', to: 'shop', callback: SHOP },
  ...{ amount: 1, precision: 4, symbol: 'EOS', contract: 'eosio.token' },
};
const toLink = (request: object) =>
  `simplewallet://eos.io?param=${encodeURIComponent(JSON.stringify(request))}`;

const refused = { message: 'overdrawn balance' };
const lost = { message: 'no answer', isUnknown: true };

test.each<[string, string, object, unknown[]]>([
  ['a code is refused', JSON.stringify(payment), refused, [[SHOP, 2]]],
  ['a code may arrive', JSON.stringify(payment), lost, []],
  ['a link is refused', toLink(payment), refused, [`${SHOP}?action=transfer&result=2`]],
  ['a link may arrive', toLink(payment), lost, []],
  ['a link leads back into the app', toLink({ ...payment, callback: 'simplewallet://eos.io' }), refused, []],
])('what a shop is told when the payment of %s', async (_name, request, failure, told) => {
  app.send.mockRejectedValue(failure);
  const [currentWallet] = Object.values(storeAccessor.getState().db.Wallet.itemsById);
  DAppFlowRegistry.enterFlow(request, { currentWallet, currentNetwork: eos } as never);
  await vi.waitFor(() => expect(app.alert).toHaveBeenCalledOnce());
  expect(app.told).toEqual(told);
});
