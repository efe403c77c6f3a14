import { toChecksumAddress } from '@/base/addresses/addresses';
import { type OneOrMore, toList } from '@/base/lists';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { CreatingEosAccount, EosPendingAccount, TorviDevice } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { deleteWalletTokens } from '@/store/tokens/tokenRecords';
import { checkEosPermissions } from '@/store/wallets/eosPermissions';
import type { DerivedMode } from '@/store/wallets/sources';
import { selectWalletById } from '@/store/wallets/walletSelectors';

export const CREATE_WALLET = 'CREATE_WALLET';
export const UPDATE_WALLET = 'UPDATE_WALLET';
export const DELETE_WALLET = 'DELETE_WALLET';
export const SWITCH_CURRENT_WALLET = 'SWITCH_CURRENT_WALLET';
export const MIGRATE_ACCOUNT = 'MIGRATE_ACCOUNT';
export const ADD_WALLET_SELECTTIMES = 'ADD_WALLET_SELECTTIMES';
export const CREATE_EOS_PENDING_ACCOUNT = 'CREATE_EOS_PENDING_ACCOUNT';
export const DELETE_EOS_PENDING_ACCOUNT = 'DELETE_EOS_PENDING_ACCOUNT';
export const DELETE_EOS_PENDING_ACCOUNTS = 'DELETE_EOS_PENDING_ACCOUNTS';
export const DELETE_OLD_EOS_PENDING_ACCOUNT = 'DELETE_OLD_EOS_PENDING_ACCOUNT';
export const ADD_EOS_PENDING_ACCOUNT_CREATING_NAME = 'ADD_EOS_PENDING_ACCOUNT_CREATING_NAME';
export const DELETE_EOS_PENDING_ACCOUNT_CREATING_NAME = 'DELETE_EOS_PENDING_ACCOUNT_CREATING_NAME';
export const CREATE_TORVI = 'CREATE_TORVI';
export const UPDATE_TORVI = 'UPDATE_TORVI';
export const DELETE_TORVI = 'DELETE_TORVI';

type WithId<Fields> = Partial<Fields> & { id: string };

/** The store forms the id, so a new wallet needs none. */
export type NewWallet = Pick<WalletRecord, 'chainType' | 'address'> & Partial<WalletRecord>;

export interface WalletOnNetwork {
  wallet: NewWallet;
  network: Pick<NetworkRecord, 'id'>;
}

export const createWallet = (wallets: OneOrMore<WalletOnNetwork>) => ({
  type: CREATE_WALLET,
  payload: toList(wallets).map(({ wallet, network }) => ({
    ...wallet,
    address: toChecksumAddress(wallet.address, wallet.chainType),
    networkConfig: { currentId: network.id },
    showAllTokenSwitch: false,
  })),
});

export function updateWallet(fields: WithId<WalletRecord>) {
  const stored = selectWalletById(fields.id);
  if (stored) checkEosPermissions(stored, fields);
  return { type: UPDATE_WALLET, payload: fields };
}

/** Empties the wallets' token lists at once and yields the action that deletes the wallets. */
export function deleteWallet(id: OneOrMore<string>, isSwitch?: boolean) {
  for (const walletId of toList(id)) {
    const wallet = selectWalletById(walletId);
    if (wallet) dispatch(deleteWalletTokens(wallet.chainType, wallet.address));
  }
  return { type: DELETE_WALLET, payload: { id, isSwitch } };
}

export const switchCurrentWallet = (id: string | null) => ({ type: SWITCH_CURRENT_WALLET, payload: id });

/** Puts a wallet in the place of another, whose tokens and transactions go with it. */
export function switchAccount(
  wallet: NewWallet & { id: string },
  oldWalletId: string,
  network: Pick<NetworkRecord, 'id'>,
): void {
  dispatch(createWallet({ wallet, network }));
  dispatch(switchCurrentWallet(wallet.id));
  if (oldWalletId !== wallet.id) dispatch(deleteWallet(oldWalletId));
}

export const migrateEOSAccount = (id: string, derivedMode: DerivedMode) => ({
  type: MIGRATE_ACCOUNT,
  payload: { id, derivedMode },
});

export const addWalletSelectTimes = (id: string) => ({ type: ADD_WALLET_SELECTTIMES, payload: { id } });

export const createEosPendingAccount = (account: EosPendingAccount) => ({
  type: CREATE_EOS_PENDING_ACCOUNT,
  payload: account,
});

export const deleteEosPendingAccount = (fileId: string) => ({ type: DELETE_EOS_PENDING_ACCOUNT, fileId });
export const deleteEosPendingAccounts = () => ({ type: DELETE_EOS_PENDING_ACCOUNTS });
export const deleteOldEosPendingAccount = () => ({ type: DELETE_OLD_EOS_PENDING_ACCOUNT });

export const addEosPendingAccountCreatingName = (
  accountName: string,
  fileId: string,
  more: Partial<CreatingEosAccount> = {},
) => ({
  ...more,
  type: ADD_EOS_PENDING_ACCOUNT_CREATING_NAME,
  accountName,
  fileId,
});

export const deleteEosPendingAccountCreatingName = (accountName: string, fileId: string) => ({
  type: DELETE_EOS_PENDING_ACCOUNT_CREATING_NAME,
  accountName,
  fileId,
});

export const createTorvi = (torvi: TorviDevice) => ({ type: CREATE_TORVI, payload: torvi });
export const updateTorvi = (fields: TorviDevice) => ({ type: UPDATE_TORVI, payload: fields });
export const deleteTorvi = (id: string) => ({ type: DELETE_TORVI, id });
