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

// The exchange reads this key once the app has it; until then it keeps the user's data.
export const otcConfigDb = makeLocalData<object>({ key: 'otcConfigSWRCache', default: {} });

/** A token of a zkSync account; its balance is in base units. */
export interface ZksyncToken {
  address: string;
  id: number;
  symbol: string;
  decimal: number;
  balance?: string;
  logo?: string;
  price?: string | number;
}

/** A deposit or withdrawal that zkSync doesn't list yet. */
export interface ZksyncPendingTx {
  id: string;
  chainId: number;
  hash: string;
  /** In whole units. */
  amount: string;
  /** In seconds. */
  timestamp: number;
  contractAddress: string;
  symbol: string;
  decimal: number;
  from: string;
  address: string;
  to: string;
  /** In base units of the fee's token. */
  fee: string;
  /** 0 for ether. */
  feeToken: number | string;
  type: 'Deposit' | 'Withdraw';
  subType: 'Send';
  status: 'PENDING';
}

export const zksyncEnabledDb = makeLocalData<boolean>({ key: 'zksyncEnabledConfig', default: false });
export const zksyncEnabledState = makeSyncRedux(zksyncEnabledDb);
export const zksyncTokensDb = makeLocalData<Record<string, ZksyncToken[]>>({
  key: 'zksyncTokensConfig',
  default: {},
});
export const zksyncTokensState = makeSyncRedux(zksyncTokensDb);
export const zksyncTokenPriceMapDb = makeLocalData<Record<string, string | number>>({
  key: 'zksyncTokenPriceMap',
  default: {},
});
export const zksyncTokenPriceMapState = makeSyncRedux(zksyncTokenPriceMapDb);
export const zksyncTokenLogoMapDb = makeLocalData<Record<string, string>>({
  key: 'zksyncTokenLogoMap',
  default: {},
});
export const zksyncTokenLogoMapState = makeSyncRedux(zksyncTokenLogoMapDb);
export const zksyncPendingTxsDb = makeLocalData<ZksyncPendingTx[]>({ key: 'zksyncPendingTxs', default: [] });
export const zksyncPendingTxsState = makeSyncRedux(zksyncPendingTxsDb);
