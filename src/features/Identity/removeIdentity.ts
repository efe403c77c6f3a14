import { captureMessage, doNothing } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { messageOf } from '@/base/text';
import { bindingCodes } from '@/features/HardWallet/bindingCodes';
import { updateMode } from '@/native/biometricMode';
import { callKeyStore, scanKeystores } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { track } from '@/services/analytics/analytics';
import { PeriodicTask } from '@/services/tasks/tasks';
import { initTranslations } from '@/services/translations/overTheAir';
import { IDENTITY_REMOVED_EVENT } from '@/store/identityActions';
import { storeAccessor } from '@/store/storeAccessor';
import {
  selectAllWallets,
  selectEosPendingAccounts,
  selectIdentity,
  selectTorvis,
} from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { disconnectSession } from '@/wallet/walletConnect/disconnect';

/**
 * Names the identity whose keys are being removed. It lies within the store's own prefix, so it goes together
 * with the records: an app that ended between the two knows that its records are to follow.
 */
const MARK = 'reduxPersist:identityRemoval';

const isStored = (id: string) =>
  callKeyStore('keystore_common_accounts', { id }).then(
    () => true,
    // A damaged key, or one that can't be read now, is still there.
    (error) => messageOf(error) !== 'wallet_not_found',
  );

/** Whether the key store holds anything that only the records lead to. */
async function hasKeys(): Promise<boolean> {
  const wallets = [...selectAllWallets(), ...selectEosPendingAccounts()];
  const ids = new Set(wallets.map(({ fileId }) => fileId ?? ''));
  return (await Promise.all([...ids].map(isStored))).includes(true);
}

async function removeKeys(identifier: string, password: string): Promise<void> {
  await keyValueStorage.setItem(MARK, identifier);
  try {
    await legacyKeyStore.removeIdentity({ identifier, password });
  } catch (error) {
    // An earlier removal got as far as here. Wallets that were added since keep their records.
    if (messageOf(error) === 'invalid_identity' && !(await hasKeys())) return;
    await keyValueStorage.removeItem(MARK).catch(doNothing);
    throw error;
  }
}

function restart(): void {
  try {
    NavigationService.restartApp();
  } catch (error) {
    captureMessage(`restart app error: ${messageOf(error)}`);
  }
}

/** Removes every key and every record of the app, then starts it anew. A refused password changes nothing. */
export async function removeIdentity(password: string): Promise<void> {
  await removeKeys(selectIdentity().identifier, password);
  await scanKeystores().catch(doNothing);
  track('identity_removed');

  // They would write to the records of wallets that are gone.
  PeriodicTask.removeAll();
  await Promise.all(selectTorvis().map(({ id }) => bindingCodes.remove(id).catch(doNothing)));
  await storeAccessor.reset();
  initTranslations(true).catch(doNothing);
  eventBus.emit(IDENTITY_REMOVED_EVENT);
  updateMode().catch(doNothing);
  disconnectSession().catch(doNothing);
  await Toast.hide();
  restart();
}

/** Completes a removal during which the app has ended. */
export async function finishRemoval(): Promise<void> {
  const { identifier } = selectIdentity();
  if (!identifier || (await keyValueStorage.getItem(MARK)) !== identifier) return;
  try {
    await removeIdentity('');
  } catch (error) {
    // The key store still has the identity, and gives it up for no empty password.
    if (messageOf(error) !== 'password_blank') throw error;
  }
}
