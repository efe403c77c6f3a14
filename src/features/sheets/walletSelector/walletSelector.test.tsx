/*
 * Runs the wallet selector against a test store and the event bus, with navigation, alerts and
 * tracking replaced by spies. The tests open the sheet with callbacks that write into a list of
 * answers, press rows or buttons, and then compare that list, the current wallet and the calls to
 * back. Asking to close and being gone are separate steps: goAway unmounts the sheet, and a
 * cancellation by the close button is answered only then. The checks after the group cover the
 * list height and the one-time tip.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { storage } from '@/base/storage';
import type { WalletRecord } from '@/store/models/types';
import { type StoreAccessor, storeAccessor } from '@/store/storeAccessor';
import { ALICE, BOB, bitcoin, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createEosPendingAccount, createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { selectCurrentWalletId } from '@/store/wallets/walletSelectors';
import { getWalletListStyle } from './helpers';
import { OneTimeTip } from './OneTimeTip';
import { ASKER_GONE_EVENT, type WalletSelectorParams } from './useWalletSwitch';
import { WalletSelectorModal } from './WalletSelectorModal';

/**
 * Calls to vi.mock are moved above the imports, so the spies have to be hoisted as well to exist
 * when the factories run. One object serves all three modules.
 */
const app = vi.hoisted(() => ({
  back: vi.fn(),
  navigate: vi.fn(),
  navigateWithoutThrottle: vi.fn(),
  showAlert: vi.fn(),
  track: vi.fn(),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/ui/dialog/showAlert', () => app);
vi.mock('@/services/analytics/analytics', () => app);

const BTC = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';
const idOf = (address: string) => `ETHEREUM-${address}`;

/**
 * Five real milliseconds inside act let pending promises finish and their state updates be drawn
 * before a test looks.
 */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)));

function openSheet(params: WalletSelectorParams & { overrideModalHeight?: number } = {}) {
  const answers: string[] = [];
  const callbacks = {
    afterSwitch: ({ address }: WalletRecord) => answers.push(`picked ${address}`),
    onCancelSwitch: () => answers.push('cancelled'),
  };
  // With a subscribe that does nothing, a dispatch doesn't redraw an open sheet through the
  // Provider. The tests read the current wallet from the store instead.
  const store = { ...storeAccessor, subscribe: () => () => {} } as StoreAccessor;
  const draw = (given: object) => (
    <Provider store={store as never}>
      <WalletSelectorModal route={{ key: 'own', params: given }} />
    </Provider>
  );
  const { unmount, rerender } = render(draw({ ...callbacks, ...params }));
  return {
    answers,
    /** Its closing transition has ended. */
    async goAway() {
      unmount();
      await settle();
    },
    // Keeps the route key and swaps the params. The callbacks of openSheet aren't added again, so
    // a later entry in answers comes from the first request.
    reopen: (given: object) => rerender(draw(given)),
  };
}

const press = (name: string) => fireEvent.click(screen.getByText(name));

beforeEach(() => {
  vi.clearAllMocks();
  startWalletStore();
  storeAccessor.dispatch(
    createWallet([
      {
        wallet: { chainType: 'ETHEREUM', address: ALICE, name: 'alice', source: 'NEW_IDENTITY' },
        network: mainnet,
      },
      { wallet: { chainType: 'ETHEREUM', address: BOB, name: 'bob', source: 'PRIVATE' }, network: mainnet },
      {
        wallet: { chainType: 'BITCOIN', address: BTC, name: 'coins', source: 'NEW_IDENTITY' },
        network: bitcoin,
      },
    ]) as never,
  );
  // Alice is current at the start, so finding her current at the end shows that no switch took
  // place. Without a current wallet the sheet would leave as soon as it opened.
  storeAccessor.dispatch(switchCurrentWallet(idOf(ALICE)) as never);
});

describe('the wallet selector', () => {
  it('switches once and answers once, however often the row is pressed', async () => {
    const sheet = openSheet();
    // The first press sets isSwitching before anything is awaited, so the next two are dropped.
    // The press after settle finds the sheet no longer open.
    press('bob');
    press('bob');
    press('coins');
    await settle();
    press('bob');
    await sheet.goAway();
    expect(selectCurrentWalletId()).toBe(idOf(BOB));
    expect(sheet.answers).toEqual([`picked ${BOB}`]);
    expect(app.back).toHaveBeenCalledTimes(1);
  });

  it('goes with the request that it was opened for, and with no other', async () => {
    let isGone = false;
    const sheet = openSheet({ isGone: () => isGone });
    // The event only makes the sheet ask isGone, and while that is false the sheet stays.
    eventBus.emit(ASKER_GONE_EVENT);
    expect(app.back).not.toHaveBeenCalled();
    isGone = true;
    eventBus.emit(ASKER_GONE_EVENT);
    expect(app.back).toHaveBeenCalledOnce();
    await sheet.goAway();
    expect(sheet.answers).toEqual(['cancelled']);
  });

  it.each([
    ['The user cancelled switch the wallet', ALICE],
    ['Switching to the wrong wallet', ALICE],
    ['anything else', BOB],
  ])('takes the refusal "%s" for what it is', async (reason, current) => {
    // Refusals are matched by their exact text, so any other rejection lets the switch go on.
    // After a refusal the sheet stays open, hence no call to back and a cancellation once it goes.
    const sheet = openSheet({ beforeSwitch: () => Promise.reject(reason) });
    press('bob');
    await settle();
    expect(selectCurrentWalletId()).toBe(idOf(current));
    expect(app.back).toHaveBeenCalledTimes(current === BOB ? 1 : 0);
    await sheet.goAway();
    expect(sheet.answers).toEqual([current === BOB ? `picked ${BOB}` : 'cancelled']);
  });

  it('forgets a pick whose caller agrees after the sheet was swiped away', async () => {
    let agree = () => {};
    const sheet = openSheet({ beforeSwitch: () => new Promise<void>((resolve) => (agree = resolve)) });
    press('bob');
    // The sheet goes while beforeSwitch is still pending. When that resolves at last, switchTo
    // finds the sheet closed and returns before the dispatch.
    await sheet.goAway();
    agree();
    await settle();
    expect(selectCurrentWalletId()).toBe(idOf(ALICE));
    expect(sheet.answers).toEqual(['cancelled']);
    expect(app.back).not.toHaveBeenCalled();
  });

  it('is cancelled by its close button once it has gone, and never by "manage"', async () => {
    const sheet = openSheet();
    fireEvent.click(screen.getByTestId('sheetClose'));
    fireEvent.click(screen.getByTestId('sheetClose'));
    expect(sheet.answers).toEqual([]);
    await sheet.goAway();
    expect(sheet.answers).toEqual(['cancelled']);

    const other = openSheet();
    press('manage');
    await other.goAway();
    expect(other.answers).toEqual([]);
    expect(app.navigateWithoutThrottle).toHaveBeenCalledWith({ screen: 'WalletsManage' });
    // Counts both sheets, as the spies are cleared only between tests: two clicks on the first and
    // one press on the second make two calls.
    expect(app.back).toHaveBeenCalledTimes(2);
  });

  it('cancels the caller before when it is asked for again while open', async () => {
    const sheet = openSheet();
    sheet.reopen({ chainType: 'BITCOIN' });
    await settle();
    expect(sheet.answers).toEqual(['cancelled']);
    expect(screen.queryByText('alice')).toBeNull();
  });

  it('offers the chains asked for, and says when there is no such wallet', async () => {
    openSheet({ chainType: ['BITCOIN', 'ETHEREUM'] });
    expect(screen.getAllByRole('tab').map((tab) => tab.getAttribute('aria-label'))).toEqual([
      'Ethereum',
      'Bitcoin',
    ]);
    expect(screen.getByText('bob')).toBeTruthy();

    const beforeSwitch = vi.fn();
    // An EOS record without an address is no wallet to choose, so both callbacks get a record with
    // an empty address, and one alert follows.
    storeAccessor.dispatch(
      createEosPendingAccount({ fileId: 'keys', chainType: 'EOS', address: '' }) as never,
    );
    const sheet = openSheet({ chainType: 'EOS', beforeSwitch });
    await settle();
    await sheet.goAway();
    expect(beforeSwitch).toHaveBeenCalledWith({ address: '' });
    expect(sheet.answers).toEqual(['picked ']);
    expect(app.showAlert).toHaveBeenCalledTimes(1);
  });

  it('opens the account screen for EOS keys without an account', async () => {
    const keys = {
      fileId: 'keys',
      chainType: 'EOS' as const,
      name: 'waiting',
      source: 'NEW_IDENTITY',
      publicKeys: [{ publicKey: 'EOS1', derivedMode: 'PATH_DIRECTLY' }],
    };
    storeAccessor.dispatch(createEosPendingAccount(keys) as never);
    const sheet = openSheet();
    press('waiting');
    await settle();
    await sheet.goAway();
    expect(app.navigate).toHaveBeenCalledWith(expect.objectContaining({ screen: 'EosAccountSwitch' }));
    expect(selectCurrentWalletId()).toBe(idOf(ALICE));
    // Leaving for the account screen neither picks nor cancels, so the caller gets no answer.
    expect(sheet.answers).toEqual([]);
  });
});

it.each([
  [undefined, 400],
  ['tall', 400],
  [400, 390],
  [8, 8],
])('a sheet of height %s has a list of %d', (height, listHeight) => {
  expect(getWalletListStyle(height)).toBe(listHeight);
});

it('shows a tip until it is dismissed, be it after it has gone from the screen', async () => {
  const { unmount } = render(<OneTimeTip id="tip" text="news" />);
  await settle();
  expect(screen.getByText('news')).toBeTruthy();
  unmount();
  // This second tip is gone before its stored state has been read, so it adds no listener. The one
  // that is counted below comes from the first tip and waits for the dismissal with no tip on the
  // screen.
  render(<OneTimeTip id="tip" text="news" />).unmount();
  await settle();
  expect(eventBus.listenerCount('OneTimeTipHide-tip')).toBe(1);
  eventBus.emit('OneTimeTipHide-tip');
  expect(eventBus.listenerCount('OneTimeTipHide-tip')).toBe(0);
  await settle();
  expect(await storage.getItem('tip')).toBe('1');
  render(<OneTimeTip id="tip" text="news" />);
  await settle();
  expect(screen.queryByText('news')).toBeNull();
});
