import { APP_HOST_CONFIG, type EnvConfig, type ServiceName } from '@/base/buildConfig';
import { selectEnv } from '@/store/localData/globalSelectors';
import { storeAccessor } from '@/store/storeAccessor';

/** The selected environment, with the exchange's hosts as remote configuration last set them. */
export function getEnvConfig(): EnvConfig {
  const config = APP_HOST_CONFIG[selectEnv()];
  const quandrel = { ...storeAccessor.getState().quandrel.apiConfig };
  return { ...config, requestHost: { ...config.requestHost, quandrel } };
}

const requestHost = () => getEnvConfig().requestHost;

export const getMarketHost = () => requestHost().market;
export const getMarketV2Host = () => requestHost().marketV2;
export const getRailsHost = () => requestHost().rails;
export const getIpfsHost = () => requestHost().ipfs;
export const getBlockchainHost = (name: ServiceName) => requestHost()[name];
export const getAuthHost = () => requestHost().auth;
export const getSecurityHost = () => requestHost().security;
export const getPortfolioHost = () => requestHost().portfolio;
export const getSubstrateAssemblyHost = () => requestHost().substrateAssembly;
export const getFragmentsHost = () => requestHost().fragments;
export const getWalletHost = () => requestHost().wallet;
export const getWalletJsonrpcV3Host = () => `${requestHost().wallet}/jsonrpc`;
export const getIIDInfoHost = () => requestHost().iidInfo;

export const getQuandrelMarketHost = () => requestHost().quandrel.market;
export const getQuandrelMarketHostV2 = () => requestHost().quandrel.marketV2;
export const getQuandrelExchangeHost = () => requestHost().quandrel.exchange;
export const getQuandrelRestfulHostV5 = () => requestHost().quandrel.restful;
export const getQuandrelPublisherHost = () => requestHost().quandrel.publisher;
export const getOtcHost = () => requestHost().quandrel.otc;
export const getTxPowerHost = () => requestHost().quandrel.txPower;
export const getReferralPoolHost = () => requestHost().quandrel.referralPool;

export const getSitesHost = () => getEnvConfig().SITES_URL;
export const getOnboardHost = () => getEnvConfig().ONBOARD_URL;
export const getSupportHost = () => getEnvConfig().SUPPORT_URL;
export const getTokenProfileHost = () => getEnvConfig().TOKEN_PROFILE_URL;
export const getKelmarHost = () => getEnvConfig().KELMAR_URL;
