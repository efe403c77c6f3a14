import { isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { withTimeout } from '@/base/withTimeout';
import { firebaseMessage } from '@/services/push/push';
import { dispatch } from '@/store/storeAccessor';
import { deleteEosPendingAccount, deleteTorvi } from '@/store/wallets/walletActions';
import { selectCurrentWallet, selectHardWalletsById } from '@/store/wallets/walletSelectors';
import { deleteLocalWallets } from '@/wallet/accounts/deleteWallet';
import { disconnect } from '@/wallet/hardware/torvi';
import { bindingCodes } from './bindingCodes';

/** A device out of reach may not even be told to have gone. */
const PATIENCE = 5000;

/** Takes a device and its wallets out of the app, also one that is lost or broken. The device itself stays as it is. */
export async function unbindDevice(id: string): Promise<void> {
  await withTimeout(() => disconnect(id), PATIENCE).catch(doNothing);
  const wallets = selectHardWalletsById(id);
  deleteLocalWallets(wallets, selectCurrentWallet());
  for (const { chainType, address } of wallets) {
    if (isEthereum(chainType)) eventBus.emit('wallet/deleted', address);
  }
  dispatch(deleteTorvi(id));
  await bindingCodes.remove(id);
  dispatch(deleteEosPendingAccount(id));
  void firebaseMessage.syncDevice();
}
