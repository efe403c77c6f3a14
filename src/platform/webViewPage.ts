/** What a framed page tells the web view that holds it. */
export type PageReport =
  { kind: 'message'; data: string } | { kind: 'loaded'; title: string } | { kind: 'open'; url: string };

// Runs first in the page. The page lives in an origin of its own, where storage is refused, so it gets one
// that lasts as long as the page.
const bridge = (channel: string) => `(function () {
  var report = function (report) { parent.postMessage({ channel: ${channel}, report: report }, '*'); };
  window.ReactNativeWebView = {
    postMessage: function (data) { report({ kind: 'message', data: String(data) }); }
  };
  window.addEventListener('message', function (event) {
    if (event.source !== parent || !event.data || event.data.channel !== ${channel}) return;
    event.stopImmediatePropagation();
    (0, eval)(event.data.script);
  });
  ['localStorage', 'sessionStorage'].forEach(function (name) {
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
  });
  window.addEventListener('click', function (event) {
    var link = event.target.closest && event.target.closest('a[href]');
    if (!link || event.defaultPrevented || !/^https?:/.test(link.href)) return;
    if (link.href.split('#')[0] === document.baseURI.split('#')[0] && link.hash) return;
    event.preventDefault();
    report({ kind: 'open', url: link.href });
  });
  window.addEventListener('load', function () { report({ kind: 'loaded', title: document.title }); });
})();`;

const attribute = (text: string) => text.replace(/&/g, '&amp;').replace(/"/g, '&quot;');
const inScriptTag = (code: string) => code.replace(/<\/(script)/gi, '<\\/$1');

/** The page's HTML with the bridge and the given script before the page's own scripts. */
export function preparePage(html: string, baseUrl: string, channel: string, firstScript: string): string {
  const start =
    `<base href="${attribute(baseUrl)}"><script>${inScriptTag(bridge(JSON.stringify(channel)))}</script>` +
    `<script>${inScriptTag(firstScript)}</script>`;
  const head =
    /<head(\s[^>]*)?>/i.exec(html) ?? /<html(\s[^>]*)?>/i.exec(html) ?? /<!doctype[^>]*>/i.exec(html);
  const position = head ? head.index + head[0].length : 0;
  return html.slice(0, position) + start + html.slice(position);
}
