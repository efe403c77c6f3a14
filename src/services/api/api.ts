import { bitcoind } from '@/chains/bitcoin/walletServer';
import { txApiHub } from '@/services/api/walletApi';
import { addressApi } from './address';
import { authApi } from './auth';
import { dappsApi } from './dapps';
import { deviceApi } from './device';
import { dexApi } from './dex';
import { eosApi } from './eos';
import { globalApi } from './global';
import { helpCenterApi } from './helpCenter';
import { identityApi } from './identity';
import { marketApi } from './market';
import { notificationsApi } from './notifications';
import { sitesApi } from './sites';
import { tokensApi } from './tokens';
import { txsApi } from './txs';

/** The backend's services. Getters, since services and their callers import each other in circles. */
export const api = {
  get txs() {
    return txsApi;
  },
  get tokens() {
    return tokensApi;
  },
  get dapps() {
    return dappsApi;
  },
  get device() {
    return deviceApi;
  },
  get notifications() {
    return notificationsApi;
  },
  get global() {
    return globalApi;
  },
  get address() {
    return addressApi;
  },
  get bitcoind() {
    return bitcoind;
  },
  get market() {
    return marketApi;
  },
  get dex() {
    return dexApi;
  },
  get auth() {
    return authApi;
  },
  get helpCenter() {
    return helpCenterApi;
  },
  get identity() {
    return identityApi;
  },
  get eos() {
    return eosApi;
  },
  get sites() {
    return sitesApi;
  },
  get wallet() {
    return txApiHub;
  },
};
