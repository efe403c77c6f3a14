import { getScatterIdentity } from '@/features/Dapp/flows/accounts';
import { selectIsApproved } from '@/store/dapps/dappSelectors';
import type { NetworkRecord } from '@/store/models/types';
import { makePiece, onceRead, onlyAt } from './page';

const makeScatter = (identity: string) => `
  function toScheme(network) {
    return network.protocol || (String(network.port) === '443' ? 'https' : 'http');
  }

  function makeSignatureProvider(chainId, getEos) {
    return {
      getAvailableKeys: function () { return sdk.callPromisifyAPI('eos.getPublicKeys'); },
      sign: function (signargs) {
        var eos = getEos();
        var structs = eos && eos.fc && eos.fc.structs;
        var reader = structs && structs.transaction;
        var txObject = signargs.transaction && reader ? reader.fromObject(signargs.transaction) : {};
        var request = { signargs: signargs, txObject: txObject, chainId: chainId };
        return sdk.callPromisifyAPI('eos.signTransaction', request).then(function (answer) {
          if (!answer || !answer.serializedTransaction) return answer;
          return {
            serializedTransaction: Object.keys(answer.serializedTransaction).map(function (key) {
              return answer.serializedTransaction[key];
            }),
            signatures: answer.signatures
          };
        });
      }
    };
  }

  function announce() {
    try {
      document.dispatchEvent(new CustomEvent('scatterLoaded'));
    } catch (error) {}
  }

  // The later object knows what the page has learnt through the earlier one.
  var known = ${identity};

  function install() {
    var scatter = {
      name: 'Velmora',
      get identity() { return known; },
      set identity(identity) { known = identity; },
      isExtension: true,
      isConnected: function () { return true; },
      connect: function () { return Promise.resolve(true); },
      disconnect: function () { return Promise.resolve(true); },
      suggestNetwork: function () { return sdk.callPromisifyAPI('eos.suggestNetwork'); },
      getIdentity: function (requiredFields) {
        return sdk.callPromisifyAPI('eos.getIdentity', requiredFields).then(function (identity) {
          scatter.identity = identity;
          return identity;
        });
      },
      useIdentity: function (identity) { scatter.identity = identity; },
      getPublicKey: function () {
        return sdk.callPromisifyAPI('eos.getPublicKeys').then(function (keys) { return keys[0]; });
      },
      getArbitrarySignature: function (publicKey, data, whatfor, isHash) {
        var request = { publicKey: publicKey, data: data, whatfor: whatfor, isHash: isHash };
        return sdk.callPromisifyAPI('eos.getArbitrarySignature', request);
      },
      forgetIdentity: function () {
        scatter.identity = null;
        return sdk.callPromisifyAPI('eos.forgetIdentity');
      },
      getIdentityFromPermissions: function () { return Promise.resolve(scatter.identity); },
      authenticate: function () { return Promise.reject(new Error('authenticate not support')); },
      eos: function (network, Eos, options) {
        var given = options || {};
        var chainId = given.chainId || network.chainId;
        var endpoint = toScheme(network) + '://' + network.host + (network.port ? ':' + network.port : '');
        var eos;
        var signatureProvider = makeSignatureProvider(chainId, function () { return eos; });
        eos = new Eos({
          httpEndpoint: given.httpEndpoint || network.httpEndpoint || endpoint,
          authorityProvider: null,
          chainId: chainId,
          expireInSeconds: given.expireInSeconds || 60,
          textEncoder: null,
          textDecoder: null,
          sign: true,
          signatureProvider: signatureProvider,
          rpc: given.rpc,
          signProvider: signatureProvider.sign
        });
        return eos;
      },
      eosHook: function (network) {
        return makeSignatureProvider(network.chainId, function () {}).sign;
      }
    };
    scatter.login = scatter.getIdentity;
    scatter.logout = scatter.forgetIdentity;
    scatter.checkLogin = scatter.getIdentityFromPermissions;
    window.scatter = scatter;
  }

  install();
  ${onceRead(`function () {
    announce();
    if (!window.MutationObserver) return;
    try {
      var observer = new MutationObserver(function () {
        if (window.Scatter) observer.disconnect();
        else announce();
      });
      observer.observe(document.head, { childList: true });
    } catch (error) {}
  }`)}
  // Pages overwrite the object while they start.
  setTimeout(install, 3000);`;

/** `scatter`, through which EOS pages ask. It knows the user from the start where the host may see the address. */
export function makeScatterScript(host: string, address: string, network: NetworkRecord): string {
  const identity = selectIsApproved(host) ? getScatterIdentity(address, network) : null;
  return makePiece(makeScatter(onlyAt(host, identity)));
}
