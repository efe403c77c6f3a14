import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { type LoadPage, usePagedList } from '@/features/Common/pagedList/usePagedList';
import { t } from '@/i18n/translate';
import { getTxListByAccount } from '@/services/api/walletApi';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { useChain, useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { filterTxsWithoutSpeeded } from '@/store/transactions/nonce';
import { isNotConfirmed } from '@/store/transactions/statuses';
import { selectTxsByAccount } from '@/store/transactions/txSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { defaultScreenOptions } from '@/ui/navigation/options';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color } from '@/ui/style';
import { AccountTxItem } from './list/AccountTxItem';
import { acceptPage, addReceipts, keepNewest, sortListed, withoutEarlier } from './list/accountRecords';
import { HistoryList } from './list/HistoryList';
import { type ListedTx, MAX_SHOWN, PAGE_SIZE, toListedTx } from './list/historyRecords';
import { groupByMonth, type HistoryRow } from './list/historyRows';
import { useAccountNonce } from './speedUp/useAccountNonce';

type Cursor = number | string;

interface Props {
  wallet: WalletRecord;
  network: NetworkRecord;
}

const openAll = () => NavigationService.navigate({ screen: 'TokenTxAccountAll' });

function AccountTxs({ wallet, network }: Props) {
  const { address, chainType } = wallet;
  const { caip2 } = network;
  const chain = useChain(chainType);
  const nonce = useAccountNonce({ address, chainType, network });
  const stored = useSelector((state: RootState) => selectTxsByAccount(state, wallet, network));

  const load: LoadPage<HistoryTx, Cursor> = useCallback(
    async (cursor = 0) => {
      const { page, body } = await getTxListByAccount([
        { account: address, caip2, limit: PAGE_SIZE, cursor },
      ]);
      const items = await addReceipts({ wallet: { address }, network: { caip2 } }, body);
      return { items, hasNext: page.next, cursor: page.nextCursor };
    },
    [address, caip2],
  );
  const [reached, setReached] = useState<number>();
  const { items, ...paged } = usePagedList<HistoryTx, Cursor>(load, {
    accept(page, isFirst) {
      setReached(page.hasNext ? Number(page.items.at(-1)?.timestamp ?? 0) : 0);
      return acceptPage({ wallet, network }, page.items, isFirst);
    },
  });
  const later = items as ListedTx[];

  const leave = useRef(() => {});
  leave.current = () => keepNewest({ wallet, network }, later);
  useEffect(() => () => leave.current(), []);

  const { pending, final } = useMemo(() => {
    const shown = filterTxsWithoutSpeeded(stored, chainType).map((tx) => toListedTx(tx as HistoryTx));
    const isOpen = ({ status }: ListedTx) => isNotConfirmed(status);
    const final = withoutEarlier(
      shown.filter((tx) => !isOpen(tx)),
      reached,
    );
    return { pending: sortListed(shown.filter(isOpen)), final };
  }, [stored, chainType, reached]);

  const rows = useMemo((): HistoryRow[] => {
    const months = groupByMonth(sortListed([...final, ...later].slice(0, MAX_SHOWN)));
    if (pending.length === 0) return months;
    return [
      { type: 'pending', key: 'pending', count: pending.length },
      ...pending.map((tx): HistoryRow => ({ type: 'tx', key: tx.id, month: tx.dateStr, tx })),
      ...months,
    ];
  }, [pending, final, later]);

  const renderTx = useCallback(
    (tx: ListedTx) => <AccountTxItem accountTx={tx} nonce={nonce} currentChain={chain} />,
    [nonce, chain],
  );
  return (
    <HistoryList
      {...paged}
      rows={rows}
      renderTx={renderTx}
      emptyText={t('tx_history_no_records')}
      openAll={openAll}
      isCapped={final.length + later.length >= MAX_SHOWN}
    />
  );
}

interface Params {
  /** The history is that of all tokens. */
  assetToken?: AssetTokenRecord | null;
}

function Screen() {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  if (!wallet?.address) return null;
  return <AccountTxs key={`${wallet.id} ${network.caip2}`} wallet={wallet} network={network} />;
}

/** What the current account has paid and received, its open payments first. */
export const AccountHistory = withScreenComponent<Params>(
  Object.assign(Screen, {
    displayName: 'AccountHistory',
    navigationOptions: () => ({
      title: t('account_history_title'),
      headerStyle: [
        defaultScreenOptions.headerStyle,
        { backgroundColor: color.white, borderBottomWidth: 0, elevation: 0 },
      ],
    }),
  }),
);
