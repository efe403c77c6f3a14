import { isTron } from '@/base/chainTypes';
import { toScriptSource } from '@/base/scriptSource';
import { getTronAccounts } from '@/features/Dapp/flows/accounts';
import type { WalletRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { makePiece } from './page';

const makeProvider = (account: string, url: string) => `
  if (window.__CorrinTronSDKInjected) return;
  window.__CorrinTronSDKInjected = true;
  if (!window.TronWeb) return;
  var account = ${account};
  var url = ${url};
  var tronWeb = new window.TronWeb(url, url, url);
  tronWeb.installed = tronWeb.ready = tronWeb.loggedIn = true;
  tronWeb.defaultAddress = { hex: tronWeb.address.toHex(account), base58: account };
  function isFunction(value) { return typeof value === 'function'; }
  /** A callback may stand in any place after the first. */
  function answerIn(values, answer) {
    var callback = Array.prototype.slice.call(values, 1).filter(isFunction)[0];
    if (!callback) return answer;
    answer.then(function (result) { callback(null, result); }, function (error) { callback(error); });
  }
  function sign(tx, useTronHeader) {
    if (!tx) return Promise.reject('Invalid transaction provided');
    var apiName = typeof tx === 'string' ? 'tron.signMessage' : 'tron.signTransaction';
    var usesHeader = typeof useTronHeader === 'boolean' ? useTronHeader : true;
    return sdk.callPromisifyAPI(apiName, { tx: tx, from: account, useTronHeader: usesHeader });
  }
  tronWeb.trx.sign = function (tx, privateKey, useTronHeader) {
    return answerIn(arguments, sign(tx, useTronHeader));
  };
  ['signMessageV2', 'multiSign'].forEach(function (name) {
    tronWeb.trx[name] = function () {
      return answerIn(arguments, Promise.reject(new Error(name + ' is not supported')));
    };
  });
  window.tronWeb = tronWeb;`;

/** `tronWeb` for a Tron wallet: it reads from the node itself and signs through the app. */
export function makeTronProviderScript(wallet: WalletRecord): string {
  const [account] = isTron(wallet.chainType) ? getTronAccounts(wallet.address) : [];
  if (!account) return '';
  const url = getSelectedRpcUrl(selectNetworkByWallet(wallet)) ?? '';
  return makePiece(makeProvider(toScriptSource(account), toScriptSource(url)));
}
