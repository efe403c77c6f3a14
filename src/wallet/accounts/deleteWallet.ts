import { isEthereum } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { messageOf } from '@/base/text';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { firebaseMessage } from '@/services/push/push';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { isKpxWallet, isWatchingWallet } from '@/store/wallets/sources';
import { deleteWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import {
  selectAllWallets,
  selectCurrentWallet,
  selectWalletByRelatedAddress,
} from '@/store/wallets/walletSelectors';
import { isStoreInUse } from './identityWallets';

declare module '@/base/eventBus' {
  interface AppEvents {
    'wallet/deleted': [address: string];
  }
}

/** Removes records alone, not their keys; true while there are other wallets. */
export function deleteLocalWallets(
  wallets: Pick<WalletRecord, 'id'>[],
  currentWallet: Pick<WalletRecord, 'id'>,
): boolean {
  const ids = wallets.map(({ id }) => id);
  const remaining = selectAllWallets().filter(({ id }) => !ids.includes(id));
  const [first] = remaining;
  if (!first) dispatch(switchCurrentWallet(null));
  else if (!remaining.some(({ id }) => id === currentWallet.id)) dispatch(switchCurrentWallet(first.id));
  dispatch(deleteWallet(ids));
  return Boolean(first);
}

async function callNewerStore(method: 'keystore_common_delete' | 'keystore_common_verify', request: Access) {
  const { isSuccess, error } = await callKeyStore(method, request);
  if (!isSuccess) throw new Error(error);
}

interface Access {
  id: string;
  password: string;
}

/** Takes the wallet's key out of its key store; a key that other wallets live from stays, for the right password. */
async function removeKey(wallet: WalletRecord, password: string): Promise<void> {
  const { fileId: id = '' } = wallet;
  const isShared = isStoreInUse(id, wallet.id);
  const access = { id, password };
  try {
    if (isKpxWallet(wallet))
      await callNewerStore(isShared ? 'keystore_common_verify' : 'keystore_common_delete', access);
    else if (isShared) await legacyKeyStore.verifyPassword(access);
    else await legacyKeyStore.removeWallet(access);
  } catch (error) {
    // An earlier removal that was cut short has left the record alone.
    if (messageOf(error) !== 'wallet_not_found') throw error;
  }
}

/** Removes a wallet and its key; true while there are other wallets. A refused password changes nothing. */
export async function removeWallet(wallet: WalletRecord, password: string): Promise<boolean> {
  const related = isEthereum(wallet.chainType) && selectWalletByRelatedAddress(wallet.address);
  if (!isWatchingWallet(wallet.source)) {
    await removeKey(wallet, password);
    // The staking wallet lives from the same phrase, in the other key store.
    if (related) await removeKey(related, password).catch(captureException);
  }
  if (related) deleteLocalWallets([related], selectCurrentWallet());
  const areOthersLeft = deleteLocalWallets([wallet], selectCurrentWallet());
  eventBus.emit('wallet/deleted', wallet.address);
  void firebaseMessage.syncDevice();
  return areOthersLeft;
}
