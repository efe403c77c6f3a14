import { type ChainType, chainTypes } from '@/base/chainTypes';
import { setting } from '@/platform/settings';

export const ENV = {
  DEVELOPMENT: 'DEVELOPMENT',
  STAGING: 'STAGING',
  PRODUCTION: 'PRODUCTION',
} as const;

export type EnvName = keyof typeof ENV;

const serviceNames = [
  'market',
  'marketV2',
  'rails',
  'ipfs',
  'auth',
  'security',
  'portfolio',
  'substrateAssembly',
  'fragments',
  'wallet',
  'iidInfo',
  'OMNI',
] as const;

const exchangeNames = [
  'market',
  'marketV2',
  'exchange',
  'restful',
  'publisher',
  'otc',
  'txPower',
  'referralPool',
] as const;

const siteNames = {
  SITES_URL: 'sites',
  ONBOARD_URL: 'onboard',
  SUPPORT_URL: 'support',
  TOKEN_PROFILE_URL: 'tokenProfile',
  KELMAR_URL: 'kelmar',
  TORVI_URL: 'torvi',
  FEE_DAPP_URL: 'feeDapp',
  ZKSYNC_URL: 'zksync',
  ZKSYNC_GOERLI_URL: 'zksyncGoerli',
} as const;

export type ServiceName = (typeof serviceNames)[number] | ChainType;
export type ExchangeHosts = Record<(typeof exchangeNames)[number], string>;

export type EnvConfig = {
  requestHost: Record<ServiceName, string> & { quandrel: ExchangeHosts };
} & Record<keyof typeof siteNames, string>;

/** The exchange's message broker is addressed by a path of its own. */
const exchangePath = (name: string) => (name === 'publisher' ? `quandrel/${name}/rpc` : `quandrel/${name}`);

/**
 * Every host of an environment lies under one base address, as `<base>/hosts/<name>`.
 * `overrides` is a JSON object of names and the addresses that replace them.
 */
export function buildEnvConfig(base: string, overrides = '{}'): EnvConfig {
  const own = JSON.parse(overrides) as Record<string, string>;
  const root = base.replace(/\/+$/, '');
  const host = (name: string) => own[name] ?? `${root}/hosts/${name}`;
  const hosts = <Name extends string>(names: readonly Name[], path = (name: string) => name) =>
    Object.fromEntries(names.map((name) => [name, host(path(name))])) as Record<Name, string>;

  const sites = Object.fromEntries(Object.entries(siteNames).map(([key, name]) => [key, host(name)]));
  return {
    requestHost: {
      ...hosts(serviceNames),
      ...hosts(Object.values(chainTypes)),
      quandrel: hosts(exchangeNames, exchangePath),
    },
    ...(sites as Record<keyof typeof siteNames, string>),
  };
}

const pageOrigin = globalThis.location?.origin;

const LOCAL_NETWORK = setting('LOCAL_NETWORK', pageOrigin ?? 'http://localhost');

/** Addresses that no build setting names end in ".invalid", which never resolves. */
export const APP_HOST_CONFIG: Record<EnvName, EnvConfig> = {
  DEVELOPMENT: buildEnvConfig(LOCAL_NETWORK),
  STAGING: buildEnvConfig(
    setting('STAGING_NETWORK', 'https://staging.velmora.invalid'),
    setting('STAGING_HOSTS', '{}'),
  ),
  PRODUCTION: buildEnvConfig(
    setting('PRODUCTION_NETWORK', 'https://velmora.invalid'),
    setting('PRODUCTION_HOSTS', '{}'),
  ),
};

/** The environment this build was made for; users of the developer mode may select another. */
export const BUILD_ENV = setting('BUILD_ENV', ENV.PRODUCTION) as EnvName;

/** The relay over which DApps elsewhere reach the app, and the app's name there. */
export const WALLET_CONNECT_RELAY_URL = setting(
  'WALLET_CONNECT_RELAY_URL',
  BUILD_ENV === ENV.DEVELOPMENT
    ? `${LOCAL_NETWORK.replace(/^http/, 'ws')}/walletConnect/relay`
    : 'wss://relay.walletconnect.org',
);
export const WALLET_CONNECT_PROJECT_ID = setting('WALLET_CONNECT_PROJECT_ID', '0'.repeat(32));
export const WALLET_CONNECT_SITE = setting('WALLET_CONNECT_SITE', 'https://walletconnect.com');

export const COMPANY_NAME = setting('COMPANY_NAME', 'Velmora');
export const APP_ID = setting('APP_ID', 'com.velmora.wallet');
export const APP_STORE_ID = setting('APP_STORE_ID', '');

/** Where users get a newer version of the app. */
export const APP_DOWNLOAD_URL = setting(
  'APP_DOWNLOAD_URL',
  `${APP_HOST_CONFIG[BUILD_ENV].SITES_URL}/download`,
);

/** Ethereum contract of the community token. */
export const ULMET_ADDRESS = setting('ULMET_ADDRESS', '');

/** Where users who read Chinese buy the hardware wallet; without it the shop of its own site. */
export const TORVI_SHOP_URL = setting('TORVI_SHOP_URL', '');

/** On a developer's machine the local network shows pages in place of others' websites. */
const getSite = (name: string, address: string) =>
  BUILD_ENV === ENV.DEVELOPMENT ? `${LOCAL_NETWORK}/hosts/${name}` : address;

/** The staking provider, the terms on which it runs validators, and an explorer that shows them. */
export const INFSTONES_URL = setting('INFSTONES_URL', getSite('infStones', 'https://infstones.com'));
export const INFSTONES_TERMS_PAGE = setting('INFSTONES_TERMS_PAGE', INFSTONES_URL);
export const BEACON_EXPLORER_URL = setting(
  'BEACON_EXPLORER_URL',
  getSite('beaconExplorer', 'https://beaconcha.in'),
);

export const MIXPANEL_TOKEN = setting('MIXPANEL_TOKEN', '');
export const MIXPANEL_TOKEN_2 = setting('MIXPANEL_TOKEN_2', '');
export const ANALYTICS_ADDRESS_SALT = setting('ANALYTICS_ADDRESS_SALT', '');
export const ANALYTICS_IDENTIFIER_SALT = setting('ANALYTICS_IDENTIFIER_SALT', '');
export const SENTRY_URL = setting('SENTRY_URL', '');

export const CODEPUSH_CONFIG = {
  android: [
    { name: 'staging', value: setting('CODEPUSH_ANDROID_STAGING', '') },
    { name: 'production', value: setting('CODEPUSH_ANDROID_PRODUCTION', '') },
  ],
  ios: [
    { name: 'staging', value: setting('CODEPUSH_IOS_STAGING', '') },
    { name: 'production', value: setting('CODEPUSH_IOS_PRODUCTION', '') },
  ],
};
