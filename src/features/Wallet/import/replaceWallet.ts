import { t } from '@/i18n/translate';
import { genWalletId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import { isTorviWallet, isWatchingWallet, MNEMONIC } from '@/store/wallets/sources';
import type { NewWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { Toast } from '@/ui/toast/Toast';
import { isStoreInUse, overWalletLimit, resetWalletHelper } from '@/wallet/accounts/identityWallets';
import { isWalletPassword } from '@/wallet/accounts/walletPassword';

/** Ends an import after the user has been told that the chain takes no further wallet. */
export const NO_ROOM = 'no_room';

/** What an import can take off the phone for good. */
export type Loss = 'import_deletes_phrase' | 'import_deletes_key';

interface Import {
  source?: string;
  password: string;
}

const isPhraseAtStake = (present: Pick<WalletRecord, 'source'>, { source }: Pick<Import, 'source'>) =>
  present.source === MNEMONIC && source !== MNEMONIC;

/** A phrase gives the keys of its wallets, too: where the password opens it, no key takes its place. */
export const staysWithPhrase = async (present: WalletRecord, order: Import): Promise<boolean> =>
  isPhraseAtStake(present, order) && isWalletPassword(present, order.password);

export const findLoss = (
  present: Pick<WalletRecord, 'source'>,
  order: Pick<Import, 'source'>,
): Loss | undefined => (isPhraseAtStake(present, order) ? 'import_deletes_phrase' : undefined);

/** Asks before a key takes the place of a wallet; those of the identity and of hardware wallets stay. */
export function askToReplace(
  { source }: Pick<WalletRecord, 'source'>,
  loss?: Loss,
  fact?: string,
): Promise<boolean> {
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
      t(loss ?? 'import_sets_password'),
      fact,
    ),
  );
}

interface StoredKey {
  wallet: NewWallet & { fileId: string };
  password: string;
  /** Takes the key out of the key store again. */
  remove: () => Promise<unknown>;
}

export async function discard({ wallet, remove }: Pick<StoredKey, 'wallet' | 'remove'>): Promise<void> {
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
  if (!present && overWalletLimit(chainType)) {
    void Toast.hide();
    await discard(stored);
    throw new Error(NO_ROOM);
  }
  const isAgreed = replacedFileId !== undefined && present?.fileId === replacedFileId;
  const isFree = !present || isWatchingWallet(present.source) || isAgreed;
  if (isFree) return { ...(present && nothingLeft), ...stored.wallet };

  const order = { source: stored.wallet.source, password: stored.password };
  const isKept = await staysWithPhrase(present, order);
  if (!isKept && (await askToReplace(present, findLoss(present, order)))) {
    return { ...nothingLeft, ...stored.wallet };
  }
  await discard(stored);
  return isKept ? present : undefined;
}
