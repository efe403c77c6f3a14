import { isBitcoin } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { hardWalletService } from '@/features/HardWallet/hardWalletService';
import { t } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { firebaseMessage } from '@/services/push/push';
import { genWalletId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { getHWPath, getNetwork } from '@/store/wallets/derivations';
import type { SegWit } from '@/store/wallets/paths';
import { getExportMode, hasOwnPassword } from '@/store/wallets/sources';
import { createWallet, deleteWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import {
  selectAllWallets,
  selectCurrentWalletId,
  selectTorvi,
  selectWalletById,
} from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui/toast/Toast';
import { getWallet, setWalletAddress } from '@/wallet/hardware/torvi';
import { deleteDerivedKey } from './derivedKey';

/** An account with its id in the key store, and whatever else its wallet keeps. */
type Derived = Pick<WalletRecord, 'id' | 'chainType' | 'address' | 'source'>;

/** Derives the wallet anew with an address type; nothing when the user has been told why not. */
type Derive = (segWit: SegWit) => Promise<Derived | undefined>;

export const deriveInKeyStore =
  ({ fileId: id = '' }: WalletRecord, password: string): Derive =>
  (segWit) =>
    legacyKeyStore.switchBTCWalletMode({ id, segWit, password });

export const deriveOnDevice =
  ({ chainType, fileId: id = '' }: WalletRecord): Derive =>
  async (segWit) => {
    Toast.loading(t('connecting'));
    if (!(await hardWalletService.connectWithCheck(selectTorvi(id), chainType))) return undefined;
    Toast.loading(t('processing'));
    const path = getHWPath({ chainType, segWit }) ?? '';
    const request = { chainType, path, network: getNetwork(), segWit };
    const account = await getWallet(request);
    await setWalletAddress(request);
    return { ...account, chainType, id };
  };

/**
 * Puts the wallet with the other addresses in the place of the present one; false when nothing was changed. A wallet
 * that the user no longer waits for becomes the current one only where the present one was.
 */
export async function switchAddressType(
  wallet: WalletRecord,
  segWit: SegWit,
  derive: Derive,
  isAwaited = () => true,
): Promise<boolean> {
  const { chainType, name, avatar, passwordHint } = wallet;
  const network = selectDefaultNetworkByEnv(chainType);
  if (!network) throw new Error('unexpected_error_occurred');
  const derived = await derive(segWit);
  if (!derived) return false;

  const { id: fileId, ...fields } = derived;
  const newId = genWalletId(chainType, derived.address);
  const present = selectWalletById(newId);
  if (present && present.fileId !== fileId) {
    // Another key already has a wallet with this address.
    await derive(wallet.segWit as SegWit);
    throw new Error('wallet_exists');
  }
  const exportMode = getExportMode(chainType, derived.source);
  const record = { ...fields, fileId, exportMode, name, avatar, passwordHint, enableDK: false };
  dispatch(createWallet({ wallet: record, network }));
  if (isAwaited() || selectCurrentWalletId() === wallet.id) dispatch(switchCurrentWallet(newId));
  if (newId !== wallet.id) dispatch(deleteWallet(wallet.id, true));
  if (wallet.enableDK) await deleteDerivedKey(wallet).catch(captureException);
  void firebaseMessage.syncDevice();
  return true;
}

/** Completes the changes during which the app has ended: the key store had made them, the records had not. */
export async function finishAddressTypes(): Promise<void> {
  const wallets = selectAllWallets().filter(
    (wallet) => isBitcoin(wallet.chainType) && hasOwnPassword(wallet),
  );
  if (wallets.length === 0) return;
  const held = (await legacyKeyStore.listStores()).flatMap((store) => store.wallets);
  for (const wallet of wallets) {
    const account = held.find(({ id, chainType }) => id === wallet.fileId && isBitcoin(chainType));
    if (!account?.address || account.address === wallet.address) continue;
    await switchAddressType(
      wallet,
      account.segWit as SegWit,
      async () => account,
      () => false,
    );
  }
}
