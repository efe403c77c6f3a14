import { combineReducers, type Reducer, type UnknownAction } from 'redux';
import { orm } from '@/app/store/orm';
import { assetTokenReducer } from '@/app/store/slices/assetToken';
import { dappReducer } from '@/app/store/slices/dapp';
import { deviceReducer } from '@/app/store/slices/device';
import { exchangePairReducer } from '@/app/store/slices/exchangePair';
import { helpCenterReducer } from '@/app/store/slices/helpCenter';
import { identityReducer } from '@/app/store/slices/identity';
import { instantExRecordsReducer } from '@/app/store/slices/instantExRecords';
import { localDataReducer } from '@/app/store/slices/localData';
import { marketScreenDataReducer } from '@/app/store/slices/marketScreenData';
import { networkReducer } from '@/app/store/slices/network';
import { notificationReducer } from '@/app/store/slices/notification';
import { placeholderReducer } from '@/app/store/slices/placeholder';
import { quandrelReducer, quandrelTokensReducer } from '@/app/store/slices/quandrel';
import { transactionQueueReducer } from '@/app/store/slices/transactionQueue';
import { walletReducer } from '@/app/store/slices/wallet';
import type { RootState } from '@/app/store/state';

/** Made when the store is built, since slices ask other modules for their initial values. */
export const makeRootReducer = (): Reducer<RootState, UnknownAction, Partial<RootState>> =>
  combineReducers({
    db: orm.reducer,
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
