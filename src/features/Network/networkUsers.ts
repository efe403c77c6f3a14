import type { NetworkRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectAllWallets, selectCurrentWallet } from '@/store/wallets/walletSelectors';

/** Who keeps a network from being hidden or deleted: part of the text keys that tell of it. */
export function findNetworkUser({ id }: Pick<NetworkRecord, 'id'>): 'current' | 'other' | undefined {
  if (selectNetworkByWallet(selectCurrentWallet()).id === id) return 'current';
  return selectAllWallets().some(({ networkConfig }) => networkConfig?.currentId === id)
    ? 'other'
    : undefined;
}
