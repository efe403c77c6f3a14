import { showAlert } from '@/app/base/showAlert';
import { genWalletId } from '@/app/models/ids';
import type { WalletRecord } from '@/app/models/types';
import { t } from '@/i18n/translate';
import { Toast } from '@/libs/eui/toast/Toast';
import { isStoreInUse, resetWalletHelper } from '@/wallet/records/identityWallets';
import { isTorviWallet, isWatchingWallet } from '@/wallet/records/sources';
import type { NewWallet } from '@/wallet/records/walletActions';
import { selectWalletById } from '@/wallet/records/walletSelectors';

/** Asks before a key takes the place of a wallet; those of the identity and of hardware wallets stay. */
export function askToReplace({ source }: Pick<WalletRecord, 'source'>): Promise<boolean> {
  void Toast.hide();
  if (isTorviWallet(source)) {
    showAlert('', t('wallet_exists'));
    return Promise.resolve(false);
  }
  return new Promise((resolve) =>
    resetWalletHelper(
      { source },
      () => resolve(true),
      () => resolve(false),
    ),
  );
}

interface StoredKey {
  wallet: NewWallet & { fileId: string };
  /** Takes the key out of the key store again. */
  remove: () => Promise<unknown>;
}

export async function discard({ wallet, remove }: StoredKey): Promise<void> {
  // What stays behind belongs to no wallet, and the next import takes its place.
  if (!isStoreInUse(wallet.fileId)) await remove().catch(() => undefined);
}

/** What the record of a replaced wallet would keep of its old key. */
const nothingLeft = {
  meta: undefined,
  encXPub: undefined,
  externalAddress: undefined,
  localExternalAddresses: undefined,
};

/**
 * The wallet of a stored key, or nothing when the user would rather keep the one with the same address.
 * `replacedFileId` names the store that the user has already agreed to lose.
 */
export async function takePlace(
  stored: StoredKey,
  replacedFileId: string | undefined,
): Promise<NewWallet | undefined> {
  const { chainType, address } = stored.wallet;
  const present = selectWalletById(genWalletId(chainType, address));
  const isAgreed = replacedFileId !== undefined && present?.fileId === replacedFileId;
  const isFree = !present || isWatchingWallet(present.source) || isAgreed;
  if (isFree || (await askToReplace(present))) return { ...(present && nothingLeft), ...stored.wallet };
  await discard(stored);
  return undefined;
}
