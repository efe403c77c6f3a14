import { onceLoaded } from './page';

const emitter = `;(function () {
  function Emitter() { this._listeners = {}; }
  Emitter.prototype = {
    constructor: Emitter,
    on: function (name, listener) {
      (this._listeners[name] = this._listeners[name] || []).push(listener);
      return this;
    },
    once: function (name, listener) {
      var self = this;
      function callOnce() {
        self.removeListener(name, callOnce);
        return listener.apply(self, arguments);
      }
      callOnce.listener = listener;
      return this.on(name, callOnce);
    },
    removeListener: function (name, listener) {
      this._listeners[name] = (this._listeners[name] || []).filter(function (one) {
        return one !== listener && one.listener !== listener;
      });
      return this;
    },
    removeAllListeners: function (name) {
      if (name === undefined) this._listeners = {};
      else delete this._listeners[name];
      return this;
    },
    listenerCount: function (name) { return (this._listeners[name] || []).length; },
    emit: function (name) {
      var self = this;
      var values = Array.prototype.slice.call(arguments, 1);
      // A listener may add and remove others.
      var listeners = (this._listeners[name] || []).slice();
      listeners.forEach(function (listener) {
        try { listener.apply(self, values); } catch (error) { setTimeout(function () { throw error; }); }
      });
      return listeners.length > 0;
    }
  };
  Emitter.prototype.addListener = Emitter.prototype.on;
  Emitter.prototype.off = Emitter.prototype.removeListener;
  window.VelmoraEventEmitter = Emitter;
})();`;

// The ids are hard to guess: an answer that comes late must fit no request of the next page.
const sdk = `;(function () {
  if (window.Velmora) return;
  var waiting = {};
  function makeId() {
    return Array.from(crypto.getRandomValues(new Uint32Array(4)), function (part) {
      return part.toString(36);
    }).join('-');
  }
  function post(apiName, payload) {
    var messageId = makeId();
    var message = JSON.stringify({ apiName: apiName, messageId: messageId, payload: payload });
    window.ReactNativeWebView.postMessage(message);
    return messageId;
  }
  window.Velmora = {
    callAPI: function (apiName, payload) { post(apiName, payload); },
    callPromisifyAPI: function (apiName, payload) {
      return new Promise(function (resolve, reject) {
        waiting[post(apiName, payload)] = { resolve: resolve, reject: reject };
      });
    },
    _handleApiCallback: function (answer) {
      var call = waiting[answer.messageId];
      delete waiting[answer.messageId];
      if (!call) return;
      if (answer.err) call.reject(Object.assign(new Error(answer.err.message), answer.err));
      else call.resolve(answer.result);
    }
  };
})();`;

/** Give every page and frame `Velmora`, its link to the app, and `VelmoraEventEmitter`. */
export const pageSdkScripts: readonly [string, string] = [emitter, sdk];

/** Tells the app that the page has loaded. */
export const contentLoadScript = onceLoaded("function(){window.Velmora.callAPI('private.onContentLoad');}");
