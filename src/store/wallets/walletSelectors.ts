import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import type { WalletRecord } from '@/store/models/types';
import { newSelector, newSessionSelector } from '@/store/selectors';
import type { EosPendingAccount, RootState } from '@/store/state';
import { isIdentityWallet, isTorviWallet } from '@/store/wallets/sources';

const getSlice = ({ wallet }: RootState) => wallet;

const NO_PENDING_ACCOUNTS: EosPendingAccount[] = [];

export const selectCurrentWalletId = newSelector(getSlice, ({ currentWalletId }) => currentWalletId);

export const selectWalletById = newSessionSelector(
  ({ Wallet }, id: string | null | undefined) => (id && Wallet.withId(id)?.ref) || null,
);

/** Holds only the id when no stored wallet has it. */
export const selectCurrentWallet = newSessionSelector(
  (state: RootState) => state.wallet.currentWalletId,
  ({ Wallet }, id) => ((id && Wallet.withId(id)?.ref) || { id }) as WalletRecord,
);

export const selectAllWallets = newSessionSelector(({ Wallet }) => Wallet.all().toRefArray());

export const selectWalletsByChain = newSessionSelector(
  ({ Chain }, chainType: ChainType) => Chain.withId(chainType)?.wallets.toRefArray() ?? [],
);

/** A selector of the wallets that pass a test of the selector's argument. */
const selectWalletsWhere = <Args extends unknown[]>(test: (wallet: WalletRecord, ...args: Args) => unknown) =>
  newSessionSelector(({ Wallet }, ...args: Args) =>
    Wallet.all()
      .toRefArray()
      .filter((wallet) => test(wallet, ...args)),
  );

export const selectWalletsByAddress = selectWalletsWhere((wallet, address: string) =>
  isUpperCaseEqual(wallet.address, address),
);

export const selectWalletWithRelatedAddress = selectWalletsWhere(({ relatedAddress }) => relatedAddress);

export const selectWalletByRelatedAddress = newSessionSelector(({ Wallet }, address: string) =>
  Wallet.where('relatedAddress', address).toRefArray().at(0),
);

export const selectIdentityWallets = selectWalletsWhere(({ source }) => isIdentityWallet(source));

export const selectIdentityWalletByChainType = newSessionSelector(({ Wallet }, chainType: ChainType) =>
  Wallet.where('chainType', chainType)
    .toRefArray()
    .find(({ source }) => isIdentityWallet(source)),
);

export const selectIdentityEosWallet = selectWalletsWhere(
  ({ chainType, source }) => chainType === chainTypes.EOS && isIdentityWallet(source),
);

export const selectEosWalletByPublicKey = selectWalletsWhere(
  ({ chainType, publicKeys }, publicKey: string) => {
    const keys = publicKeys ?? [];
    return (
      chainType === chainTypes.EOS &&
      keys.some((key) => (typeof key === 'string' ? key : key.publicKey) === publicKey)
    );
  },
);

export const selectHardWallets = selectWalletsWhere(({ source }) => isTorviWallet(source));

/** For accounts of a hardware wallet the file id is that of the device. */
export const selectHardWalletsById = newSessionSelector(({ Wallet }, fileId: string) =>
  Wallet.where('fileId', fileId).toRefArray(),
);

export const selectTorvis = newSelector(getSlice, ({ torvis }) => torvis);

export const selectTorvi = newSelector(
  getSlice,
  (_state: RootState, id: string) => id,
  ({ torvis }, id) => torvis.find((torvi) => torvi.id === id),
);

export const selectEosPendingAccounts = newSelector(
  getSlice,
  ({ eosPendingAccounts }) => eosPendingAccounts ?? NO_PENDING_ACCOUNTS,
);

/** The single record that older versions kept. */
export const selectEosPendingAccount = newSelector(getSlice, ({ eosPendingAccount }) => eosPendingAccount);

const NO_IDS: unknown[] = [];

/** The wallets whose rows were damaged when the app started. */
export const selectLostWalletIds = newSelector(
  ({ db }: RootState) => db.Wallet.meta.lost,
  (lost) => (Array.isArray(lost) ? lost : NO_IDS),
);

export const selectCreatingEosAccounts = newSelector(
  getSlice,
  (_state: RootState, fileId: string) => fileId,
  ({ creatingEOSAccounts }, fileId) => creatingEOSAccounts.filter((creating) => creating.fileId === fileId),
);

export const selectIdentity = newSelector(
  ({ identity }: RootState) => identity,
  (identity) => identity,
);

export const selectAllContacts = newSessionSelector(({ Contact }) => Contact.all().toRefArray());

export const selectContactById = newSessionSelector(
  ({ Contact }, id: string) => Contact.withId(id)?.ref ?? null,
);

export const selectContactsByChain = newSessionSelector(
  ({ Chain }, chainType: ChainType) => Chain.withId(chainType)?.contacts.toRefArray() ?? [],
);

export const isBackuped = (wallet: Pick<WalletRecord, 'source'>): boolean =>
  !isIdentityWallet(wallet.source) || Boolean(selectIdentity().isBackup);
