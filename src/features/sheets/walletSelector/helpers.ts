/*
 * Gives the wallet selector its small tools: wrappers that run an optional callback and return a
 * promise, a way to treat one value as a list, the height of the list, and ready-made alerts and
 * tracking calls. They share no state. The two wrappers differ in how they fail: one passes the
 * rejection on, which a caller needs to notice a refusal, and the other swallows it.
 */
import type { ChainType } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { showAlert } from '@/ui/dialog/showAlert';
import { size } from '@/ui/style';
import { StyleSheet } from '@/ui/styleSheet';

type Callback<Args extends unknown[]> = ((...args: Args) => unknown) | null | undefined;

/** The function's result as a promise, also when it throws; nothing without a function. */
export const execFnIgnorePromiseWithoutCatcher = async <Args extends unknown[]>(
  callback: Callback<Args>,
  ...args: Args
): Promise<unknown> => callback?.(...args);

/** The function's result as a promise, or nothing when it fails. */
export const execFnIgnorePromise = <Args extends unknown[]>(
  callback: Callback<Args>,
  ...args: Args
): Promise<unknown> => execFnIgnorePromiseWithoutCatcher(callback, ...args).catch(() => {});

export function mustBeArray<Value>(value: Value | Value[] | null | undefined): Value[] {
  if (value === null || value === undefined) return [];
  return Array.isArray(value) ? value : [value];
}

const DEFAULT_HEIGHT = 400;
const MARGIN = 10;

/** The height of the list of a half sheet, in device points. */
export function getWalletListStyle(sheetHeight: unknown): number {
  // A missing height becomes NaN, because Number(null) would be 0 and pass for a real height. Text
  // such as 'tall' ends as NaN too, and both give 400.
  const height = Number(sheetHeight ?? Number.NaN);
  if (Number.isNaN(height)) return DEFAULT_HEIGHT;
  const listHeight = height - size.safeAreaBottomHeight * StyleSheet.ratio - MARGIN;
  // When nothing is left after the deductions, the sheet's own height is used. Without a bottom
  // inset, 400 gives 390, but 8 gives 8 - 10 = -2 and so stays 8.
  return listHeight > 0 ? listHeight : height;
}

const join = (chains: ChainType[]) => chains.join('/');

export const alerts = {
  notFound: (chains: ChainType[]): void =>
    showAlert('', t('no_$chainType_wallet_found_please_create_first', { chainType: join(chains) }), [
      { text: t('understood') },
    ]),
  restriction: (chains: ChainType[]): void =>
    showAlert('', t('select_$chains_chain_wallet', { chains: join(chains) })),
};

export const loggers = {
  manage: (chainType?: ChainType): void =>
    track('wallet_manage_homepage', { chainType, from: 'WalletSelector' }),
  hardwarePlan: (): void => track('wallet_selector_torviplan', { actionType: 'click' }),
};
