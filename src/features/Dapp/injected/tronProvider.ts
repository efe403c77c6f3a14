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
  tronWeb.trx.sign = function sign(tx, privateKey, useTronHeader, callback) {
    var usesHeader = typeof useTronHeader === 'boolean' ? useTronHeader : true;
    var answer = typeof useTronHeader === 'function' ? useTronHeader : callback;
    if (!answer) {
      return new Promise(function (resolve, reject) {
        sign(tx, privateKey, usesHeader, function (error, result) { error ? reject(error) : resolve(result); });
      });
    }
    if (!tx) return answer('Invalid transaction provided');
    var apiName = typeof tx === 'string' ? 'tron.signMessage' : 'tron.signTransaction';
    sdk.callPromisifyAPI(apiName, { tx: tx, from: account, useTronHeader: usesHeader }).then(
      function (result) { answer(null, result); },
      function (error) { answer(error); }
    );
  };
  window.tronWeb = tronWeb;`;

/** `tronWeb` for a Tron wallet: it reads from the node itself and signs through the app. */
export function makeTronProviderScript(wallet: WalletRecord): string {
  const [account] = isTron(wallet.chainType) ? getTronAccounts(wallet.address) : [];
  if (!account) return '';
  const url = getSelectedRpcUrl(selectNetworkByWallet(wallet)) ?? '';
  return makePiece(makeProvider(toScriptSource(account), toScriptSource(url)));
}
