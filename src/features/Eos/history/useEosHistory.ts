/*
 * Fetches an EOS token's history in pages, inserts them into the store and reports the progress.
 * Paging rests on a mutable record with the cursor and the number of the newest request; the state
 * holds only what is rendered. After opening, the hook waits briefly, updates the block height,
 * fetches the first page and later handles pending transactions. Polling of height and balance
 * runs beside this until the page closes.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { chainTypes } from '@/base/chainTypes';
import { getSymbolTransaction } from '@/chains/eos/history';
import type { AssetAccount } from '@/features/Assets/asset/assetHistory';
import { dispatch } from '@/store/storeAccessor';
import { makePendingTxsTimeout } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';
import { selectChainById, updateBlockHeightChunk } from '@/wallet/trackers/chainRecords';
import { insertTxs } from '@/wallet/transactions/history';

const PAGE_SIZE = 20;
const POLL_PAUSE = 5000;
/** The page has slid in by then. */
const OPENING = 350;
const TIMEOUT_DELAY = 1000;

type RowId = Tx['rowId'] | null;

/**
 * A failure is swallowed, so the first page is still requested when the height can't be updated.
 */
const updateHeight = ({ network }: AssetAccount): Promise<unknown> =>
  dispatch(updateBlockHeightChunk(chainTypes.EOS, network)).catch(() => {});

/** Keeps the chain's height and the token's balance current while the page is open. */
function autoCheckBlockHeight(getAccount: () => AssetAccount): () => void {
  const timer = setInterval(() => {
    // Asked anew on each tick, so the poll follows the latest render and not the account it
    // started with.
    const account = getAccount();
    void updateHeight(account);
    dispatch(updateBatchAssetTokenBalanceChunk([account.token])).catch(() => {});
  }, POLL_PAUSE);
  return () => clearInterval(timer);
}

/** Brings the token's history into the store, page by page. */
export function useEosHistory(account: AssetAccount, txs: Tx[]) {
  const [state, setState] = useState({ fetched: false, isLoading: true, refreshing: false, isEnd: false });
  const latest = useRef({ account, txs });
  // Refreshed in each render, which lets the callbacks and timers stay the same and still see
  // current values.
  latest.current = { account, txs };
  const memory = useRef({ rowId: '' as RowId, run: 0 }).current;

  const request = useCallback(
    async (isFresh: boolean) => {
      memory.run += 1;
      const { run } = memory;
      const { wallet, network, token } = latest.current.account;
      setState((now) => ({ ...now, ...(isFresh ? { refreshing: true } : { isLoading: true }) }));
      // A refresh starts without a cursor and then stores the one it receives, so the next
      // fetchMore goes on after the refreshed first page.
      const cursor = isFresh ? '' : memory.rowId;
      const page = await getSymbolTransaction(wallet.address, cursor, token.address, token.symbol);
      // A newer request tells how the list goes on.
      if (run !== memory.run) return;
      if (page.txs.length > 0) {
        const height = selectChainById(wallet.chainType)?.block?.[network.caip2]?.latest;
        insertTxs(page.txs, wallet.chainType, network, wallet.address, height);
      }
      memory.rowId = page.rowId;
      // With a page size of 20, a count of 19 ends the list, while 20 means there may be more; a
      // history of exactly 20 rows takes one more request to end.
      const isEnd = page.count < PAGE_SIZE;
      setState({ fetched: true, isLoading: false, refreshing: false, isEnd });
    },
    [memory],
  );
  const fetchMore = useCallback(() => request(false), [request]);
  const fetchNew = useCallback(() => request(true), [request]);

  useEffect(() => {
    const stopPolling = autoCheckBlockHeight(() => latest.current.account);
    let timer = setTimeout(async () => {
      await updateHeight(latest.current.account);
      await fetchMore();
      // The page closed during the waits. A timer started now would escape the cleanup, which has
      // already run.
      if (memory.run < 0) return;
      timer = setTimeout(() => makePendingTxsTimeout(latest.current.txs, chainTypes.EOS), TIMEOUT_DELAY);
    }, OPENING);
    return () => {
      // No answer is awaited any more.
      memory.run = Number.NEGATIVE_INFINITY;
      clearTimeout(timer);
      stopPolling();
    };
  }, [fetchMore, memory]);

  return { ...state, fetchMore, fetchNew };
}
