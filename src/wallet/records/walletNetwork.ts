import { newSelector } from '@/app/store/selectors';
import type { RootState } from '@/app/store/state';
import { selectWalletById } from '@/wallet/records/walletSelectors';

/** The stored network that a wallet names as its current one; nothing when either is missing. */
export const selectStoredNetworkOfWallet = newSelector(
  ({ network }: RootState) => network.networks,
  (state: RootState, walletId: string) => selectWalletById(state, walletId)?.networkConfig?.currentId,
  (networks, currentId) => (currentId ? networks.find(({ id }) => id === currentId) : undefined),
);

type ChainId = number | string | null | undefined;

/** Records keep chain ids as numbers or as texts. */
export const isSameChainId = (one: ChainId, other: ChainId) => String(one) === String(other);
