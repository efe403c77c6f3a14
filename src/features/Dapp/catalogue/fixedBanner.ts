import { APP_HOST_CONFIG } from '@/base/buildConfig';
import type { DappBanner } from '@/store/localData/dappStates';
import { iconUrl } from '@/store/remoteConfig/website';

const makeBanner = (language: string, locale: string): DappBanner => ({
  id: 0,
  title: '',
  logo: iconUrl(`dapp-browser-fixed-banner-${language}.png`),
  url: `${APP_HOST_CONFIG.PRODUCTION.SUPPORT_URL}/hc/${locale}/articles/4405822971033`,
});

/** What stands in for the served banners while the App Store looks at a version. */
export const FIXED_BANNERS = { ZH_CN: makeBanner('zh', 'zh-cn'), EN_US: makeBanner('en', 'en-us') };

export const getFixedBanner = (locale?: string | null): DappBanner =>
  FIXED_BANNERS[/zh/i.test(locale ?? '') ? 'ZH_CN' : 'EN_US'];
