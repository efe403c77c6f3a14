import { useCallback } from 'react';
import { t } from '@/i18n/translate';
import { getTxFilterConfig, getTxListByAccount, type TxFilterConfig } from '@/services/api/walletApi';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { AccountTxItem } from './list/AccountTxItem';
import { FilteredHistory, type PageQuery } from './list/FilteredHistory';
import { useHistoryHeader } from './list/historyHeader';
import type { ListedTx } from './list/historyRecords';

const HIDDEN = { show: false, forbidden: false, option: [] };
const NO_CONFIG: TxFilterConfig = { txTypes: HIDDEN, toAddresses: HIDDEN, status: HIDDEN };

const renderTx = (tx: ListedTx) => <AccountTxItem accountTx={tx} />;

function Screen({ navigation }: ScreenProps) {
  const { address: account = '' } = useCurrentWallet() ?? {};
  const { caip2, chainName } = useCurrentNetwork();
  useHistoryHeader(navigation, t('account_history_title'), chainName);

  const loadPage = useCallback(
    (query: PageQuery) => getTxListByAccount([{ account, caip2, ...query }]),
    [account, caip2],
  );
  const loadConfig = useCallback(
    () => getTxFilterConfig([{ caip2, source: 'account', account }]),
    [account, caip2],
  );
  return (
    <FilteredHistory
      key={`${account} ${caip2}`}
      loadPage={loadPage}
      loadConfig={loadConfig}
      initialConfig={NO_CONFIG}
      renderTx={renderTx}
    />
  );
}

/** All transactions of the current account. */
export const TokenTxAccountAll = withScreenComponent(
  Object.assign(Screen, { displayName: 'TokenTxAccountAll' }),
);
