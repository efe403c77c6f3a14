import { APP_HOST_CONFIG, type EnvName } from '@/base/buildConfig';
import { getTorviHelpHost } from '@/base/supportHosts';
import { getRootDomainFromUrl } from '@/base/url';
import { getDefaultLocale } from '@/i18n/locales';
import { DOMAINS } from '@/platform/gateway';
import type { VantorEnv } from '@/platform/remoteConfigClient';
import { functionBars } from '@/store/remoteConfig/functionBars';
import {
  caipColors,
  chainBadges,
  chainColors,
  networkBadges,
  networkColors,
} from '@/store/remoteConfig/looks';
import { toHtml } from '@/store/remoteConfig/terms/document';
import { quandrelEnUs } from '@/store/remoteConfig/terms/quandrelEnUs';
import { velmoraEnUs } from '@/store/remoteConfig/terms/velmoraEnUs';
import { velmoraZhCn } from '@/store/remoteConfig/terms/velmoraZhCn';
import type {
  ByChain,
  ByNetwork,
  ChainFeesConfig,
  Contact,
  Currency,
  DomainsWhitelist,
  FeatureToggle,
  FunctionBarItem,
  LinkPair,
  NameServiceEntry,
  NetworkConfig,
  QuandrelUrlConfig,
  SettingsConfig,
  TermsMetadata,
  TermsPage,
  TorviConfig,
} from '@/store/remoteConfig/types';
import { iconUrl, WEBSITE } from '@/store/remoteConfig/website';
import type { QuandrelState } from '@/store/state';

export interface FallbackSet {
  OStaticChainTheme: ByChain;
  OStaticNetworkTheme: ByNetwork;
  OStaticChainBadge: ByChain;
  OStaticNetworkBadge: ByNetwork;
  OStaticChainFees: ChainFeesConfig;
  OStaticCaipFunctionBars2: NetworkConfig<FunctionBarItem[]>;
  OStaticQuandrelConfigs: QuandrelUrlConfig;
  OStaticQuandrelApi: QuandrelState['apiConfig'];
  OStaticSettings: SettingsConfig;
  OStaticFeatureToggle: FeatureToggle;
  OStaticCurrencies: Currency[];
  OStaticTorvi: TorviConfig;
  OStaticDomainsWhitelist: DomainsWhitelist;
  OStaticTerms: TermsMetadata[];
  OStaticTermsVelmoraEnUs: TermsPage;
  OStaticTermsVelmoraZhCn: TermsPage;
  OStaticTermsQuandrelEnUs: TermsPage;
  OStaticNameService: Record<string, NameServiceEntry>;
  OStaticContacts: { contacts: Contact[] };
  /** Colours by CAIP-2 id, in the development set alone. */
  OStaticCaipNetworkTheme?: Record<string, string>;
}

/** The `name` of the app's own terms in the list of terms. */
export const VELMORA_TERMS = 'velmora';
export const QUANDREL_TERMS = 'quandrel';

const ENVIRONMENTS = {
  development: 'DEVELOPMENT',
  staging: 'STAGING',
  production: 'PRODUCTION',
} as const satisfies Record<VantorEnv, EnvName>;

const EXCHANGE_DOMAIN = DOMAINS.exchange.ident;

const currencies: Currency[] = [
  { unit: 'CNY', symbol: '¥' },
  { unit: 'USD', symbol: '$' },
  { unit: 'TWD', symbol: 'NT$' },
  { unit: 'HKD', symbol: 'HK$' },
  { unit: 'MOP', symbol: 'MOP$' },
  { unit: 'EUR', symbol: '€' },
  { unit: 'RUB', symbol: '₽' },
  { unit: 'KRW', symbol: '₩' },
  { unit: 'PHP', symbol: '₱' },
  { unit: 'JPY', symbol: '¥' },
  { unit: 'THB', symbol: '฿' },
  { unit: 'TRY', symbol: '₺' },
  { unit: 'VND', symbol: '₫' },
  { unit: 'GBP', symbol: '£' },
];

const nameService = (
  name: string,
  labelName: string,
  domains: string[],
  backgroundColor: string,
  url: string,
): NameServiceEntry => ({
  name,
  domains,
  labelName,
  sourceConfig: { url, network: 'mainnet' },
  backgroundColor,
});

const ETHEREUM_NODE = `https://eth-mainnet.${DOMAINS.main.ident}`;
const unsDomains = ['crypto', 'nft', 'blockchain', 'bitcoin', 'coin', 'wallet', 'dao', '888', 'x'];

const nameServices: Record<string, NameServiceEntry> = {
  das: nameService('DAS', '.bit', ['bit'], '#00DF9B', 'https://indexer-v1.did.id'),
  ens: nameService('ENS', 'ENS', ['eth', 'kred', 'xyz', 'luxe', 'test'], '#5E7EFF', ETHEREUM_NODE),
  uns: nameService('UNS', 'UNS', unsDomains, '#5BC6FA', ETHEREUM_NODE),
  zns: nameService('ZNS', 'ZNS', ['zil'], '#6CBFBE', 'https://api.zilliqa.com'),
};

const contact = (text: string, icon: string, link: string): Contact => ({ icon: iconUrl(icon), link, text });
const official = contact('official_website', 'contact-website.png', WEBSITE);
const forum = contact('forum', 'contact-forum.png', `${WEBSITE}/forum`);
const twitter = contact('Twitter', 'contact-twitter.png', `${WEBSITE}/twitter`);
const discord = contact('Discord', 'contact-discord.png', `${WEBSITE}/discord`);
const medium = contact('Medium', 'contact-medium.png', `${WEBSITE}/medium`);
const github = contact('GitHub', 'contact-github.png', `${WEBSITE}/github`);

const term = (name: string, locale: string, version: string, link: string): TermsMetadata => ({
  link,
  name,
  locale,
  version,
});

const exchangeSites: Record<VantorEnv, string> = {
  development: APP_HOST_CONFIG.DEVELOPMENT.SITES_URL,
  staging: `https://staging.${EXCHANGE_DOMAIN}`,
  production: `https://${EXCHANGE_DOMAIN}`,
};

function makeQuandrelConfigs(env: VantorEnv): QuandrelUrlConfig {
  const site = exchangeSites[env];
  const protocols = ['RFQV1', 'AMMV2', 'AMMV1', 'PMMV5'];
  return {
    buyback: `${site}/qdx/buyback`,
    entryUrl: env === 'staging' ? `${exchangeSites.production}/instant` : `${site}/limit-order`,
    dashboard: `${site}/qdx/dashboard`,
    leaderboard: env === 'production' ? `${site}/qdx/dashboard` : `${site}/leaderboard`,
    stakeMining: `${site}/qdx/staking`,
    tradeMining: `${site}/qdx/mining/trade`,
    myInvitations: `${site}/qdx/mining/trade#my-invitations`,
    entryI18n: 'quandrel_entry_i18n',
    orderProtocols: protocols,
    orderProtocolsLegacy: protocols,
    tokenProtocolsLegacy: protocols,
    ...(env === 'development' && { estimateGasLimitScale: 1.3 }),
    percentAmountGasScale: 1.5,
  };
}

function makeQuandrelApi(env: VantorEnv): QuandrelState['apiConfig'] {
  const { rails, quandrel } = APP_HOST_CONFIG[ENVIRONMENTS[env]].requestHost;
  const api = env === 'production' ? quandrel.restful : rails;
  return {
    otc: `${api}/v1/otc`,
    market: `${quandrel.market}/rpc`,
    restful: `${api}/v5/exchange`,
    txPower: `${api}/v1/referral/txpower`,
    exchange: `${quandrel.exchange}/rpc`,
    marketV2: `${api}/v1/market`,
    publisher: quandrel.publisher,
    referralPool: `${api}/v1/referral/pool/shares`,
  };
}

function makeSettings(env: VantorEnv): SettingsConfig {
  const networksPage = `${APP_HOST_CONFIG[ENVIRONMENTS[env]].requestHost.fragments}/networks/`;
  return {
    networkDetection: {
      url: env === 'development' ? networksPage : WEBSITE,
      isVisible: false,
      network299Url: networksPage,
      network299Visible: true,
    },
  };
}

function makeTorvi(env: VantorEnv): TorviConfig {
  const site = APP_HOST_CONFIG[ENVIRONMENTS[env]].TORVI_URL;
  const shop = (entry: string): LinkPair => ({
    en: `${site}/shop?utm_source=${entry}`,
    zh: `${site}/shop/zh-cn?utm_source=${entry}`,
  });
  const article = (locale: string) => `${getTorviHelpHost()}/hc/${locale}/articles/360001000001`;
  return {
    pairWalletLinks: shop('velmora-pair-wallet'),
    manageWalletLinks: shop('velmora-manage-wallet'),
    selectWalletLinks:
      env === 'staging' ? { en: article('en-us'), zh: article('zh-cn') } : shop('velmora-select-wallet'),
    pairWalletTutorial: {
      en: `${site}/get-started?locale=en-us`,
      zh: `${site}/get-started?locale=zh-cn`,
    },
  };
}

/** The domains of the environment's own sites alone: what counts as one may see the user's login. */
function makeDomainsWhitelist(env: VantorEnv): DomainsWhitelist {
  const config = APP_HOST_CONFIG[ENVIRONMENTS[env]];
  const sites = [
    config.SITES_URL,
    config.ONBOARD_URL,
    config.SUPPORT_URL,
    config.TOKEN_PROFILE_URL,
    config.KELMAR_URL,
    config.TORVI_URL,
    config.FEE_DAPP_URL,
    config.requestHost.fragments,
  ];
  const domains = [DOMAINS.main.ident, EXCHANGE_DOMAIN, ...sites.map(getRootDomainFromUrl)];
  return { VELMORA_ROOT_DOMAINS: [...new Set(domains)] };
}

function makeTerms(env: VantorEnv): TermsMetadata[] {
  const tos = `${WEBSITE}/tos`;
  if (env === 'development') {
    return [
      term(VELMORA_TERMS, 'en-us', '2.4.59', tos),
      term(VELMORA_TERMS, 'zh-cn', '2.4.1', tos),
      term(QUANDREL_TERMS, 'en-us', '1.0.1', tos),
    ];
  }
  const version = env === 'staging' ? '2.3.0' : '2.4.0';
  return [
    term(VELMORA_TERMS, 'en-us', version, tos),
    term(VELMORA_TERMS, 'zh-cn', version, `${tos}?locale=zh-cn`),
    term(QUANDREL_TERMS, 'en-us', '1.0.0', `${exchangeSites[env]}/tos`),
  ];
}

const makeSet = (env: VantorEnv): FallbackSet => ({
  OStaticChainTheme: chainColors,
  OStaticNetworkTheme: networkColors,
  OStaticChainBadge: chainBadges,
  OStaticNetworkBadge: networkBadges,
  OStaticChainFees: { optimism: { l1FeeScalar: 1.2 } },
  OStaticCaipFunctionBars2: functionBars,
  OStaticQuandrelConfigs: makeQuandrelConfigs(env),
  OStaticQuandrelApi: makeQuandrelApi(env),
  OStaticSettings: makeSettings(env),
  OStaticFeatureToggle: { hidden: [], zksync: true },
  OStaticCurrencies: currencies,
  OStaticTorvi: makeTorvi(env),
  OStaticDomainsWhitelist: makeDomainsWhitelist(env),
  OStaticTerms: makeTerms(env),
  OStaticTermsVelmoraEnUs: { html: toHtml(velmoraEnUs) },
  OStaticTermsVelmoraZhCn: { html: toHtml(velmoraZhCn) },
  OStaticTermsQuandrelEnUs: { html: toHtml(quandrelEnUs) },
  OStaticNameService: nameServices,
  OStaticContacts: {
    contacts:
      env === 'development'
        ? [official, forum, twitter, discord, medium, github]
        : [official, twitter, discord, forum, medium, github],
  },
  ...(env === 'development' && { OStaticCaipNetworkTheme: caipColors }),
});

const sets: Partial<Record<VantorEnv, FallbackSet>> = {};

const getSet = (env: VantorEnv) => {
  sets[env] ??= makeSet(env);
  return sets[env];
};

/** What each remote entry counts as until the service answers. */
export const staticConfigByEnv: Readonly<Record<VantorEnv, FallbackSet>> = {
  get development() {
    return getSet('development');
  },
  get staging() {
    return getSet('staging');
  },
  get production() {
    return getSet('production');
  },
};

/** Whether the device's language gets the Chinese terms. */
export const isZHTerm = (): boolean => getDefaultLocale().startsWith('zh');
function findTerms(isWanted: (terms: TermsMetadata) => boolean): TermsMetadata {
  const list = staticConfigByEnv.development.OStaticTerms;
  return (list.find(isWanted) ?? list[0]) as TermsMetadata;
}

export function getDefaultVelmoraTermMetadata(): TermsMetadata {
  const language = isZHTerm() ? 'zh' : 'en';
  return findTerms(({ name, locale }) => name === VELMORA_TERMS && locale.includes(language));
}

export const getDefaultQuandrelTermMetadata = () => findTerms(({ name }) => name === QUANDREL_TERMS);

export function getDefaultVelmoraTermsHTML(): string {
  const { OStaticTermsVelmoraZhCn, OStaticTermsVelmoraEnUs } = staticConfigByEnv.development;
  return (isZHTerm() ? OStaticTermsVelmoraZhCn : OStaticTermsVelmoraEnUs).html;
}

export const getDefaultQuandrelTermsHTML = (): string =>
  staticConfigByEnv.development.OStaticTermsQuandrelEnUs.html;
