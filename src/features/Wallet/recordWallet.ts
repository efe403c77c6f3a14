import { genWalletId } from '@/store/models/ids';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { createWallet, type NewWallet, switchCurrentWallet } from '@/store/wallets/walletActions';

/** Stores a wallet on its chain's default network and makes it the current one. */
export function recordWallet(wallet: NewWallet): void {
  const network = selectDefaultNetworkByEnv(wallet.chainType);
  if (!network) throw new Error('unexpected_error_occurred');
  dispatch(createWallet({ wallet, network }));
  dispatch(switchCurrentWallet(genWalletId(wallet.chainType, wallet.address)));
}
