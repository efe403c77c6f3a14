import { useEffect, useRef } from 'react';
import { isBitcoinLike, isEos, isTron } from '@/base/chainTypes';
import { eventBus } from '@/base/eventBus';
import { dispatch } from '@/store/storeAccessor';
import { makePendingTxsTimeout } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';
import { updateBlockHeightChunk } from '@/wallet/trackers/chainRecords';
import type { BlockUpdate } from '@/wallet/trackers/followedTxs';
import { isChainSpeedAble } from '@/wallet/transfer/speedUp/rules';
import type { AssetAccount } from './assetHistory';

const BITCOIN_PAUSE = 30_000;
const PAUSE = 5000;

/** The token keeps the balance it had when its chain doesn't answer. */
export const refreshBalance = ({ token }: AssetAccount): Promise<unknown> =>
  dispatch(updateBatchAssetTokenBalanceChunk([token])).catch(() => undefined);

/** Keeps the height of the network and the balance current: with its blocks where they are told, else by asking. */
export function useChainUpdates(account: AssetAccount, hasChart: boolean): void {
  const latest = useRef(account);
  latest.current = account;
  const { chainType } = account.wallet;
  const { id: networkId } = account.network;

  // biome-ignore lint/correctness/useExhaustiveDependencies: another network begins anew
  useEffect(() => {
    if (isChainSpeedAble(chainType)) {
      const update = ({ network }: Pick<BlockUpdate, 'network'>) => {
        if (network.chainType === chainType) void refreshBalance(latest.current);
      };
      update(latest.current);
      eventBus.on('block/update', update);
      return () => void eventBus.off('block/update', update);
    }
    if (isTron(chainType)) return;

    let isGone = false;
    let timer: ReturnType<typeof setTimeout>;
    const poll = async () => {
      if (hasChart) void refreshBalance(latest.current);
      await dispatch(updateBlockHeightChunk(chainType, latest.current.network)).catch(() => undefined);
      if (!isGone) timer = setTimeout(() => void poll(), isBitcoinLike(chainType) ? BITCOIN_PAUSE : PAUSE);
    };
    void poll();
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [chainType, networkId, hasChart]);
}

/** Gives up on old payments that no block has taken, where no tracker does. */
export async function stopWaiting({ wallet, network }: AssetAccount, txs: Tx[]): Promise<void> {
  const { chainType } = wallet;
  if (isChainSpeedAble(chainType) || isEos(chainType)) return;
  await dispatch(updateBlockHeightChunk(chainType, network)).catch(() => undefined);
  makePendingTxsTimeout(txs, chainType);
}
