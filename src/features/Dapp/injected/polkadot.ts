import { makePiece } from './page';

const EXTENSION = `
  var requests = 0;
  function doNothing() {}
  function makeProvider() {
    return {
      isConnected: function () { return true; },
      hasSubscriptions: function () { return true; },
      clone: makeProvider,
      disconnect: doNothing,
      listProviders: doNothing,
      on: doNothing,
      send: doNothing,
      startProvider: doNothing,
      unsubscribe: doNothing,
      subscribe: function (type, method, params, callback) {
        return this.send(method, params, { callback: callback, type: type });
      }
    };
  }
  function getAccounts() { return sdk.callPromisifyAPI('polkadot.getAccounts'); }
  function subscribe(callback) {
    var isOver = false;
    function tell(accounts) { if (!isOver) callback(accounts); }
    getAccounts().then(tell, function () { tell([]); });
    return function () { isOver = true; };
  }
  // Pages see by what is missing what the wallet can't do.
  function makeInjected() {
    return {
      accounts: { get: getAccounts, subscribe: subscribe },
      metadata: { get: doNothing, provide: doNothing },
      provider: makeProvider(),
      signer: {
        signPayload: function (payload) {
          var id = ++requests;
          return sdk.callPromisifyAPI('polkadot.signPayload', payload).then(function (signature) {
            return { signature: signature, id: id };
          });
        }
      }
    };
  }
  window.injectedWeb3 = window.injectedWeb3 || {};
  window.injectedWeb3['polkadot-js'] = {
    enable: function () { return Promise.resolve(makeInjected()); },
    version: '0.30.1'
  };`;

/** The entry under which Polkadot and Kusama pages look for a wallet. */
export const makePolkadotScript = (): string => makePiece(EXTENSION);
