import { combineReducers, type Reducer, type UnknownAction } from 'redux';
import { dbReducer } from '@/store/models/models';
import { assetTokenReducer } from '@/store/slices/assetToken';
import { dappReducer } from '@/store/slices/dapp';
import { deviceReducer } from '@/store/slices/device';
import { exchangePairReducer } from '@/store/slices/exchangePair';
import { helpCenterReducer } from '@/store/slices/helpCenter';
import { identityReducer } from '@/store/slices/identity';
import { instantExRecordsReducer } from '@/store/slices/instantExRecords';
import { localDataReducer } from '@/store/slices/localData';
import { marketScreenDataReducer } from '@/store/slices/marketScreenData';
import { networkReducer } from '@/store/slices/network';
import { notificationReducer } from '@/store/slices/notification';
import { placeholderReducer } from '@/store/slices/placeholder';
import { quandrelReducer, quandrelTokensReducer } from '@/store/slices/quandrel';
import { transactionQueueReducer } from '@/store/slices/transactionQueue';
import { walletReducer } from '@/store/slices/wallet';
import type { RootState } from '@/store/state';

/** Made when the store is built, since slices ask other modules for their initial values. */
export const makeRootReducer = (): Reducer<RootState, UnknownAction, Partial<RootState>> =>
  combineReducers({
    db: dbReducer,
    chain: placeholderReducer,
    wallet: walletReducer,
    assetToken: assetTokenReducer,
    tx: placeholderReducer,
    device: deviceReducer,
    dapp: dappReducer,
    contact: placeholderReducer,
    network: networkReducer,
    exchangePair: exchangePairReducer,
    identity: identityReducer,
    instantExRecords: instantExRecordsReducer,
    marketScreenData: marketScreenDataReducer,
    helpCenter: helpCenterReducer,
    allowancePending: placeholderReducer,
    quandrel: quandrelReducer,
    quandrelTokens: quandrelTokensReducer,
    transactionQueue: transactionQueueReducer,
    notification: notificationReducer,
    localData: localDataReducer,
  });
