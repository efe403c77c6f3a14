import { useEffect, useRef } from 'react';
import { type ChainType, isEos } from '@/base/chainTypes';
import { eventBus } from '@/base/eventBus';
import { useAsync } from '@/base/hooks';
import { type SheetExit, useSheetExit } from '@/features/sheets/shared/sheetExit';
import { goAccountSwitch, needLegacyPublicKeyHandle } from '@/features/Wallet/manage/legacyKeys';
import { track } from '@/services/analytics/analytics';
import { genWalletId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import type { EosPendingAccount } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { switchCurrentWallet } from '@/store/wallets/walletActions';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { alerts, execFnIgnorePromise, execFnIgnorePromiseWithoutCatcher } from './helpers';

declare module '@/base/eventBus' {
  interface AppEvents {
    'walletSelector/askerGone': [];
  }
}

/** The reasons with which a page refuses a wallet that was picked for it. */
export const CANCEL_SWITCH_WALLET_ERROR_MESSAGE = 'The user cancelled switch the wallet';
export const SWITCH_TO_WRONG_WALLET_ERROR_MESSAGE = 'Switching to the wrong wallet';

/** Has the sheet ask again whether somebody waits for its answer. */
export const ASKER_GONE_EVENT = 'walletSelector/askerGone';

type OnSwitch = (wallet: WalletRecord) => unknown;

export interface WalletSelectorParams {
  chainType?: ChainType | ChainType[];
  /** May refuse the wallet by rejecting with one of `REFUSALS`. */
  beforeSwitch?: OnSwitch;
  afterSwitch?: OnSwitch;
  onCancelSwitch?: () => unknown;
  /** True once nobody waits for the answer any more. */
  isGone?: () => boolean;
}

const REFUSALS: unknown[] = [CANCEL_SWITCH_WALLET_ERROR_MESSAGE, SWITCH_TO_WRONG_WALLET_ERROR_MESSAGE];

/** What callers receive when there is no wallet to choose. */
const NO_WALLET = { address: '' } as WalletRecord;

/** A key pair whose account isn't registered yet can't become the current wallet. */
function openEosAccount(account: EosPendingAccount, exit: SheetExit): void {
  const open = (ready: EosPendingAccount) => exit.leave(() => goAccountSwitch(ready));
  const { result, callback } = needLegacyPublicKeyHandle(account, open);
  (result ? callback : open)(account);
}

interface Options extends WalletSelectorParams {
  wallets: WalletRecord[];
  /** The chain types asked for; empty for any. */
  restriction: ChainType[];
}

/** Lets the user change the current wallet and gives the caller one answer. */
export function useWalletSwitch(options: Options) {
  const { wallets, restriction, beforeSwitch, afterSwitch, onCancelSwitch, isGone } = options;
  const cancel = () => execFnIgnorePromise(onCancelSwitch);
  const exit = useSheetExit(cancel);
  const closeIfLeft = useRef(() => {});
  closeIfLeft.current = () => {
    if (isGone?.()) exit.leave(cancel);
  };
  useEffect(() => {
    const look = () => closeIfLeft.current();
    eventBus.on(ASKER_GONE_EVENT, look);
    return () => void eventBus.removeListener(ASKER_GONE_EVENT, look);
  }, []);

  useAsync(async () => {
    const canChoose =
      restriction.length === 0 ||
      wallets.some(({ address, chainType }) => address && restriction.includes(chainType));
    if (canChoose) {
      if (!selectCurrentWallet()?.id) exit.leave();
      return;
    }
    await execFnIgnorePromise(beforeSwitch, NO_WALLET);
    if (!exit.isOpen()) return;
    exit.settle();
    await execFnIgnorePromise(afterSwitch, NO_WALLET);
    alerts.notFound(restriction);
    exit.leave();
  }, []);

  async function isRefused(wallet: WalletRecord): Promise<boolean> {
    try {
      await execFnIgnorePromiseWithoutCatcher(beforeSwitch, wallet);
      return false;
    } catch (reason) {
      return REFUSALS.includes(reason);
    }
  }

  async function switchTo(wallet: WalletRecord): Promise<void> {
    const { chainType, address } = wallet;
    track('asset_wallet_switch', { to_chainType: chainType });
    // The user may have left while the caller made up its mind.
    if ((await isRefused(wallet)) || !exit.isOpen()) return;
    try {
      if (isEos(chainType) && !address) return openEosAccount(wallet as EosPendingAccount, exit);
      dispatch(switchCurrentWallet(genWalletId(chainType, address)));
    } catch {
      return exit.leave();
    }
    exit.leave();
    await execFnIgnorePromise(afterSwitch, wallet);
  }

  const isSwitching = useRef(false);

  async function pick(wallet: WalletRecord): Promise<void> {
    if (restriction.length > 0 && !restriction.includes(wallet.chainType))
      return alerts.restriction(restriction);
    if (isSwitching.current || !exit.isOpen()) return;
    isSwitching.current = true;
    await switchTo(wallet).finally(() => {
      isSwitching.current = false;
    });
  }

  return { pick, close: () => exit.leave(cancel), leave: exit.leave };
}
