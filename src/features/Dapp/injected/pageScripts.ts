import { PAGE_WINDOW } from '@/platform/pageFrame';
import { DerivedMode, getEosPublicKey } from '@/store/wallets/sources';
import { selectIdentityEosWallet } from '@/store/wallets/walletSelectors';
import { guardLibrary, makePiece, onceLoaded, onceRead, onlyAt } from './page';

/** Tells the app where a page of one document goes: Android's web view doesn't. */
export const historyHookScript = makePiece(`
  function report(api) {
    setTimeout(function () {
      sdk.callAPI('private.historyChange', { url: location.href, title: document.title, api: api });
    }, 20);
  }
  ['pushState', 'replaceState'].forEach(function (name) {
    var change = history[name];
    history[name] = function () {
      var result = change.apply(history, arguments);
      report(name);
      return result;
    };
  });
  window.addEventListener('popstate', function () { report('popState'); });`);

/** Names the app and the device to the maker's own sites. */
export const makeAgentScript = (host: string, userAgent: string, deviceToken: string): string =>
  makePiece(`
  var identity = ${onlyAt(host, { userAgent, deviceToken })};
  if (!identity) return;
  window.VelmoraAgent = sdk.agent = identity.userAgent;
  sdk.deviceToken = identity.deviceToken;`);

export interface EosAccounts {
  accountName: string;
  provider: string;
  chainId: number | string;
}

/** Names the user's account to the sites that manage its resources. */
export const makeEosAccountScript = (host: string, accounts: EosAccounts): string =>
  makePiece(`
  var accounts = ${onlyAt(host, accounts)};
  if (!accounts) return;
  sdk.eosAccountName = accounts.accountName;
  sdk.eosProvider = accounts.provider;
  sdk.eosChainId = accounts.chainId;`);

/** Fills in the owner's key where an EOS account is registered. */
export function makeEosKeyFillScript(host: string): string {
  const [wallet] = [selectIdentityEosWallet()].flat();
  const key = (wallet && getEosPublicKey(wallet, 'owner', DerivedMode.PATH_DIRECTLY)) || '';
  return makePiece(`
  var key = ${onlyAt(host, key)};
  ${onceRead(`function () {
    var video = document.querySelector('.video-wrapper');
    if (video) video.remove();
  }`)}
  ${onceLoaded(`function () {
    var field = document.querySelector('input#publicKey');
    if (!field || !key) return;
    field.value = key;
    if (window.$) window.$(field).trigger('change');
  }`)}`);
}

/** Stops the service workers of the page, which would answer for it without the app's scripts. */
export const afterLoadScript = `;(function () {
  var workers;
  // A sandboxed page has none, and may not even look.
  try { workers = navigator.serviceWorker; } catch (error) {}
  if (!workers) return;
  workers.getRegistrations().then(function (registrations) {
    registrations.forEach(function (registration) { registration.unregister(); });
  }).catch(function (error) { console.warn(error); });
})();`;

/** Opens a console in the page itself, for those who look for its faults on a phone. */
export const makeDebugConsoleScript = (library: string): string =>
  guardLibrary(`if(window===${PAGE_WINDOW}){${library}\n;window.eruda.init();}`);
