/*
 * Builds the addresses of help pages and token profiles and opens them in the app's web view, and
 * leads users to the support chat or the feedback form. The help functions differ in host, kind of
 * page and treatment of an empty title, but share `getHelpUrl` and `toPostView`. The language is
 * read from the store at each call, so a changed locale takes effect at once. `goTokenProfile`
 * chooses between the risk article, a profile page and an alert.
 */
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { base64urlnopad } from '@scure/base';
import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { isTron } from '@/base/chainTypes';
import { getQuandrelHelpHost, getTorviHelpHost } from '@/base/supportHosts';
import { getSupportLocale } from '@/base/url';
import { isValidURL } from '@/base/validators';
import { t } from '@/i18n/translate';
import { setting } from '@/platform/settings';
import { Beacon } from '@/platform/supportChat';
import { getSupportHost, getTokenProfileHost } from '@/services/http/hosts';
import { getUserPortrait } from '@/services/support/tickets';
import { selectLocale } from '@/store/deviceSelectors';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';
import { getExplorer } from '@/store/networks/explorers';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { RouteParams } from '@/ui/navigation/navTarget';

type Title = string | null | undefined;

const RISK_ARTICLE = '360039457914';

/**
 * The settings are read once, when the module loads. The inner keys have to match what
 * `getSupportLocale` returns, since `toFeedback` looks the widget up by it.
 */
const chatWidgets = {
  app: { 'zh-cn': setting('SUPPORT_CHAT_APP_ZH', ''), 'en-us': setting('SUPPORT_CHAT_APP_EN', '') },
  exchange: {
    'zh-cn': setting('SUPPORT_CHAT_EXCHANGE_ZH', ''),
    'en-us': setting('SUPPORT_CHAT_EXCHANGE_EN', ''),
  },
};

const getLanguage = () => getSupportLocale(selectLocale());

const getHelpUrl = (host: string, id: string, type = 'articles') =>
  `${host}/hc/${getLanguage()}/${type}/${id}`;

/** Opens a web page inside the app. */
export function toPostView(url: string, title: string, params: Partial<RouteParams['DappView']> = {}): void {
  // The address and the title come last, so `params` cannot replace them.
  NavigationService.navigate({ screen: 'DappView', passProps: { ...params, url, title } });
}

export const toDappView = toPostView;

/**
 * With `||` an empty title is replaced as well as a missing one; `goTokenProfile` counts on that
 * when it passes ''.
 */
const toHelpPage = (url: string, title: Title) => toPostView(url, title || t('help_center'));

// Help centres

export const getHelpCenterUrl = (articleId: string): string => getHelpUrl(getSupportHost(), articleId);
export const getQuandrelHelpCenterUrl = (id: string, type?: 'articles' | 'categories'): string =>
  getHelpUrl(getQuandrelHelpHost(), id, type);

/** Without a title of its own, a help page bears the help centre's name. */
export const toHelpCenter = (title: Title, articleId: string): void =>
  toHelpPage(getHelpCenterUrl(articleId), title);
export const toQuandrelHelpCenter = (title: Title, articleId: string): void =>
  toHelpPage(getQuandrelHelpCenterUrl(articleId), title);
export const toTorviHelpCenter = (title: Title, articleId: string): void =>
  toHelpPage(getHelpUrl(getTorviHelpHost(), articleId), title);

/** Here an empty title stays empty. */
export const toHelpCenterByType = (id: string, type: 'sections' | 'categories', title?: Title): void =>
  toPostView(getHelpUrl(getSupportHost(), id, type), title ?? t('help_center'));
export const toHelpSection = (id: string, title?: Title): void => toHelpCenterByType(id, 'sections', title);
export const toHelpCategories = (id: string, title?: Title): void =>
  toHelpCenterByType(id, 'categories', title);

/** A page of the official website in the user's language. */
export const getTokenOfficialUrl = (url: string): string => `${url}?locale=${getLanguage()}`;

// Token profiles

type ProfileToken = Pick<
  AssetTokenRecord,
  'isMain' | 'risk' | 'chainType' | 'address' | 'chainId' | 'symbol'
>;
type ProfileNetwork = Partial<Pick<NetworkRecord, 'blockExplorers'>> | null | undefined;

/**
 * An empty result means that there is no page to show; `goTokenProfile` answers it with an alert.
 */
function getTronProfileUrl(address: string, network: ProfileNetwork): string {
  const type = getAssetType(address);
  // The main coin's page is not on the explorer, so it is settled first and works without a
  // network.
  if (type === AssetType.TRX) return `${getTokenProfileHost()}/token/tron`;
  const explorer = getExplorer(network?.blockExplorers)?.url;
  // The kind is compared with undefined and not tested for truth, so a kind with the value 0 would
  // still count.
  if (!explorer || type === undefined) return '';
  // The TRC10 token 1002000 leads to "/#/token/1002000", while a TRC20 contract goes under
  // "/#/token20/".
  return `${explorer}/#/${type === AssetType.TRC10 ? 'token' : 'token20'}/${address}`;
}

function getProfileUrl({ isMain, chainType, address, chainId, symbol }: ProfileToken): string {
  // A main coin is looked up by its chain type. BNB on chain 56 of type ETHEREUM gives
  // "/token/ETHEREUM?symbol=Qk5C&chainType=ETHEREUM&chainId=56".
  const key = isMain ? chainType : address;
  // A symbol may hold any characters, such as "?" or "&". The URL-safe alphabet without padding
  // lets it stand in the query with no further escaping.
  const encodedSymbol = base64urlnopad.encode(utf8ToBytes(symbol));
  return `${getTokenProfileHost()}/token/${key}?symbol=${encodedSymbol}&chainType=${chainType}&chainId=${chainId}`;
}

/** Opens the page about a token; false when the article about risky tokens was opened in its place. */
export function goTokenProfile(token: ProfileToken, network: ProfileNetwork): boolean {
  // This comes before any address is built, so a token marked as risky does not reach its profile
  // from here.
  if (token.risk) {
    toHelpCenter('', RISK_ARTICLE);
    return false;
  }
  const url = isTron(token.chainType) ? getTronProfileUrl(token.address, network) : getProfileUrl(token);
  if (isValidURL(url)) toPostView(url, token.symbol, { addLocaleParams: true });
  else showAlert('', 'coming soon!');
  // True also covers the case where just the alert was shown; false is kept for the risk article.
  return true;
}

// Support

/**
 * Opens the support chat of the app, or that of the exchange, and tells it who asks. Without a chat the user
 * writes to the help desk.
 */
export function toFeedback({ isQuandrel = false, currentAddress = '' } = {}): void {
  // Asked first, because the calls below need a chat that is set up.
  if (!Beacon.isSetUp()) {
    NavigationService.navigate({ screen: 'Feedback' });
    return;
  }
  // A Chinese user who comes from the exchange gets the widget of SUPPORT_CHAT_EXCHANGE_ZH.
  Beacon.init(chatWidgets[isQuandrel ? 'exchange' : 'app'][getLanguage()]);
  Beacon.open();
  Beacon.identify(getUserPortrait(currentAddress));
}
