/** What a framed page tells the web view that holds it. */
export type PageReport =
  | { kind: 'message'; data: string; url: string }
  | { kind: 'started' | 'moved'; url: string }
  | { kind: 'loaded'; title: string }
  | { kind: 'open'; url: string };

// All of this runs first in a page, in strict mode or not.

/**
 * A copy of a page has no origin, and private windows refuse framed pages their storage. Such a page gets one that
 * lasts as long as the page.
 */
const STORAGE = `
  ['localStorage', 'sessionStorage'].forEach(function (name) {
    try {
      if (window[name]) return;
    } catch (refusal) {}
    var entries = new Map();
    var storage = {
      getItem: function (key) { return entries.has(String(key)) ? entries.get(String(key)) : null; },
      setItem: function (key, value) { entries.set(String(key), String(value)); },
      removeItem: function (key) { entries.delete(String(key)); },
      clear: function () { entries.clear(); },
      key: function (index) { return Array.from(entries.keys())[index] || null; },
      get length() { return entries.size; }
    };
    Object.defineProperty(window, name, { value: storage, configurable: true });
  });`;

const talk = (channel: string) => `${STORAGE}
  var report = function (report) { parent.postMessage({ channel: ${channel}, report: report }, '*'); };
  window.ReactNativeWebView = {
    postMessage: function (data) { report({ kind: 'message', data: String(data), url: location.href }); }
  };
  window.addEventListener('message', function (event) {
    if (event.source !== parent || !event.data || event.data.channel !== ${channel}) return;
    event.stopImmediatePropagation();
    (0, eval)(event.data.script);
  });
  window.addEventListener('click', function (event) {
    var link = event.target.closest && event.target.closest('a[href]');
    if (!link || event.defaultPrevented || !/^https?:/.test(link.href)) return;
    if (link.href.split('#')[0] === document.baseURI.split('#')[0] && link.hash) return;
    event.preventDefault();
    report({ kind: 'open', url: link.href });
  });
  window.addEventListener('load', function () { report({ kind: 'loaded', title: document.title }); });`;

/** For a page that keeps its origin: it also tells where it goes by itself. */
export const makeSiteBridge = (channel: string): string => `(function () {${talk(JSON.stringify(channel))}
  report({ kind: 'started', url: location.href });
  window.open = function (url) {
    if (url) report({ kind: 'open', url: new URL(url, document.baseURI).href });
    return null;
  };
  if (!window.navigation) return;
  navigation.addEventListener('navigate', function (event) {
    var target = event.destination;
    if (!event.cancelable || target.sameDocument || event.downloadRequest !== null || event.formData) return;
    if (event.navigationType === 'reload' || !/^https?:/.test(target.url)) return;
    event.preventDefault();
    report({ kind: 'open', url: target.url });
  });
  navigation.addEventListener('currententrychange', function () {
    report({ kind: 'moved', url: location.href });
  });
})();`;

const bridge = (channel: string) => `(function () {${talk(channel)}
})();`;

const attribute = (text: string) => text.replace(/&/g, '&amp;').replace(/"/g, '&quot;');
const inScriptTag = (code: string) => code.replace(/<\/(script)/gi, '<\\/$1');

/** The page with the given tags before all that it runs itself. */
export function insertFirst(html: string, tags: string): string {
  const head =
    /<head(\s[^>]*)?>/i.exec(html) ?? /<html(\s[^>]*)?>/i.exec(html) ?? /<!doctype[^>]*>/i.exec(html);
  const position = head ? head.index + head[0].length : 0;
  return html.slice(0, position) + tags + html.slice(position);
}

/** The page's HTML with the bridge and the given script before the page's own scripts. */
export const preparePage = (html: string, baseUrl: string, channel: string, firstScript: string): string =>
  insertFirst(
    html,
    `<base href="${attribute(baseUrl)}"><script>${inScriptTag(bridge(JSON.stringify(channel)))}</script>` +
      `<script>${inScriptTag(firstScript)}</script>`,
  );
