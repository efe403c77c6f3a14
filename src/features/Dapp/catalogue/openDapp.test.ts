/*
 * Checks when a tapped DApp opens at once, when a wallet has to be chosen first, and when nothing
 * opens. Navigation, alert, selectors and wallet switcher are mocks around one shared object,
 * which a test fills before it calls `open`.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { beforeOpenDappView } from './openDapp';

/**
 * Vitest moves the mocks above the imports, so the object they use has to be hoisted too.
 */
const app = vi.hoisted(() => ({
  navigate: vi.fn(),
  alert: vi.fn(),
  wallets: [] as { chainType: string; address: string }[],
  /** What the user picks in the wallet switcher; nothing closes it. */
  picked: undefined as { chainType: string; address: string } | undefined,
  current: { chainType: 'BITCOIN', address: '1' },
}));

vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { navigate: app.navigate } }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectCurrentWallet: () => app.current,
  selectWalletsByChain: (chain: string) => app.wallets.filter(({ chainType }) => chainType === chain),
}));
// Only id 7 is in the store, with another address than the given DApp, which shows whose data was
// used.
vi.mock('@/store/dapps/dappSelectors', () => ({
  selectDappById: (id: unknown) =>
    id === 7 ? { id: 7, name: 'New name', url: 'https://new.example', chainType: 'ETHEREUM' } : null,
}));
vi.mock('@/features/sheets/walletSelector/walletSwitcher', () => ({
  showWalletSwitcher: ({ afterSwitch }: { afterSwitch: (wallet: typeof app.current) => void }) => {
    if (!app.picked) return;
    // An empty address means no wallet to choose: the current one stays, yet the callback runs.
    if (app.picked.address) app.current = app.picked;
    afterSwitch(app.picked);
  },
}));

beforeEach(() => {
  vi.clearAllMocks();
  // Changes the object in place, because the mocks refer to this very one.
  Object.assign(app, { wallets: [], picked: undefined, current: { chainType: 'BITCOIN', address: '1' } });
});

/**
 * Passes itself as the way to reopen, so its call count includes second attempts.
 */
const open = vi.fn((dapp: Parameters<typeof beforeOpenDappView>[0]) =>
  beforeOpenDappView(dapp, open, 'test'),
);
const dapp = (chainType?: string, id: number | string = 1) => ({
  id: id as number,
  name: 'Old name',
  url: 'https://old.example',
  chainType,
});
const openedUrls = () => app.navigate.mock.calls.map(([{ passProps }]) => passProps?.url);

it('opens a DApp of no chain at once, and one of another chain with a wallet of it', () => {
  open(dapp());
  // The current wallet is of BITCOIN and nothing is picked, so this one stays closed. The later
  // pick changes the wallet, and the second attempt finds the chains equal.
  open(dapp('ETHEREUM'));
  expect(openedUrls()).toEqual(['https://old.example']);
  app.picked = { chainType: 'ETHEREUM', address: '0x1' };
  open(dapp('ETHEREUM', 7));
  expect(openedUrls()).toEqual(['https://old.example', 'https://new.example']);
});

it('asks no second time when there is no wallet to choose', () => {
  app.picked = { chainType: '', address: '' };
  // Neither TRON nor EOS, so it reaches the switcher without the alert.
  open(dapp('NERVOS'));
  expect([open.mock.calls.length, app.navigate.mock.calls.length]).toEqual([1, 0]);
});

it('leads from a DApp of EOS to the wallets of a user who has none', () => {
  open(dapp('EOS'));
  // The buttons are the third argument of the alert; the first of them, cancel, is skipped.
  const [, , [, confirm]] = app.alert.mock.calls[0] ?? [];
  expect(app.navigate).not.toHaveBeenCalled();
  confirm.onPress();
  expect(app.navigate).toHaveBeenCalledWith({ screen: 'WalletsManage' });
});
