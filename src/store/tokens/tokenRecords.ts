import type { ChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import type { OneOrMore } from '@/base/lists';
import type { AssetTokenRecord } from '@/store/models/types';
import type { DeFiAssets, NewAssetToken, SourceToken } from '@/store/tokens/types';

export const CREATE_ASSETTOKEN = 'CREATE_ASSETTOKEN';
export const UPDATE_ASSETTOKEN = 'UPDATE_ASSETTOKEN';
export const DELETE_ASSETTOKEN = 'DELETE_ASSETTOKEN';
export const UPDATE_SOURCE_DATA = 'UPDATE_SOURCE_DATA';
export const UPDATE_NEW_TOKENS = 'UPDATE_NEW_TOKENS';
export const IGNORE_NEW_TOKENS = 'IGNORE_NEW_TOKENS';
export const REMOVE_NEW_TOKEN = 'REMOVE_NEW_TOKEN';
export const UPDATE_TOKEN_SEQUENCE = 'UPDATE_TOKEN_SEQUENCE';
export const DELETE_WALLET_TOKENS = 'DELETE_WALLET_TOKENS';
export const UPDATE_WALLET_DEFI_ASSETS = 'UPDATE_WALLET_DEFI_ASSETS';
export const REMOVE_WALLET_DEFI_ASSETS = 'REMOVE_WALLET_DEFI_ASSETS';
export const DELETE_KEY = 'DELETE_KEY';

export const createAssetToken = (tokens: OneOrMore<NewAssetToken>) => ({
  type: CREATE_ASSETTOKEN,
  payload: tokens,
});

export const updateAssetToken = (tokens: OneOrMore<Partial<AssetTokenRecord> & { id: string }>) => ({
  type: UPDATE_ASSETTOKEN,
  payload: tokens,
});

export const deleteAssetToken = (ids: OneOrMore<string>) => ({ type: DELETE_ASSETTOKEN, payload: ids });

export const updateSourceData = (accountId: string, tokenList: SourceToken[]) => ({
  type: UPDATE_SOURCE_DATA,
  payload: { tokenList, accountId },
});

export const updateNewTokens = (accountId: string, tokens: SourceToken[]) => ({
  type: UPDATE_NEW_TOKENS,
  payload: { accountId, tokens },
});

export const resetNewTokens = (accountId: string) => ({ type: IGNORE_NEW_TOKENS, payload: { accountId } });

export const removeNewToken = (accountId: string, address: string) => ({
  type: REMOVE_NEW_TOKEN,
  payload: { accountId, address },
});

/** `order` holds asset token ids. */
export const updateTokenSequence = (accountId: string, order: string[]) => ({
  type: UPDATE_TOKEN_SEQUENCE,
  payload: { accountId, order },
});

export const deleteWalletTokens = (chainType: ChainType, walletAddress: string) => ({
  type: DELETE_WALLET_TOKENS,
  payload: { chainType, walletAddress },
});

export const updateWalletDeFiAssets = (address: string, chainId: ChainId, defiAssets: DeFiAssets) => ({
  type: UPDATE_WALLET_DEFI_ASSETS,
  payload: { address, chainId, defiAssets },
});

export const removeWalletDeFiAssets = (address: string, chainId: ChainId) => ({
  type: REMOVE_WALLET_DEFI_ASSETS,
  payload: { address, chainId },
});

export const deleteKey = (key: string) => ({ type: DELETE_KEY, payload: { key } });
