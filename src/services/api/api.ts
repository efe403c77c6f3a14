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

/** The backend's services. */
export const api = {
  txs: txsApi,
  tokens: tokensApi,
  dapps: dappsApi,
  device: deviceApi,
  notifications: notificationsApi,
  global: globalApi,
  address: addressApi,
  market: marketApi,
  dex: dexApi,
  auth: authApi,
  helpCenter: helpCenterApi,
  identity: identityApi,
  eos: eosApi,
  sites: sitesApi,
  wallet: txApiHub,
};
