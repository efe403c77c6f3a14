import { makeLocalData, makeSyncRedux } from '@/store/localData/localData';

/** What became of each one-time tip. */
export interface Tips {
  switchNewWallet: number;
  switchNetwork: number;
  functionBar: number;
  entryNewAsset: number;
  helpCenter: number;
  subscibeEmail: number;
  iex: number;
  dex: number;
  knc: number;
  offlineGuide: number;
  entryEosManage: number;
  torvi: number;
  newVersionOnboard: string;
}

export const tipsDb = makeLocalData<Tips>({
  key: 'tipsConfig',
  default: {
    switchNewWallet: 1,
    switchNetwork: 0,
    functionBar: 0,
    entryNewAsset: 0,
    helpCenter: 0,
    subscibeEmail: 0,
    iex: 0,
    dex: 0,
    knc: 1,
    offlineGuide: 0,
    entryEosManage: 0,
    torvi: 1,
    newVersionOnboard: '',
  },
});
export const tipsState = makeSyncRedux(tipsDb);

// The exchange and zkSync read these keys once the app has them; until then they keep the user's data.

export const otcConfigDb = makeLocalData<object>({ key: 'otcConfigSWRCache', default: {} });
export const zksyncEnabledDb = makeLocalData<boolean>({ key: 'zksyncEnabledConfig', default: false });
export const zksyncTokensDb = makeLocalData<object>({ key: 'zksyncTokensConfig', default: {} });
export const zksyncTokenPriceMapDb = makeLocalData<object>({ key: 'zksyncTokenPriceMap', default: {} });
export const zksyncTokenLogoMapDb = makeLocalData<object>({ key: 'zksyncTokenLogoMap', default: {} });
export const zksyncPendingTxsDb = makeLocalData<unknown[]>({ key: 'zksyncPendingTxs', default: [] });
