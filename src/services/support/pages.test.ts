/*
 * Checks where each support function leads: to a page, an alert or the chat. Navigation, alerts
 * and chat are replaced by recorders that write to `app`, while the locale comes from a real
 * store, so the language in an address follows from the locale a test dispatches.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { showEnglish } from '@/i18n/testTexts';
import { t } from '@/i18n/translate';
import * as pages from '@/services/support/pages';
import { setLocale } from '@/store/deviceActions';
import { dispatch } from '@/store/storeAccessor';

const app = vi.hoisted(() => ({
  opened: [] as unknown[],
  alerts: [] as unknown[],
  chat: [] as unknown[],
  hasChat: true,
}));

vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigate: (target: object) => app.opened.push(target) },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: (...texts: string[]) => app.alerts.push(texts) }));
vi.mock('@/services/http/hosts', () => ({
  getSupportHost: () => 'https://help',
  getTokenProfileHost: () => 'https://tokens',
}));
vi.mock('@/platform/settings', () => ({
  // Help hosts and chat widgets answer with the name of their setting, so an expected address such
  // as "TORVI_HELP_HOST/hc/…" shows which setting was read.
  setting: (name: string, fallback: string) => (/HELP_HOST|SUPPORT_CHAT/.test(name) ? name : fallback),
}));
vi.mock('@/platform/supportChat', () => ({
  Beacon: {
    isSetUp: () => app.hasChat,
    init: (id: string) => app.chat.push(id),
    open: () => app.chat.push('open'),
    // Of the user's portrait just the address is kept, as the other fields describe the device.
    identify: (fields: Record<string, string>) => app.chat.push(fields['Wallet-Address']),
  },
}));

showEnglish();
beforeEach(() => {
  // The fields are replaced on the same object, because the mocks hold on to `app` itself.
  Object.assign(app, { opened: [], alerts: [], chat: [], hasChat: true });
  startStore();
  dispatch(setLocale('en-US'));
});

const page = (url: string, title: string, params = {}) => ({
  screen: 'DappView',
  passProps: { url, title, ...params },
});

// Both Chinese locales share one help language, and German gets the English pages.
it.each([
  ['zh-Hant-HK', 'zh-cn'],
  ['zh-CN', 'zh-cn'],
  ['de-DE', 'en-us'],
])('help pages for the locale %s are in %s', (locale, language) => {
  dispatch(setLocale(locale));
  pages.toHelpCenter('', '1');
  pages.toHelpCenter('How', '1');
  pages.toQuandrelHelpCenter(undefined, '2');
  pages.toTorviHelpCenter('', '3');
  pages.toHelpSection('4');
  pages.toHelpCategories('5', '');
  // An empty title gives way to the help centre's name, except in `toHelpCategories`, where it
  // stays empty.
  expect(app.opened).toEqual([
    page(`https://help/hc/${language}/articles/1`, t('help_center')),
    page(`https://help/hc/${language}/articles/1`, 'How'),
    page(`EXCHANGE_HELP_HOST/hc/${language}/articles/2`, t('help_center')),
    page(`TORVI_HELP_HOST/hc/${language}/articles/3`, t('help_center')),
    page(`https://help/hc/${language}/sections/4`, t('help_center')),
    page(`https://help/hc/${language}/categories/5`, ''),
  ]);
  expect(pages.getTokenOfficialUrl('https://a.b')).toBe(`https://a.b?locale=${language}`);
});

const explorer = { name: 'Tronscan', url: 'https://tron', standard: 'NONE' } as const;
const token = { chainType: 'ETHEREUM', chainId: 56, symbol: 'BNB', address: '0x', isMain: false } as const;
const tron = { ...token, chainType: 'TRON', chainId: 1 } as const;

// The symbol is encoded as URL-safe base64 without padding. The bytes of "ü?>" give "w7w_Pg",
// where plain base64 would give "w7w/Pg==", with characters that have a meaning in an address. On
// TRON the address decides: "_" is the main coin, a number is a TRC10 token, and an address
// starting with T is a TRC20 token.
it.each([
  [{ ...token, isMain: true }, 'https://tokens/token/ETHEREUM?symbol=Qk5C&chainType=ETHEREUM&chainId=56'],
  [
    { ...token, address: '0xAb', symbol: 'ü?>' },
    'https://tokens/token/0xAb?symbol=w7w_Pg&chainType=ETHEREUM&chainId=56',
  ],
  [{ ...tron, address: '_' }, 'https://tokens/token/tron'],
  [{ ...tron, address: '1002000' }, 'https://tron/#/token/1002000'],
  [
    { ...tron, address: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t' },
    'https://tron/#/token20/TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
  ],
])('opens the profile of %j', (asset, url) => {
  expect(pages.goTokenProfile(asset, { blockExplorers: [explorer] })).toBe(true);
  expect(app.opened).toEqual([page(url, asset.symbol, { addLocaleParams: true })]);
});

it('tells when a token has no profile, and warns of a risky one', () => {
  // No explorer in the first call and an address of no known kind in the second both give an empty
  // address, which ends in the alert.
  pages.goTokenProfile({ ...tron, address: '1002000' }, { blockExplorers: [] });
  pages.goTokenProfile({ ...tron, address: 'unknown' }, { blockExplorers: [explorer] });
  expect(app.alerts).toEqual([
    ['', 'coming soon!'],
    ['', 'coming soon!'],
  ]);
  expect(app.opened).toEqual([]);

  // The risk is looked at before the network, so null does no harm here.
  expect(pages.goTokenProfile({ ...token, risk: 1 }, null)).toBe(false);
  expect(app.opened).toEqual([page('https://help/hc/en-us/articles/360039457914', t('help_center'))]);
});

it('opens the support chat of the product in the language of the user, or the form where there is none', () => {
  pages.toFeedback();
  dispatch(setLocale('zh-CN'));
  pages.toFeedback({ isQuandrel: true, currentAddress: '0x1' });
  // The product and the locale pick the widget together, and a call without an address identifies
  // the user with an empty one.
  expect(app.chat).toEqual(['SUPPORT_CHAT_APP_EN', 'open', '', 'SUPPORT_CHAT_EXCHANGE_ZH', 'open', '0x1']);

  // Without a chat none of its methods may be called, and the form opens instead.
  Object.assign(app, { chat: [], hasChat: false });
  pages.toFeedback({ isQuandrel: true });
  expect([app.chat, app.opened]).toEqual([[], [{ screen: 'Feedback' }]]);
});
