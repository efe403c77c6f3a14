import { useEffect, useRef, useState } from 'react';
import { eventBus } from '@/base/eventBus';
import { waitForAuthDone, waitForQuietLogin } from '@/services/login/login';
import { PeriodicTask } from '@/services/tasks/tasks';
import { selectAuthToken } from '@/store/deviceSelectors';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { refreshAssets, refreshWithoutLogin, updateLocalEthTokenConfig } from './refreshAssets';

const INTERVAL = 60_000;

const ignore = () => {};

interface Subject {
  wallet: WalletRecord;
  network: NetworkRecord;
  /** Whether the home page is in view as the list appears; later events tell. */
  isHomeVisible: boolean;
  /** How many of the wallet's payments wait for a block. */
  waitingTxCount: number;
  isOffline: boolean;
}

const toKey = (walletId: string, networkId: string) => `${walletId} ${networkId}`;
const keyOf = ({ wallet, network }: Pick<Subject, 'wallet' | 'network'>) => toKey(wallet.id, network.id);

/** Keeps the tokens of the current wallet up to date while the home page is in view. */
export function useAssetRefresh(subject: Subject) {
  const latest = useRef(subject);
  latest.current = subject;

  const key = keyOf(subject);
  /** Whose balances have been asked for, with or without success. */
  const [askedKey, setAskedKey] = useState<string>();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const isVisible = useRef(subject.isHomeVisible);
  const task = useRef<PeriodicTask | undefined>(undefined);

  const fetch = useRef(() => refreshAssets(latest.current.wallet, latest.current.network)).current;

  useEffect(() => {
    let isGone = false;
    const stopLoading = (walletId?: string, networkId?: string) => {
      // Without a wallet it only tells that the login is missing.
      if (!walletId || !networkId) return;
      const ended = toKey(walletId, networkId);
      // An answer for what the user has left tells nothing of what he sees.
      if (ended === keyOf(latest.current)) setAskedKey(ended);
    };
    const appear = () => {
      isVisible.current = true;
      if (!task.current) return;
      task.current.resume();
      fetch().catch(ignore);
    };
    const disappear = () => {
      isVisible.current = false;
      task.current?.pause();
    };
    // While the app asked for the login, the backend refused everything.
    const handleLogin = () => {
      if (isVisible.current && task.current) fetch().catch(ignore);
    };
    eventBus.on('assetListStopLoading', stopLoading);
    eventBus.on('auth/done', handleLogin);
    eventBus.on('Asset/didAppear/List', appear);
    eventBus.on('Asset/didDisappear', disappear);

    const start = async () => {
      if (isGone) return;
      const first = keyOf(latest.current);
      setAskedKey(undefined);
      await fetch().catch(ignore);
      if (isGone) return;
      task.current = new PeriodicTask<unknown>(fetch, undefined, INTERVAL, true);
      if (!isVisible.current) task.current.pause();
      // The user has switched meanwhile.
      else if (first !== keyOf(latest.current)) fetch().catch(ignore);
    };
    waitForAuthDone(() => requestAnimationFrame(() => void start()));
    updateLocalEthTokenConfig(latest.current.wallet, latest.current.network);

    return () => {
      isGone = true;
      task.current?.remove();
      task.current = undefined;
      eventBus.removeListener('assetListStopLoading', stopLoading);
      eventBus.removeListener('auth/done', handleLogin);
      eventBus.removeListener('Asset/didAppear/List', appear);
      eventBus.removeListener('Asset/didDisappear', disappear);
    };
  }, [fetch]);

  const { wallet, network, waitingTxCount, isOffline } = subject;
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever balances may be others
  useEffect(() => {
    if (selectAuthToken()) return;
    const ask = async () => {
      const asked = latest.current;
      await refreshWithoutLogin(asked.wallet, asked.network).catch(ignore);
      // With a login comes the whole list.
      await waitForQuietLogin();
      if (!selectAuthToken()) setAskedKey(keyOf(asked));
    };
    // On a network that is new to it, the wallet gets its coin first.
    const frame = requestAnimationFrame(() => void ask());
    return () => cancelAnimationFrame(frame);
  }, [wallet.id, network.id, waitingTxCount]);

  const fetchedKey = useRef(key);
  useEffect(() => {
    if (fetchedKey.current === key) return;
    fetchedKey.current = key;
    if (isVisible.current && task.current) fetch().catch(ignore);
  }, [key, fetch]);

  const lastWaitingTxCount = useRef(waitingTxCount);
  useEffect(() => {
    const hasChangedBalances = waitingTxCount < lastWaitingTxCount.current;
    lastWaitingTxCount.current = waitingTxCount;
    if (hasChangedBalances && isVisible.current && task.current) fetch().catch(ignore);
  }, [waitingTxCount, fetch]);

  const wasOffline = useRef(isOffline);
  useEffect(() => {
    const isBack = wasOffline.current && !isOffline;
    wasOffline.current = isOffline;
    if (isBack && isVisible.current && task.current) fetch().catch(ignore);
  }, [isOffline, fetch]);

  const refresh = async () => {
    setIsRefreshing(true);
    task.current?.pause();
    await fetch().catch(ignore);
    setIsRefreshing(false);
    if (isVisible.current) task.current?.resume();
  };

  /** For a wallet without any balance: it shows again that it waits. */
  const retry = () => {
    setAskedKey(undefined);
    fetch().catch(ignore);
  };

  return { isFirstLoading: askedKey !== key, isRefreshing, refresh, retry };
}
