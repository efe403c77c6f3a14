import { useCallback, useEffect, useRef, useState } from 'react';
import { isOmniToken } from '@/base/addresses/addresses';
import type { TxFilter } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectChainById } from '@/wallet/trackers/chainRecords';
import { insertTxs } from '@/wallet/transactions/history';
import { type AssetAccount, type HistoryPlace, PAGE_SIZE, requestPage } from './assetHistory';

type Loading = 'open' | 'pull' | 'more';

const QUERIES: Record<TxFilter, { direction?: string; status?: string }> = {
  ALL: {},
  SEND: { direction: 'SEND' },
  RECEIVE: { direction: 'RECEIVE' },
  FAILED: { status: 'FAILED' },
};

/** How far a tab has been read. */
interface Progress {
  rowId?: Tx['rowId'];
  isEnd: boolean;
}

/**
 * Brings a token's history into the store, page by page. Each tab goes on where its own last page ended, at first
 * where that of all movements did.
 */
export function useAssetHistory(account: AssetAccount, tab: TxFilter) {
  const [loading, setLoading] = useState<Loading | undefined>(
    isOmniToken(account.token.address) ? 'open' : undefined,
  );
  const [progress, setProgress] = useState<Partial<Record<TxFilter, Progress>>>({});
  const latest = useRef({ account, tab, progress });
  Object.assign(latest.current, { account, tab });
  const memory = useRef({
    run: 0,
    runs: new Map<TxFilter, number>(),
    running: undefined as Loading | undefined,
    tron: { pageIndex: 0, fingerprint: undefined as string | undefined },
    isGone: false,
  }).current;

  useEffect(() => {
    memory.isGone = false;
    return () => {
      memory.isGone = true;
    };
  }, [memory]);

  const load = useCallback(
    async (kind: Loading) => {
      const { account: asked, tab: askedTab } = latest.current;
      const { wallet, network } = asked;
      const isMore = kind === 'more';
      memory.run += 1;
      const { run } = memory;
      memory.runs.set(askedTab, run);
      memory.running = kind;
      if (kind !== 'open') setLoading(kind);

      const known = latest.current.progress;
      const reached = isMore ? (known[askedTab] ?? known.ALL) : undefined;
      const pageIndex = reached ? memory.tron.pageIndex + 1 : 0;
      const place: HistoryPlace = reached
        ? { ...reached, pageIndex, fingerprint: memory.tron.fingerprint }
        : { pageIndex };
      try {
        const { txs, fingerprint } = await requestPage({ ...asked, ...QUERIES[askedTab], place });
        if (memory.isGone) return;
        const height = selectChainById(wallet.chainType)?.block?.[network.caip2]?.latest;
        insertTxs(txs, wallet.chainType, network, wallet.address, height);
        // Where a newer request has been made, it says how to go on.
        if (memory.runs.get(askedTab) !== run) return;
        const { tron } = memory;
        if (isMore) memory.tron = { pageIndex, fingerprint: fingerprint ?? tron.fingerprint };
        else tron.fingerprint ??= fingerprint;
        const rowId = txs.at(-1)?.rowId ?? place.rowId ?? known[askedTab]?.rowId;
        // Pages of TRC-20 tokens come without their approvals, but name the next page while there is one.
        const isEnd = txs.length < PAGE_SIZE && !fingerprint;
        latest.current.progress = { ...latest.current.progress, [askedTab]: { rowId, isEnd } };
        setProgress(latest.current.progress);
      } catch {
        // The list shows what is stored.
      } finally {
        if (memory.run === run && !memory.isGone) {
          memory.running = undefined;
          setLoading(undefined);
        }
      }
    },
    [memory],
  );

  const loadMore = useCallback(() => {
    if (!memory.running) void load('more');
  }, [memory, load]);

  return {
    load,
    loadMore,
    loading,
    hasFetched: progress.ALL !== undefined,
    isEnd: (progress[tab] ?? progress.ALL)?.isEnd ?? false,
  };
}
