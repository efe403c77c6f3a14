import { APP_ID } from '@/base/buildConfig';
import { isSafeChainId, parseChainIdToHex, parseChainIdToNum } from '@/base/caip2';
import { toScriptSource } from '@/base/scriptSource';
import { getEthereumAccounts } from '@/features/Dapp/flows/accounts';
import { selectIsApproved } from '@/store/dapps/dappSelectors';
import { SIGN_LETTER, SIGN_SIZE, signGround } from '@/ui/icon/sign';
import { makePiece, onlyAt } from './page';

interface PageValues {
  /** As an expression. */
  accounts: string;
  netVersion: number | string;
  chainId: string;
}

const HINT =
  'you should call ethereum.enable() first to access web3.eth.defaultAccount and web3.eth.accounts';

const SIGN = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIGN_SIZE} ${SIGN_SIZE}">${signGround(16)}${SIGN_LETTER}</svg>`;

/** How pages tell this wallet from others, as EIP-6963 has it. */
const IDENTITY = {
  uuid: '6f0c1d6e-5f0b-4d0a-9a39-2f6f3f1c7b52',
  name: 'Velmora',
  // Pages put it between the brackets of a style's url().
  icon: `data:image/svg+xml,${encodeURIComponent(SIGN).replaceAll('(', '%28').replaceAll(')', '%29')}`,
  rdns: APP_ID,
};

const makeProvider = ({ accounts, netVersion, chainId }: PageValues) => `
  if (window.__CorrinSDKInjected) return;
  var accounts = ${accounts};
  var isHintShown = false;

  function fail(message, code) {
    var error = new Error(message);
    if (code) error.code = code;
    return error;
  }
  function remindToEnable() {
    if (isHintShown) return;
    isHintShown = true;
    sdk.callAPI('native.toastInfo', '${HINT}');
  }

  function VelmoraProvider() {
    window.VelmoraEventEmitter.call(this);
    this.networkVersion = ${toScriptSource(netVersion)};
    this.chainId = ${toScriptSource(chainId)};
    this.selectedAddress = accounts[0];
    this.isVelmora = true;
    this.isMetaMask = true;
    this._isConnected = true;
    this._nextJsonrpcId = 10000;
    this._connect();
  }
  VelmoraProvider.super_ = window.VelmoraEventEmitter;
  VelmoraProvider.prototype = Object.create(window.VelmoraEventEmitter.prototype, {
    constructor: { value: VelmoraProvider, writable: true, configurable: true }
  });

  function followChain(method, params) {
    var chainId = params && params[0] && params[0].chainId;
    if (method === 'wallet_switchEthereumChain') return provider._chainChanged(chainId);
    // The user may have added the network and stayed on the old one.
    return ask('eth_chainId').then(
      function (current) {
        if (isNaN(Number(current)) || Number(current) === Number(chainId)) provider._chainChanged(chainId);
      },
      function () { provider._chainChanged(chainId); }
    );
  }

  // By these, pages look whether they are connected, and some look again and again.
  function isLookup(method) { return method === 'eth_accounts' || method === 'personal_listAccounts'; }

  // All who ask while the user is asked share the answer, and a refusal stays until the user connects, or the page loads anew.
  function lookUp(request) {
    if (sdk.accountLookup) return sdk.accountLookup;
    if (sdk.addressAccessDenied) return Promise.resolve([]);
    sdk.accountLookup = post(request).then(
      function (answer) {
        sdk.accountLookup = undefined;
        return answer;
      },
      function () { return []; }
    );
    return sdk.accountLookup;
  }

  function ask(method, params) {
    var request = { jsonrpc: '2.0', id: provider._nextJsonrpcId++, method: method, params: params };
    if (method === 'eth_requestAccounts') return provider.enable();
    if (method === 'eth_subscribe') return Promise.reject(fail('eth_subscribe is not supported', 4200));
    return isLookup(method) ? lookUp(request) : post(request);
  }

  function post(request) {
    var method = request.method;
    return sdk.callPromisifyAPI('ethereum.sendAsync', request).then(function (answer) {
      var isNodeAnswer = Boolean(answer && answer.jsonrpc);
      if (isNodeAnswer && answer.error) {
        var error = fail(answer.error.message, answer.error.code);
        error.data = answer.error.data;
        throw error;
      }
      var isNotice = answer && !answer.id && /_subscription/.test(answer.method);
      if (isNotice) provider._emitNotification(answer.params);
      var hasResult = isNodeAnswer && Object.prototype.hasOwnProperty.call(answer, 'result');
      var result = hasResult ? answer.result : answer;
      var changesChain = method === 'wallet_addEthereumChain' || method === 'wallet_switchEthereumChain';
      return changesChain
        ? Promise.resolve(followChain(method, request.params)).then(function () { return result; })
        : result;
    });
  }

  function answerAtOnce(request) {
    switch (request.method) {
      case 'net_version':
        return provider.networkVersion;
      case 'eth_chainId':
        return provider.chainId;
      case 'eth_accounts':
        if (accounts.length === 0) remindToEnable();
        return accounts;
      case 'eth_coinbase':
        return accounts[0];
      case 'eth_uninstallFilter':
        ask(request.method, request.params).catch(function () {});
        return true;
    }
  }
  var answeredAtOnce = ['net_version', 'eth_chainId', 'eth_accounts', 'eth_coinbase', 'eth_uninstallFilter'];

  // After a "no" the page may ask again once the user has touched it.
  var isTouched = false;
  ['pointerdown', 'keydown', 'click'].forEach(function (name) {
    window.addEventListener(name, function (event) { isTouched = isTouched || event.isTrusted; }, true);
  });

  // There is one provider, and pages call its methods apart from it.
  Object.assign(VelmoraProvider.prototype, {
    request: function (request) { return ask(request.method, request.params); },
    enable: function (params) {
      if (sdk.addressAccessDenied && !isTouched) return Promise.reject(fail('user_canceled', 4001));
      return sdk.callPromisifyAPI('ethereum.enable', params).then(
        function (answer) {
          sdk.addressAccessDenied = false;
          accounts = answer;
          provider.selectedAddress = accounts[0];
          sdk.accountLookup = undefined;
          return answer;
        },
        function (error) {
          sdk.addressAccessDenied = true;
          isTouched = false;
          throw error;
        }
      );
    },
    send: function (first, second) {
      if (!first) return new Error('method is null');
      if (typeof first === 'string') return ask(first, second);
      if (typeof first !== 'object' || typeof first.method !== 'string') return undefined;
      if (typeof second === 'function') return provider.sendAsync(first, second);
      if (answeredAtOnce.indexOf(first.method) < 0) return ask(first.method, first.params);
      first.result = answerAtOnce(first);
      return first;
    },
    sendAsync: function (payload, callback) {
      var answer = typeof callback === 'function' ? callback : function () {};
      var isSilenced = sdk.addressAccessDenied && !sdk.accountLookup;
      if (isSilenced && payload && isLookup(payload.method)) {
        var refusal = fail('user_canceled', 4001);
        answer(refusal, null);
        return Promise.reject(refusal);
      }
      if (typeof payload === 'string') return ask(payload, callback);
      if (Array.isArray(payload)) {
        sdk.callPromisifyAPI('ethereum.sendAsync', payload).then(
          function (result) { answer(null, result); },
          function (error) { answer(error, null); }
        );
        return undefined;
      }
      ask(payload.method, payload.params).then(
        function (result) {
          payload.result = result;
          answer(null, payload);
        },
        function (error) { answer(error, null); }
      );
    },
    isConnected: function () { return provider._isConnected; },
    supportsSubscriptions: function () { return false; },
    _connect: function () {
      var self = this;
      self.emit('connect', { chainId: self.chainId });
      self.once('close', function () { self._connect(); });
    },
    _emitConnect: function () { this._isConnected = true; this.emit('connect'); },
    _emitClose: function (code, reason) { this._isConnected = false; this.emit('close', code, reason); },
    _emitNetworkChanged: function (networkId) { this.emit('networkChanged', networkId); },
    _emitAccountsChanged: function (list) { this.emit('accountsChanged', list); },
    _emitNotification: function (params) { this.emit('notification', params); },
    _chainChanged: function (chainId) {
      this.chainId = chainId;
      this.emit('chainChanged', chainId);
    }
  });

  var provider = new VelmoraProvider();
  window.ethereumProvider = provider;
  // A page that was there first may let nobody set it, which must not stop the scripts behind.
  Reflect.set(window, 'ethereum', provider);

  // Pages that have looked for a wallet before it was there hear of it.
  var detail = Object.freeze({ info: Object.freeze(${toScriptSource(IDENTITY)}), provider: provider });
  function announce() {
    window.dispatchEvent(new CustomEvent('eip6963:announceProvider', { detail: detail }));
  }
  window.addEventListener('eip6963:requestProvider', announce);

  // A page that was there first may have made its own, for another chain.
  if (typeof window.Web3 === 'function' && !window.web3) {
    var web3 = new window.Web3(provider);
    web3.eth.defaultAccount = accounts[0];
    web3.eth = new Proxy(web3.eth, {
      get: function (eth, name) {
        if (name === 'accounts' && eth.accounts && eth.accounts.create) return eth.accounts;
        if (name !== 'defaultAccount' && name !== 'accounts') return eth[name];
        if (accounts.length === 0) remindToEnable();
        return name === 'accounts' ? accounts : accounts[0];
      }
    });
    window.web3 = web3;
  }
  window.__CorrinSDKInjected = true;
  announce();
  window.dispatchEvent(new Event('ethereum#initialized'));`;

/** Other chains name their networks by texts that are no numbers. */
const toHexChainId = (chainId: number | string): string =>
  isSafeChainId(parseChainIdToNum(chainId)) ? parseChainIdToHex(chainId) : '0x0';

/** The Ethereum provider of pages of the host. It holds the account only where the host may see it. */
export function makeEthereumProviderScript(
  host: string,
  compatibilityMode: boolean,
  chainId: number | string,
  address: string,
): string {
  const accounts = compatibilityMode || selectIsApproved(host) ? getEthereumAccounts(address) : [];
  return makePiece(
    makeProvider({
      accounts: onlyAt(host, accounts, []),
      netVersion: chainId,
      chainId: toHexChainId(chainId),
    }),
  );
}
