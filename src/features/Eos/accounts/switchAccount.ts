import { getFlatAccountInfo } from '@/chains/eos/accounts';
import { getAccount } from '@/chains/eos/node';
import { type AccountItem, handleImport, type Stranger } from '@/features/Wallet/import/eosAccounts';
import { t } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { firebaseMessage } from '@/services/push/push';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { isTorviWallet } from '@/store/wallets/sources';
import {
  createWallet,
  deleteEosPendingAccount,
  switchAccount,
  switchCurrentWallet,
} from '@/store/wallets/walletActions';
import { selectWalletsByAddress } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';

/** An EOS wallet, or a key pair that has no account yet. */
export type KeyHolder = Partial<WalletRecord> & Pick<WalletRecord, 'id' | 'chainType'>;

interface Choice {
  holder: KeyHolder;
  item: AccountItem;
  network: NetworkRecord;
  /** False when the user has left: what hasn't begun by then doesn't happen. */
  isWanted: () => boolean;
}

/** The newest keys come last. */
const getDerivedMode = ({ publicKeys }: KeyHolder, { isNew }: AccountItem): string | undefined => {
  const key = isNew ? publicKeys?.at(-1) : publicKeys?.[0];
  return typeof key === 'object' ? key.derivedMode : undefined;
};

/** A second wallet of the account would take the first one's place, whose key would be lost. */
function refuseKnownAccount({ accountName }: AccountItem): void {
  if (selectWalletsByAddress(accountName).length > 0) throw new Error(t('account_name_has_existed'));
}

function checkWanted({ isWanted }: Choice): void {
  if (!isWanted()) throw new Error('user_canceled');
}

async function makeWallet({ holder, item }: Choice, account = getAccount(item.accountName)) {
  const record = await account;
  return {
    ...holder,
    id: genWalletId(holder.chainType, item.accountName),
    address: item.accountName,
    accountInfo: getFlatAccountInfo(record),
    permissions: record.permissions,
    derivedMode: getDerivedMode(holder, item),
  };
}

/** Moves an EOS wallet to another account of its keys. */
export async function moveWallet(choice: Choice, password?: string): Promise<void> {
  const { holder, item, network } = choice;
  refuseKnownAccount(item);
  const wallet = await makeWallet(choice);
  checkWanted(choice);
  if (!isTorviWallet(holder.source)) {
    const { fileId: id = '' } = holder;
    await legacyKeyStore.updateEOSWalletAccountName({ id, accountName: item.accountName, password });
  }
  switchAccount(wallet, holder.id, network);
  void firebaseMessage.syncDevice();
}

/** Whether the user himself has let others use the account. */
function askWhoGave(account: string, strangers: Stranger[]): Promise<boolean> {
  void Toast.hide();
  const holders = strangers.map(({ permission, holder }) => `${permission}: ${holder}`).join('\n');
  return new Promise((resolve) =>
    showAlert(null, t('eos_permissions_of_others_$account_$holders', { account, holders }), [
      { text: t('no'), style: 'cancel', onPress: () => resolve(false) },
      { text: t('yes'), onPress: () => resolve(true) },
    ]),
  );
}

/** Makes a wallet of a waiting key pair and an account that nobody else can use without the user's knowledge. */
export async function importAccount(choice: Choice): Promise<void> {
  const { holder, item, network, isWanted } = choice;
  refuseKnownAccount(item);
  const check = await handleImport(holder, item, isWanted);
  checkWanted(choice);
  if (!check.result) throw new Error(check.message);
  const { strangers } = check;
  if (strangers.length > 0 && !(await askWhoGave(item.accountName, strangers))) {
    throw new Error('user_canceled');
  }
  checkWanted(choice);
  if (!isTorviWallet(holder.source)) {
    await legacyKeyStore.updateEOSWalletAccountName({ id: holder.id, accountName: item.accountName });
  }
  const wallet = await makeWallet(choice, Promise.resolve(check.account));
  dispatch(createWallet({ wallet, network }));
  if (isWanted()) dispatch(switchCurrentWallet(wallet.id));
  dispatch(deleteEosPendingAccount(holder.fileId ?? holder.id));
  void firebaseMessage.syncDevice();
}
