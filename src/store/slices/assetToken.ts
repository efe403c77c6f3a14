/*
 * Keeps token lists per account and kind in one flat map, and DeFi assets per address and chain in
 * another. The token handlers that write a single list go through setList, which builds the key
 * and drops writes that change nothing. Clearing by wallet address works on the keys instead,
 * because one address can occur in the keys of several accounts and kinds. Handlers return new
 * objects and leave the old state untouched.
 */
import deepEqual from 'fast-deep-equal';
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { AssetTokenState } from '@/store/state';
import { genDefiKey, genTokenKey } from '@/store/tokens/tokenSelectors';

/** Lists come from the backend again and again, so equal content counts as no change. */
const setList = (state: AssetTokenState, accountId: string, kind: string, list: unknown[]) => {
  // Returning the same state object for equal content lets consumers that compare by reference
  // skip their work. A list that was not stored yet differs from an empty one, so the first empty
  // list is still written.
  const key = genTokenKey(accountId, kind);
  return deepEqual(state.token?.[key], list) ? state : { ...state, token: { ...state.token, [key]: list } };
};

/** Account ids end with the address. */
const isOfAddress = (key: string, address: string) => key.includes(`:${address}-`);

export const assetTokenReducer = makeReducer<AssetTokenState>(
  { token: {}, defi: {} },
  {
    // Removes a top-level field of the slice, not an entry inside token or defi. The deletion runs
    // on a shallow copy, so the previous state keeps its field.
    DELETE_KEY: (state, { payload }: Payload<{ key: string }>) => {
      // Older versions kept their lists beside the two of today.
      const others = { ...state };
      Reflect.deleteProperty(others, payload.key);
      return others;
    },

    UPDATE_SOURCE_DATA: (state, { payload }: Payload<{ accountId: string; tokenList: unknown[] }>) =>
      setList(state, payload.accountId, 'SourceData', payload.tokenList),
    UPDATE_NEW_TOKENS: (state, { payload }: Payload<{ accountId: string; tokens: unknown[] }>) =>
      setList(state, payload.accountId, 'NewTokens', payload.tokens),
    // Stores an empty list under the key rather than removing the key.
    IGNORE_NEW_TOKENS: (state, { payload }: Payload<{ accountId: string }>) =>
      setList(state, payload.accountId, 'NewTokens', []),
    UPDATE_TOKEN_SEQUENCE: (state, { payload }: Payload<{ accountId: string; order: unknown[] }>) =>
      setList(state, payload.accountId, 'TokenSequence', payload.order),

    REMOVE_NEW_TOKEN: (state, { payload }: Payload<{ accountId: string; address: string }>) => {
      const tokens = state.token?.[genTokenKey(payload.accountId, 'NewTokens')] as { address: string }[];
      // A missing list gives undefined here and becomes -1, so the state comes back unchanged just
      // as when the address is not found. Addresses are compared exactly, including case.
      const index = tokens?.findIndex(({ address }) => address === payload.address) ?? -1;
      return index < 0
        ? state
        : setList(
            state,
            payload.accountId,
            'NewTokens',
            tokens.filter((_, position) => position !== index),
          );
    },

    // Matching lists are emptied but their keys stay. The address has to stand between a colon and
    // a hyphen in the key, so a key holding ":0xab-" matches "0xab" while ":0xabc-" does not.
    DELETE_WALLET_TOKENS: (state, { payload }: Payload<{ walletAddress: string }>) => {
      const { walletAddress } = payload;
      if (!walletAddress) return state;
      const token = Object.entries(state.token ?? {}).map(([key, list]) => [
        key,
        isOfAddress(key, walletAddress) ? [] : list,
      ]);
      return { ...state, token: Object.fromEntries(token) };
    },

    UPDATE_WALLET_DEFI_ASSETS: (
      state,
      { payload }: Payload<{ address: string; chainId: number | string; defiAssets: unknown }>,
    ) => ({
      ...state,
      defi: { ...state.defi, [genDefiKey(payload.address, payload.chainId)]: payload.defiAssets },
    }),
    // Drops the DeFi assets of all addresses and chains at once; the token lists stay.
    FORGET_FIAT_VALUES: (state) => ({ ...state, defi: {} }),
    REMOVE_WALLET_DEFI_ASSETS: (
      state,
      { payload }: Payload<{ address: string; chainId: number | string }>,
    ) => {
      // Taking the computed key out by destructuring leaves the remaining entries in a new object;
      // an absent key simply removes nothing.
      const { [genDefiKey(payload.address, payload.chainId)]: _, ...defi } = state.defi ?? {};
      return { ...state, defi };
    },
  },
);
