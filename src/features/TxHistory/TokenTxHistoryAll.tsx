/*
 * Shows the paged transactions of one token, or of one NFT when a token id comes along. The outer
 * component checks that a token was handed over and otherwise draws an empty result, so the inner
 * one can rely on having an address and a symbol. The inner one binds account, network and token
 * into two loaders and a row renderer, and the filtered list calls these.
 */
import { useCallback } from 'react';
import { t } from '@/i18n/translate';
import { getTxFilterConfig, getTxListByToken, type TxFilterConfig } from '@/services/api/walletApi';
import type { AssetTokenRecord } from '@/store/models/types';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { Placeholder } from '@/ui';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { FilteredHistory, type PageQuery } from './list/FilteredHistory';
import { useHistoryHeader } from './list/historyHeader';
import type { ListedTx } from './list/historyRecords';
import { TokenTxItem } from './list/TokenTxItem';

interface Props extends ScreenProps {
  /** For an NFT, its contract with the NFT's name as symbol. */
  assetToken?: Pick<AssetTokenRecord, 'address' | 'symbol'>;
  tokenId?: string;
}

/**
 * The starting state of each filter: marked as shown and forbidden, with no options.
 */
const FORBIDDEN = { show: true, forbidden: true, option: [] };
const NO_CONFIG: TxFilterConfig = { txTypes: FORBIDDEN, toAddresses: FORBIDDEN, status: FORBIDDEN };

function TokenTxs({
  navigation,
  token,
  symbol,
  tokenId,
}: ScreenProps & Record<'token' | 'symbol', string> & { tokenId?: string }) {
  const { address: account = '' } = useCurrentWallet() ?? {};
  const { caip2, chainName } = useCurrentNetwork();
  useHistoryHeader(navigation, tokenId ? symbol : t('screen_tx_history_title', { symbol }), chainName);

  // The token id goes into the request only for an NFT; spreading undefined adds no key at all.
  const loadPage = useCallback(
    (query: PageQuery) =>
      getTxListByToken([{ account, token, caip2, ...query, ...(tokenId && { tokenId }) }]),
    [account, token, caip2, tokenId],
  );
  const loadConfig = useCallback(
    () => getTxFilterConfig([{ caip2, source: 'token', account, token }]),
    [account, token, caip2],
  );
  const renderTx = useCallback(
    (tx: ListedTx) => <TokenTxItem rawTx={tx} tokenAddress={token} tokenId={tokenId} />,
    [token, tokenId],
  );
  // The key joins all that the list depends on. A switch of account or network therefore mounts a
  // new list, and no pages of the former one stay in its state.
  return (
    <FilteredHistory
      key={`${account} ${caip2} ${token} ${tokenId}`}
      loadPage={loadPage}
      loadConfig={loadConfig}
      initialConfig={NO_CONFIG}
      hasFilters={!tokenId}
      renderTx={renderTx}
    />
  );
}

/** A link can open the screen without a token. */
const Screen = ({ assetToken, ...props }: Props) =>
  assetToken ? (
    <TokenTxs {...props} token={assetToken.address} symbol={assetToken.symbol} />
  ) : (
    <Placeholder type="NoResult" titles={[t('tx_list_no_records')]} />
  );

/** All transactions of a token or of an NFT. */
export const TokenTxHistoryAll = withScreenComponent(
  Object.assign(Screen, { displayName: 'TokenTxHistoryAll' }),
);
