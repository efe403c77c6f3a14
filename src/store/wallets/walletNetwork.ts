import { isEqualChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { genWalletId } from '@/store/models/ids';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { selectCurrentWallet, selectWalletById } from '@/store/wallets/walletSelectors';

/** The stored network that a wallet names as its current one; nothing when either is missing. */
export const selectStoredNetworkOfWallet = newSelector(
  ({ network }: RootState) => network.networks,
  (state: RootState, walletId: string) => selectWalletById(state, walletId)?.networkConfig?.currentId,
  (networks, currentId) => (currentId ? networks.find(({ id }) => id === currentId) : undefined),
);

type ChainId = number | string | null | undefined;

/** Records keep chain ids as numbers or as texts. */
export const isSameChainId = (one: ChainId, other: ChainId) => String(one) === String(other);

/** Pages and codes also write them in hex. */
export const isSameChain = (one: ChainId, other: ChainId) =>
  isSameChainId(one, other) || isEqualChainId(one, other);

/**
 * Whether the shared client of a chain type works on the named chain: it follows the network of the current
 * wallet, which may have changed since a flow began. A wallet of another chain type leaves it where it was.
 */
export function isServedChain(chainType: ChainType, chainId: ChainId, address = ''): boolean {
  const current = selectCurrentWallet();
  const wallet =
    current.chainType === chainType ? current : selectWalletById(genWalletId(chainType, address));
  if (!wallet || chainId === undefined || chainId === null) return true;
  const served = selectNetworkByWallet(wallet).chainId;
  return isSameChain(chainId, served);
}
