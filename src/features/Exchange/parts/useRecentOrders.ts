import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { isEthereum } from '@/base/chainTypes';
import { is } from '@/base/is';
import { forgetOrders } from '@/features/Exchange/orders/signing/heldOrders';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import type { OrderRecord } from '@/services/exchange/types';
import { isLoginRefused } from '@/services/login/login';
import { PeriodicTask } from '@/services/tasks/tasks';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { updateWalletTokenListAndBalance } from '@/wallet/tokens/refresh';
import { hashOf, selectQuandrelVisitedRecords } from './visitedOrders';

const PAGE_SIZE = 15;

const ignore = () => {};

const UNDER_WAY = ['APPROVING', 'UNBROADCAST', 'PENDING'];
const isUnderWay = ({ status }: OrderRecord) => UNDER_WAY.includes(status.toUpperCase());
const isSettled = ({ status }: OrderRecord) => status.toUpperCase() === 'SUCCESS';

/** Some orders learn their transaction only with their success. */
const isSameOrder = (one: OrderRecord, other: OrderRecord) =>
  one.executeTxHash ? hashOf(one) === hashOf(other) : one.txHash === other.txHash;

interface Page {
  address: string;
  orders: OrderRecord[];
}

/** Whether an order has settled since the last look, which may be the first that finds it. */
const hasNewTrade = (before: Page | undefined, { address, orders }: Page) =>
  before?.address === address &&
  orders.some(
    (order) => isSettled(order) && !before.orders.some((old) => isSettled(old) && isSameOrder(old, order)),
  );

interface Options {
  wallet: WalletRecord;
  screenIsVisible: boolean;
  interval: number;
}

/** The wallet's latest orders that the user hasn't seen, followed while one of them is under way. */
export function useRecentOrders({ wallet, screenIsVisible, interval }: Options) {
  const { address } = wallet;
  const visitedRecords = useSelector(selectQuandrelVisitedRecords, is.deepEqual);
  const [page, setPage] = useState<Page>();
  const orders = useMemo(
    () =>
      page?.address === address ? page.orders.filter((order) => !visitedRecords.includes(hashOf(order))) : [],
    [page, address, visitedRecords],
  );
  const latest = useRef({ wallet, page });
  latest.current = { wallet, page };
  const run = useRef(0);

  const load = useCallback(async () => {
    run.current += 1;
    const ownRun = run.current;
    const { wallet } = latest.current;
    if (!isEthereum(wallet.chainType)) return;
    const userAddr = wallet.address;
    const found = await quandrelApi.getOrdersHistory({ userAddr, page: 1, perpage: PAGE_SIZE });
    // A later look knows more.
    if (ownRun !== run.current) return;
    void forgetOrders(found.filter(isSettled).map(hashOf));
    const next = { address: userAddr, orders: found };
    if (hasNewTrade(latest.current.page, next)) {
      updateWalletTokenListAndBalance(wallet, selectNetworkByWallet(wallet)).catch(ignore);
    }
    setPage((current) => (is.deepEqual(current, next) ? current : next));
  }, []);
  /** Nobody has asked for it: whoever has just refused to log in is left alone. */
  const look = useCallback(async () => {
    if (!isLoginRefused()) await load();
  }, [load]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another wallet or list of seen orders asks for a look
  useEffect(() => {
    if (screenIsVisible) look().catch(ignore);
  }, [screenIsVisible, address, visitedRecords, look]);

  const isFollowing = screenIsVisible && orders.some(isUnderWay);
  useEffect(() => {
    if (!isFollowing) return;
    const task = new PeriodicTask<unknown>(look, undefined, interval, true);
    return () => task.remove();
  }, [isFollowing, interval, look]);

  useEffect(
    () => () => {
      run.current += 1;
    },
    [],
  );

  return { orders, visitedRecords, load };
}
