/*
 * Runs both wrappers against a real store with an Ethereum and a Bitcoin wallet, and checks what
 * they hand on. Navigation and the transfer functions are mocks held in `app`, so a test picks the
 * current wallet, renders a wrapper and reads the recorded calls.
 */
import { render } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ADDRESS_BTC } from '@/base/constants';
import { globalIsOfflineDb } from '@/store/localData/globalStates';
import { storeAccessor } from '@/store/storeAccessor';
import { showLocalData } from '@/store/testStore';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, bitcoin, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { TransferWrapper } from './TransferWrapper';
import { WalletReceiveWrapper } from './WalletReceiveWrapper';

/**
 * Hoisted, as the mock factories below run before the rest of the module. One object serves both
 * mocked modules.
 */
const app = vi.hoisted(() => ({
  replaceWithoutThrottle: vi.fn(),
  handleTransferSend: vi.fn(),
  handleOfflineSend: vi.fn(),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { ...app, execDelayTaskSoon: () => {} },
}));
vi.mock('@/wallet/transfer/transfer', () => app);

const ETHER = '0x0000000000000000000000000000000000000000';
const BTC = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';

// The order counts: the store is started first, then filled with the wallets, then with the tokens
// that name those wallets by address. `isMain` marks the token a wrapper takes when none is given.
beforeEach(() => {
  vi.clearAllMocks();
  startWalletStore();
  const run = (action: object) => storeAccessor.dispatch(action as never);
  run(
    createWallet([
      { wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet },
      { wallet: { chainType: 'BITCOIN', address: BTC }, network: bitcoin },
    ]),
  );
  run(
    createAssetToken([
      {
        chainType: 'ETHEREUM',
        chainId: 1,
        walletAddress: ALICE,
        address: ETHER,
        symbol: 'ETH',
        decimal: 18,
        isMain: true,
      },
      {
        chainType: 'BITCOIN',
        chainId: 0,
        walletAddress: BTC,
        address: ADDRESS_BTC,
        symbol: 'BTC',
        decimal: 8,
        isMain: true,
      },
    ]),
  );
});

/**
 * A wallet's id is its chain type and address joined by a hyphen, as in `BITCOIN-` followed by the
 * address.
 */
const use = (id: string) => storeAccessor.dispatch(switchCurrentWallet(id) as never);

it.each([
  ['the main token', {}, { contractAddress: ETHER, pageFrom: 'functionbar' }],
  [
    'the given token',
    { assetToken: { address: USDC }, pageFrom: 'Token' },
    { contractAddress: USDC, pageFrom: 'Token' },
  ],
])('starts the transfer of %s', (_, params, expected) => {
  use(`ETHEREUM-${ALICE}`);
  render(<TransferWrapper {...params} />);
  const request = { chainId: 1, chainType: 'ETHEREUM', from: ALICE, ...expected };
  // Comparing the whole list of calls proves that there was just one, and that it replaces the
  // wrapper.
  expect(app.handleTransferSend.mock.calls).toEqual([[request, 'replace']]);
  expect(app.handleOfflineSend).not.toHaveBeenCalled();
});

// Both wallets are tried with the offline flag on. Bitcoin leaves `handleOfflineSend` alone,
// Ethereum calls it once, and the count of two at the end shows that the ordinary transfer starts
// in either case.
it('opens the scanner as well where a payment can be signed offline', () => {
  showLocalData(globalIsOfflineDb, true);
  use(`BITCOIN-${BTC}`);
  render(<TransferWrapper />);
  expect(app.handleOfflineSend).not.toHaveBeenCalled();
  use(`ETHEREUM-${ALICE}`);
  render(<TransferWrapper />);
  expect(app.handleOfflineSend).toHaveBeenCalledTimes(1);
  expect(app.handleTransferSend).toHaveBeenCalledTimes(2);
});

// The third value is the symbol of `receivedToken`, which stays undefined outside Bitcoin.
it.each([
  [`BITCOIN-${BTC}`, 'BTC', 'BTC'],
  [`ETHEREUM-${ALICE}`, 'ETH', undefined],
])('hands %s over to the receive page', (id, symbol, received) => {
  use(id);
  render(<WalletReceiveWrapper />);
  // Without a call there is nothing to destructure, so the test fails on this line.
  const [{ screen, passProps }] = app.replaceWithoutThrottle.mock.lastCall ?? [];
  expect(screen).toBe('WalletReceive');
  expect(passProps.selectedWallet.id).toBe(id);
  expect([passProps.selectedAssetToken.symbol, passProps.receivedToken?.symbol]).toEqual([symbol, received]);
});
