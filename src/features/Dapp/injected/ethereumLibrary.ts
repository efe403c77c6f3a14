/**
 * The few calls of the classic Ethereum object that old pages make without a library of their own. Each takes a
 * callback as its last argument, or else gives a promise. Newer pages bring their own library.
 */
export const ethereumLibraryScript = `
if (!window.Web3) (function () {
  var LATEST = 'latest';
  var calls = {
    getAccounts: ['eth_accounts'],
    getBalance: ['eth_getBalance', 1, LATEST],
    getBlock: ['eth_getBlockByNumber', 1, false],
    getBlockNumber: ['eth_blockNumber'],
    getCode: ['eth_getCode', 1, LATEST],
    getGasPrice: ['eth_gasPrice'],
    getTransaction: ['eth_getTransactionByHash'],
    getTransactionCount: ['eth_getTransactionCount', 1, LATEST],
    getTransactionReceipt: ['eth_getTransactionReceipt'],
    call: ['eth_call', 1, LATEST],
    estimateGas: ['eth_estimateGas'],
    sendTransaction: ['eth_sendTransaction'],
    sign: ['eth_sign']
  };
  function Web3(provider) {
    var self = this;
    function ask(method, params, callback) {
      var answer = self.currentProvider.request({ method: method, params: params });
      if (!callback) return answer;
      answer.then(function (result) { callback(null, result); }, callback);
    }
    this.currentProvider = this.givenProvider = provider;
    this.setProvider = function (next) { self.currentProvider = next; };
    this.isConnected = function () { return true; };
    this.version = {
      getNetwork: function (callback) { return ask('net_version', [], callback); }
    };
    this.eth = { defaultAccount: undefined, givenProvider: provider };
    Object.keys(calls).forEach(function (name) {
      var call = calls[name];
      self.eth[name] = function () {
        var params = Array.prototype.slice.call(arguments);
        var callback = typeof params[params.length - 1] === 'function' ? params.pop() : undefined;
        if (call.length > 2 && params.length === call[1]) params.push(call[2]);
        return ask(call[0], params, callback);
      };
    });
  }
  Web3.givenProvider = undefined;
  window.Web3 = Web3;
})();`;
