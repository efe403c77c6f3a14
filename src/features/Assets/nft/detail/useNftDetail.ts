import { useCallback, useEffect, useRef, useState } from 'react';
import { withTimeout } from '@/base/withTimeout';
import { type Page, usePagedList } from '@/features/Common/pagedList/usePagedList';
import type { Cursor } from '@/features/TxHistory/list/FilteredHistory';
import {
  type ListedTx,
  PAGE_SIZE,
  toListedTx,
  withKnownStatus,
} from '@/features/TxHistory/list/historyRecords';
import { getNftHistoryOwners, getTxListByToken, type NftOwner } from '@/services/api/walletApi';
import { delay } from '@/services/tasks/tasks';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { selectTxsByToken } from '@/store/transactions/txSelectors';
import { Account, type NftContract, type NftItem, NftService, type Ownership } from '../NftService';

const NOT_OWNER: Ownership = { isOwner: false, balance: 0 };
/** An offline device's questions to the chain are never answered. */
const OWNERSHIP_LIMIT = 15_000;
/** In milliseconds; the server begins to gather news when it is asked. */
const METADATA_DELAY = 500;

/** "hard" hides the page until there is an answer, "soft" keeps what it shows. */
type Mode = 'hard' | 'soft';

/** One of the answers that the page is made of. Only the newest one counts, and a soft load's failure none. */
function useAnswer<Data>(initial: Data, isAwaited: boolean, ask: () => Promise<Data>) {
  const [state, setState] = useState({ data: initial, loading: isAwaited, hasError: false });
  const latest = useRef({ run: 0, ask });
  latest.current.ask = ask;

  const load = useCallback(async (mode: Mode) => {
    latest.current.run += 1;
    const { run } = latest.current;
    if (mode === 'hard') setState((current) => ({ ...current, loading: true, hasError: false }));
    try {
      const data = await latest.current.ask();
      if (run === latest.current.run) setState({ data, loading: false, hasError: false });
    } catch {
      if (run !== latest.current.run) return;
      setState(({ data, loading, hasError }) => ({ data, loading: false, hasError: hasError || loading }));
    }
  }, []);
  return [state, load] as const;
}

interface Subject {
  nft: NftItem;
  contract: NftContract;
  wallet: WalletRecord;
  network: NetworkRecord;
}

/** What the device knows of the wallet's dealings with the NFT. */
function selectKnownTxs({ nft, contract, wallet, network }: Subject): ListedTx[] {
  const collection = { address: contract.contractAddress, walletAddress: wallet.address };
  const txs = selectTxsByToken(collection, network) as HistoryTx[];
  return txs.filter(({ tokenFlow }) => tokenFlow?.some(({ value }) => value === nft.tokenId)).map(toListedTx);
}

/** All that the page of an NFT shows besides what the list of NFTs has told. */
export function useNftDetail(subject: Subject) {
  const { nft: given, contract, wallet, network } = subject;
  const { contractAddress, tokenId } = given;
  const token = contract.contractAddress;
  const { address: account } = wallet;
  const { caip2 } = network;

  const [metadata, loadMetadata] = useAnswer(given, false, async () => {
    await delay(METADATA_DELAY);
    const news = await NftService.forWallet(account, caip2).getUserNft(contractAddress, tokenId);
    if (Object.keys(news).length === 0) throw new Error('The server does not know this NFT');
    // News of an NFT don't make it another one.
    return { ...news, contractAddress, tokenId };
  });

  const [ownership, checkOwnership] = useAnswer(NOT_OWNER, true, () => {
    const service = NftService.onlyOnChain(Account.fromWalletAddress(account), caip2);
    return withTimeout(() => service.verifyNftOwnership(given, contract), OWNERSHIP_LIMIT).catch(
      () => NOT_OWNER,
    );
  });

  const [holders, loadHolders] = useAnswer<NftOwner[]>([], true, async () => {
    const owners = await getNftHistoryOwners([{ caip2, contractAddress, tokenId }]);
    return owners ?? [];
  });

  const [known] = useState(() => selectKnownTxs(subject));
  const loadPage = useCallback(
    async (cursor: Cursor = 0): Promise<Page<ListedTx, Cursor>> => {
      const query = { account, token, caip2, tokenId, limit: PAGE_SIZE, cursor };
      const { page, body = [] } = await getTxListByToken([query]);
      return {
        items: body.map(withKnownStatus).map(toListedTx),
        hasNext: page.next,
        cursor: page.nextCursor,
      };
    },
    [account, token, caip2, tokenId],
  );
  const records = usePagedList<ListedTx, Cursor>(loadPage, { initialItems: known });

  useEffect(() => {
    void checkOwnership('hard');
    void loadHolders('hard');
  }, [checkOwnership, loadHolders]);

  return {
    nft: metadata.data,
    ownership: ownership.data,
    holders: holders.data,
    records,
    isLoading: [metadata, ownership, holders].some(({ loading }) => loading) || records.loading === 'query',
    hasError: metadata.hasError || holders.hasError,
    async refresh() {
      records.refresh();
      await Promise.all([loadMetadata('soft'), checkOwnership('soft'), loadHolders('soft')]);
    },
    retry() {
      records.retry();
      for (const load of [loadMetadata, checkOwnership, loadHolders]) void load('hard');
    },
  };
}
