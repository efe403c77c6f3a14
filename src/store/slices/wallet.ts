/*
 * Keeps the wallet slice: the id of the current wallet, the list of torvi devices and the EOS
 * accounts that are pending or being created. Handlers return new objects and lists and leave the
 * given state alone. Devices are matched by `id`, pending accounts by `fileId`, and names being
 * created by `fileId` together with `accountName`.
 */
import { getTimestamp } from '@/store/serverTime';
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { EosPendingAccount, TorviDevice, WalletState } from '@/store/state';

interface CreatingName {
  type: string;
  accountName: string;
  fileId: string;
  orderNo?: string;
}

const initialState: WalletState = {
  currentWalletId: null,
  torvis: [],
  eosPendingAccounts: [],
  creatingEOSAccounts: [],
  eosPendingAccount: null,
};

/**
 * Merges by field, so what the new fields leave out survives: `seId: 1` remains when only the name
 * is sent. The device keeps its place in the list.
 */
const updateTorvi = (torvis: TorviDevice[], fields: TorviDevice) =>
  torvis.map((torvi) => (torvi.id === fields.id ? { ...torvi, ...fields } : torvi));

const hasId = (torvis: TorviDevice[], id: string) => torvis.some((torvi) => torvi.id === id);

export const walletReducer = makeReducer(initialState, {
  SWITCH_CURRENT_WALLET: (state, { payload }: Payload<string | null>) => ({
    ...state,
    currentWalletId: payload,
  }),

  // The fields of this action lie beside `type`, which is taken off so that it isn't stored. The
  // timestamp comes last and wins over one in the action.
  ADD_EOS_PENDING_ACCOUNT_CREATING_NAME: (state, { type: _, ...registration }: CreatingName) => ({
    ...state,
    creatingEOSAccounts: [...state.creatingEOSAccounts, { ...registration, timestamp: getTimestamp() }],
  }),
  // An entry goes only if both file id and name match; another name for the same file stays.
  DELETE_EOS_PENDING_ACCOUNT_CREATING_NAME: (state, { fileId, accountName }: CreatingName) => ({
    ...state,
    creatingEOSAccounts: state.creatingEOSAccounts.filter(
      (creating) => creating.fileId !== fileId || creating.accountName !== accountName,
    ),
  }),

  // A known file id has its account replaced whole and in place, not merged as devices are; an
  // unknown one is appended.
  CREATE_EOS_PENDING_ACCOUNT: (state, { payload }: Payload<EosPendingAccount>) => {
    const accounts = state.eosPendingAccounts;
    const isKnown = accounts.some(({ fileId }) => fileId === payload.fileId);
    return {
      ...state,
      eosPendingAccounts: isKnown
        ? accounts.map((account) => (account.fileId === payload.fileId ? payload : account))
        : [...accounts, payload],
    };
  },
  DELETE_EOS_PENDING_ACCOUNT: (state, { fileId }: { fileId: string }) => ({
    ...state,
    eosPendingAccounts: state.eosPendingAccounts.filter((account) => account.fileId !== fileId),
  }),
  DELETE_EOS_PENDING_ACCOUNTS: (state) => ({ ...state, eosPendingAccounts: [] }),
  DELETE_OLD_EOS_PENDING_ACCOUNT: (state) => ({ ...state, eosPendingAccount: null }),

  CREATE_TORVI: (state, { payload }: Payload<TorviDevice>) => ({
    ...state,
    torvis: hasId(state.torvis, payload.id) ? updateTorvi(state.torvis, payload) : [...state.torvis, payload],
  }),
  // An unknown id returns the same state object, so nothing is added and subscribers see no
  // change.
  UPDATE_TORVI: (state, { payload }: Payload<TorviDevice>) =>
    hasId(state.torvis, payload.id) ? { ...state, torvis: updateTorvi(state.torvis, payload) } : state,
  DELETE_TORVI: (state, { id }: { id: string }) => ({
    ...state,
    torvis: state.torvis.filter((torvi) => torvi.id !== id),
  }),
});
