import { genWalletId } from '@/store/models/ids';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { createWallet, type NewWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { selectCurrentWalletId, selectWalletById } from '@/store/wallets/walletSelectors';

/**
 * Stores a wallet on its chain's default network and makes it the current one, unless the user has left its page
 * for another wallet.
 */
export function recordWallet(wallet: NewWallet, isAwaited = true): void {
  const network = selectDefaultNetworkByEnv(wallet.chainType);
  if (!network) throw new Error('unexpected_error_occurred');
  const id = genWalletId(wallet.chainType, wallet.address);
  // A wallet that is imported again keeps what the user knows it by.
  const { name, avatar } = selectWalletById(id) ?? wallet;
  dispatch(createWallet({ wallet: { ...wallet, name, avatar }, network }));
  if (!isAwaited && selectCurrentWalletId()) return;
  dispatch(switchCurrentWallet(id));
}
