import { APP_ID } from '@/base/buildConfig';
import { getReadableVersion, getUserAgent } from '@/base/device';
import { is } from '@/base/is';
import { toScriptSource } from '@/base/scriptSource';
import { KEYS, storage } from '@/base/storage';
import { addParams, decodeAddress } from '@/base/url';
import { syncCacheModules } from '@/native/nativeModules';
import { selectLocale } from '@/store/deviceSelectors';
import { isSelfSite } from '@/store/localData/ownSites';

const FALLBACK_AGENT =
  'Mozilla/5.0 (Linux; Android 4.1.1; Galaxy Nexus Build/JRO03C) AppleWebKit/535.19 (KHTML, like Gecko) Chrome/18.0.1025.166 Mobile Safari/535.19';

/** The languages that the user may read, best first. */
function getLanguages(): string[] {
  const locale = selectLocale();
  return [
    locale,
    locale.split('-')[0] ?? '',
    ...(locale.startsWith('en') ? [] : ['en-US', 'en']),
    ...(locale.startsWith('zh') ? [] : ['zh-CN', 'zh']),
  ];
}

/** The headers with which a page is loaded. The first load after the web cache was cleared goes past all caches. */
export async function getHeaders(): Promise<Record<string, string>> {
  const languages = [...getLanguages(), '*'].map((language, index) =>
    index === 0 ? language : `${language};q=${(1 - index / 10).toFixed(1)}`,
  );
  const isCacheCleared = Boolean(await storage.getItem(KEYS.WEBVIEW_CACHE_CLEAR_NEXT));
  if (isCacheCleared) await storage.removeItem(KEYS.WEBVIEW_CACHE_CLEAR_NEXT);
  return {
    'accept-language': languages.join(','),
    'X-APP-ID': APP_ID,
    'X-CLIENT-VERSION': getUserAgent(),
    ...(isCacheCleared && { 'Cache-Control': 'no-store' }),
  };
}

const FILE = /\.(pdf|apk|text|img)$/i;

/** The address to load for the one that was asked for. */
export function getUrlWithAdditionalParams(address: string, addLocale = false): string {
  const url = decodeAddress(address);
  if (FILE.test(url)) return url;
  const needsLocale = addLocale || isSelfSite(url);
  return addParams({
    url,
    params: { ...(needsLocale && { locale: selectLocale() }), utm_source: 'velmora' },
  });
}

/** The web view's user agent. */
function getDeviceUserAgentSync(): string {
  const own = ` Velmora/${getReadableVersion()}`;
  const agent = syncCacheModules.getDevicesAgent();
  if (!agent) return FALLBACK_AGENT + own;
  return agent + (is.iOS() && !/safari/i.test(agent) ? ' Safari/604.1' : '') + own;
}

/**
 * How the web view names itself to pages. Android tells the app only the agent of its HTTP client, which pages take for
 * no browser: there the view adds the app to its own.
 */
export const getAgentProps = () =>
  is.android()
    ? { applicationNameForUserAgent: `Velmora/${getReadableVersion()}` }
    : { userAgent: getDeviceUserAgentSync() };

/** Has a page see the app's language as the browser's. */
export function makeNavigatorLanguageScript(): string {
  const languages = getLanguages();
  return `;(function(){try{
    var languages=${toScriptSource(languages)};
    var define=function(name,value){
      Object.defineProperty(navigator,name,{get:function(){return value;},configurable:true});
    };
    define('language',languages[0]);define('userLanguage',languages[0]);define('languages',languages);
  }catch(error){console.warn(error);}})();`;
}
