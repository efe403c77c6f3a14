import { useEffect, useState } from 'react';
import type { ChainType } from '@/base/chainTypes';
import { eventBus } from '@/base/eventBus';
import type { NetworkRecord } from '@/store/models/types';
import { haveUnfishedTxs } from '@/wallet/trackers/evmTracker';
import type { BlockUpdate } from '@/wallet/trackers/followedTxs';
import { genGetNonceFunc, isChainSpeedAble } from '@/wallet/transfer/speedUp/rules';

interface Account {
  address?: string;
  chainType?: ChainType;
  /** The current one: the account's chain client works on it. */
  network: NetworkRecord;
}

/**
 * The nonce that the account's next transaction takes. While a payment is open it is read anew with every block,
 * and the component drawn anew: by then the payment may have waited long enough to be sped up.
 */
export function useAccountNonce({ address, chainType, network }: Account, known = 0): number {
  const [answer, setAnswer] = useState({ nonce: known });

  useEffect(() => {
    if (!address || !chainType || !isChainSpeedAble(chainType)) return;
    let isGone = false;
    const update = async ({ network: changed }: Pick<BlockUpdate, 'network'>) => {
      if (changed.chainType !== chainType || !haveUnfishedTxs(changed)) return;
      // A node that doesn't answer leaves what is known.
      const nonce = await genGetNonceFunc(chainType)?.(address).catch(() => undefined);
      if (nonce !== undefined && !isGone) setAnswer({ nonce });
    };
    void update({ network });
    eventBus.on('block/update', update);
    return () => {
      isGone = true;
      eventBus.off('block/update', update);
    };
  }, [address, chainType, network]);

  return answer.nonce;
}
