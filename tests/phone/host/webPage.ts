/** The page of a web view, in jsdom: enough for a site's own script and for what the app puts into it. */
import dns from 'node:dns';
import { type CookieJar, type DOMWindow, JSDOM, VirtualConsole } from 'jsdom';
import type { HostEvent, Platform, Props } from '../protocol';

interface Source {
  uri?: string;
  html?: string;
  baseUrl?: string;
  headers?: { name: string; value: string }[];
}

export interface WebPageOptions {
  tag: number;
  platform: Platform;
  cookies: CookieJar;
  fetch: typeof fetch;
  tell: (event: HostEvent) => void;
  readProps: () => Props;
}

/** Browsers know that "shop.localhost" is this machine; not every system does. */
const { lookup } = dns;
Object.assign(dns, {
  lookup: (name: string, ...rest: unknown[]) =>
    Reflect.apply(lookup, dns, [name.endsWith('.localhost') ? 'localhost' : name, ...rest]),
});

/** Android tells of these by a module, not by the view. */
const SENT_BY_MODULE: Record<string, string> = {
  topMessage: 'onMessage',
  topShouldStartLoadWithRequest: 'onShouldStartLoadWithRequest',
};

export class WebPage {
  window: DOMWindow | undefined;
  #url = 'about:blank';
  #past: Source[] = [];
  #at = -1;

  constructor(readonly options: WebPageOptions) {
    const { newSource, source }: { newSource?: Source; source?: Source } = options.readProps();
    void this.#open(newSource?.uri || newSource?.html ? newSource : (source ?? {}));
  }

  #tell(type: string, payload: object = {}): void {
    const state = {
      url: this.window?.location.href ?? this.#url,
      title: this.window?.document.title ?? '',
      loading: type === 'topLoadingStart',
      canGoBack: this.#at > 0,
      canGoForward: this.#at < this.#past.length - 1,
      lockIdentifier: 0,
      ...payload,
    };
    const { tell, tag, platform, readProps } = this.options;
    const method = SENT_BY_MODULE[type];
    if (!method || platform === 'ios') {
      tell({ kind: 'view', tag, type, payload: state });
      return;
    }
    const messagingModuleName = readProps().messagingModuleName;
    const message = { nativeEvent: state, messagingModuleName };
    tell({ kind: 'module', name: 'RNCWebViewMessagingModule', method, payload: message });
  }

  /** The text and the address of a page. */
  async #load({ uri = '', html, baseUrl, headers = [] }: Source): Promise<{ text: string; url?: string }> {
    if (html !== undefined) return { text: html, url: baseUrl };
    const entries = headers.map(({ name, value }): [string, string] => [name, value]);
    const response = await this.options.fetch(uri, { headers: entries });
    if (!response.ok) this.#tell('topHttpError', { statusCode: response.status, description: '' });
    return { text: await response.text(), url: response.url || uri };
  }

  async #open(source: Source, isNew = true): Promise<void> {
    if (isNew) {
      this.#past = [...this.#past.slice(0, this.#at + 1), source];
      this.#at = this.#past.length - 1;
    }
    this.#url = source.uri ?? source.baseUrl ?? 'about:blank';
    this.#tell('topLoadingStart', { url: this.#url });
    const page = await this.#load(source).catch((error: Error) => {
      this.#tell('topLoadingError', { code: -2, description: error.message });
    });
    if (!page) return;
    this.close();
    const { fetch, cookies, platform, readProps } = this.options;
    const scripts = readProps();
    const postMessage = (data: unknown) => this.#tell('topMessage', { data: String(data) });
    const bridge = { postMessage, injectedObjectJson: () => null };
    const { window } = new JSDOM(page.text, {
      url: page.url || undefined,
      runScripts: 'dangerously',
      resources: 'usable',
      pretendToBeVisual: true,
      cookieJar: cookies,
      virtualConsole: new VirtualConsole(),
      beforeParse: (fresh) => {
        Object.assign(fresh, {
          fetch: (url: string, init?: RequestInit) => fetch(new URL(url, fresh.location.href).href, init),
          ReactNativeWebView: bridge,
          ...(platform === 'ios' && { webkit: { messageHandlers: { ReactNativeWebView: bridge } } }),
        });
        fresh.addEventListener('click', (event) => this.#follow(event, fresh));
        this.window = fresh;
        this.#run(scripts.injectedJavaScriptBeforeContentLoaded);
      },
    });
    if (window.document.readyState !== 'complete')
      await new Promise((resolve) => window.addEventListener('load', resolve));
    this.#run(scripts.injectedJavaScript);
    this.#tell('topLoadingProgress', { progress: 1 });
    this.#tell('topLoadingFinish');
  }

  /** The app decides whether a link is opened; jsdom opens none. */
  #follow(event: MouseEvent, { Element }: DOMWindow): void {
    const link = event.target instanceof Element ? event.target.closest('a') : null;
    if (!link?.href || event.defaultPrevented) return;
    event.preventDefault();
    const request = { url: link.href, navigationType: 'click', isTopFrame: true };
    this.#tell('topShouldStartLoadWithRequest', request);
  }

  #run(script: unknown): void {
    if (typeof script === 'string') this.window?.eval(`(function() {\n${script};\n})();`);
  }

  /** What the app tells the view to do. */
  command(name: string, [text]: unknown[]): void {
    if (name === 'injectJavaScript') this.#run(text);
    const way = { reload: 0, goBack: -1, goForward: 1 }[name];
    const next = way === undefined ? undefined : this.#past[this.#at + way];
    if (next) {
      this.#at += way ?? 0;
      void this.#open(next, false);
    }
    if (name === 'loadUrl') void this.#open({ uri: String(text) });
  }

  close(): void {
    this.window?.close();
    this.window = undefined;
  }
}
