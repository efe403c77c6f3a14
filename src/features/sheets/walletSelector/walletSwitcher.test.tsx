/*
 * Checks how the switcher opens the selector and what its callers get back, without drawing a
 * sheet. Navigation and alerts are spies: confirm presses the last button of the latest alert, and
 * pick calls the afterSwitch that went with the latest navigation, as if the user had chosen that
 * wallet. A test therefore has to get the switcher opened before it picks.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { WalletRecord } from '@/store/models/types';
import {
  currentWalletNotMatchChainType,
  currentWalletNotMatchForQuandrel,
  showWalletSwitcher,
} from './walletSwitcher';

interface Sheet {
  childScreen: string;
  passProps: {
    chainType?: string;
    afterSwitch: (wallet: Partial<WalletRecord>) => void;
    overrideModalHeight?: number;
  };
}
type Buttons = { text: string; onPress?: () => void }[];

const { navigate, showAlert } = vi.hoisted(() => ({
  navigate: vi.fn<(sheet: Sheet) => void>(),
  showAlert: vi.fn<(title: null, text: string, buttons: Buttons) => void>(),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigateWithoutThrottle: navigate },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));

const confirm = () => {
  const [, text, buttons] = showAlert.mock.lastCall ?? [];
  buttons?.at(-1)?.onPress?.();
  return text;
};
const pick = (wallet: Partial<WalletRecord>) => navigate.mock.lastCall?.[0].passProps.afterSwitch(wallet);

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
});

test('the switcher answers with the picked wallet, or tells the caller who asked to be told', async () => {
  const picked = showWalletSwitcher({ chainType: 'EOS', isHalfModal: true });
  expect(navigate.mock.lastCall?.[0]).toMatchObject({
    childScreen: 'WalletSelectorModal',
    passProps: { chainType: 'EOS', overrideModalHeight: 400 },
  });
  pick({ address: 'alice' });
  expect((await picked).address).toBe('alice');

  const afterSwitch = vi.fn();
  // A caller with its own afterSwitch is told through it, so the promise is left unawaited.
  void showWalletSwitcher({ afterSwitch });
  pick({ address: 'bob' });
  expect(afterSwitch).toHaveBeenCalledWith({ address: 'bob' });
});

test('a wallet of another chain is offered to be switched', () => {
  const onSwitch = vi.fn();
  expect(currentWalletNotMatchChainType('ETHEREUM', { chainType: 'ETHEREUM' }, onSwitch)).toBe(false);
  expect(showAlert).not.toHaveBeenCalled();
  expect(currentWalletNotMatchChainType('EOS', { chainType: 'ETHEREUM' }, onSwitch)).toBe(true);
  expect(confirm()).toBe('need_to_switch_to_eos_wallet');
  pick({ address: 'alice' });
  expect(onSwitch).toHaveBeenCalledWith({ address: 'alice' });
});

test('the exchange takes only Ethereum wallets that can sign, picked ones too', () => {
  const onSwitch = vi.fn();
  const texts = [
    { chainType: 'ETHEREUM', source: 'PRIVATE' },
    { chainType: 'ETHEREUM', source: 'WATCHING' },
    { chainType: 'TRON', source: 'PRIVATE' },
  ] as const;
  expect(
    texts.map((wallet) => {
      const hasPrompted = currentWalletNotMatchForQuandrel(onSwitch, wallet);
      // Moves the fake clock on, so that an alert raised by a timer within 50 ms is there for
      // confirm to read.
      vi.advanceTimersByTime(50);
      // For the matching wallet this stays false and confirm doesn't run. For the others it yields
      // the alert's text, and pressing the button also opens the switcher that the picks below
      // answer.
      return hasPrompted && confirm();
    }),
  ).toEqual([false, 'quandrel_not_support_watching_wallet', 'need_to_switch_to_eth_wallet']);
  // The latest switcher was opened for the TRON wallet. Its callback checks the picked wallet too,
  // so a watching one is held back, while the next one, with the source PRIVATE, goes through.
  pick({ chainType: 'ETHEREUM', source: 'WATCHING' });
  expect(onSwitch).not.toHaveBeenCalled();
  pick({ chainType: 'ETHEREUM', source: 'PRIVATE' });
  expect(onSwitch).toHaveBeenCalledOnce();
});
