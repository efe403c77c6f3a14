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
  function makeInjected() {
    return {
      accounts: {
        get: function () { return sdk.callPromisifyAPI('polkadot.getAccounts'); },
        subscribe: function () { return doNothing; }
      },
      metadata: { get: doNothing, provide: doNothing },
      provider: makeProvider(),
      signer: {
        signPayload: function (payload) {
          var id = ++requests;
          return sdk.callPromisifyAPI('polkadot.signPayload', payload).then(function (signature) {
            return { signature: signature, id: id };
          });
        },
        signRaw: doNothing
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
