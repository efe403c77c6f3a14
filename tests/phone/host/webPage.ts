/** The page of a web view, in jsdom: enough for a site's own script and for what the app puts into it. */
import dns from 'node:dns';
import { type CookieJar, type DOMWindow, JSDOM, VirtualConsole } from 'jsdom';
import { implForWrapper } from 'jsdom/lib/generated/idl/utils.js';
import type { HostEvent, Platform, Props } from '../protocol';
import { loadPictures } from './pictures';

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

/** Pages that the app has yet to let open. */
const asked = new Map<number, (mayOpen: boolean) => void>();
let lastAsked = 0;

/** What the app says to one of them. A phone waits a quarter of a second for it; here the machine may be slow. */
export function answerPage(question: number, mayOpen: boolean): void {
  asked.get(question)?.(mayOpen);
  asked.delete(question);
}

/** Tells where a page's script leads, which jsdom doesn't follow. */
function onLeave({ location, document }: DOMWindow, go: (url: string) => void): void {
  const inner = implForWrapper(location);
  const href = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(inner), 'href');
  const set = (url: unknown) => go(new URL(String(url), document.baseURI).href);
  Object.defineProperty(inner, 'href', { ...href, set });
}

interface Way {
  /** From the page in front to an earlier or later one; left out for a new one. */
  steps?: number;
  /** The page itself leads there. */
  isFromPage?: boolean;
}

export class WebPage {
  window: DOMWindow | undefined;
  #past: Source[] = [];
  #at = -1;
  /** Grows with each page that is asked for: whatever still comes of an earlier one is dropped. */
  #visit = 0;

  /** What the app has the view show, as a text. */
  #given = '';

  constructor(readonly options: WebPageOptions) {
    this.takeSource();
  }

  /** Opens what the app has the view show, once it is something else than before. */
  takeSource(): void {
    const { newSource, source }: { newSource?: Source; source?: Source } = this.options.readProps();
    const next = newSource?.uri || newSource?.html ? newSource : (source ?? {});
    const given = JSON.stringify(next);
    if (given === this.#given) return;
    this.#given = given;
    void this.#open(next);
  }

  #tell(type: string, payload: object = {}): void {
    const state = {
      url: this.window?.location.href ?? 'about:blank',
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

  #ask(url: string): Promise<boolean> {
    lastAsked += 1;
    const lockIdentifier = lastAsked;
    return new Promise((resolve) => {
      asked.set(lockIdentifier, resolve);
      this.#tell('topShouldStartLoadWithRequest', { url, lockIdentifier, isTopFrame: true });
    });
  }

  /** The text and the address of a page, unless the app keeps it from opening. */
  async #load({ uri, html, baseUrl = 'about:blank', headers = [] }: Source, isFromPage?: boolean) {
    const { platform, fetch } = this.options;
    const entries = headers.map(({ name, value }): [string, string] => [name, value]);
    let url = uri ?? baseUrl;
    // What the app itself opens, Android doesn't ask for.
    for (let mustAsk = isFromPage || platform === 'ios'; ; mustAsk = true) {
      if (mustAsk && !(await this.#ask(url))) return undefined;
      if (platform === 'ios') this.#tell('topLoadingStart', { url });
      if (html !== undefined) return { text: html, url };
      const response = await fetch(url, { headers: entries, redirect: 'manual' });
      const next = response.headers.get('location');
      if (!next) {
        if (!response.ok) this.#tell('topHttpError', { url, statusCode: response.status, description: '' });
        return { text: await response.text(), url };
      }
      url = new URL(next, url).href;
    }
  }

  async #open(source: Source, { steps, isFromPage }: Way = {}): Promise<void> {
    this.#visit += 1;
    const visit = this.#visit;
    const page = await this.#load(source, isFromPage).catch((error: Error) => {
      this.#tell('topLoadingError', { url: source.uri, code: -2, description: error.message });
    });
    if (!page || visit !== this.#visit) return;
    if (steps === undefined) this.#past.splice(this.#at + 1, this.#past.length, source);
    this.#at += steps ?? 1;
    this.window?.close();
    const { fetch, cookies, platform, readProps } = this.options;
    const scripts = readProps();
    const { window } = new JSDOM(page.text, {
      url: page.url,
      runScripts: 'dangerously',
      resources: 'usable',
      pretendToBeVisual: true,
      cookieJar: cookies,
      virtualConsole: new VirtualConsole(),
      beforeParse: (fresh) => {
        const { location } = fresh;
        const url = platform === 'ios' ? location.href : location.origin;
        const postMessage = (data: unknown) => this.#tell('topMessage', { data: String(data), url });
        const bridge = { postMessage, injectedObjectJson: () => null };
        Object.assign(fresh, {
          fetch: (address: string, init?: RequestInit) => fetch(new URL(address, location.href).href, init),
          ReactNativeWebView: bridge,
          ...(platform === 'ios' && { webkit: { messageHandlers: { ReactNativeWebView: bridge } } }),
        });
        loadPictures(fresh, fetch);
        fresh.addEventListener('click', (event) => this.#follow(event, fresh));
        onLeave(fresh, (address) => void this.#open({ uri: address }, { isFromPage: true }));
        this.window = fresh;
        if (platform === 'android') this.#tell('topLoadingStart');
        else this.#run(scripts.injectedJavaScriptBeforeContentLoaded);
      },
    });
    // Android runs it while the page loads, so behind the scripts that stand in the page itself.
    if (platform === 'android') this.#run(scripts.injectedJavaScriptBeforeContentLoaded);
    if (window.document.readyState !== 'complete')
      await new Promise((resolve) => window.addEventListener('load', resolve));
    if (window !== this.window) return;
    this.#run(scripts.injectedJavaScript);
    this.#tell('topLoadingProgress', { progress: 1 });
    this.#tell('topLoadingFinish');
  }

  #follow(event: MouseEvent, { Element }: DOMWindow): void {
    const link = event.target instanceof Element ? event.target.closest('a') : null;
    if (!link?.href || event.defaultPrevented) return;
    event.preventDefault();
    void this.#open({ uri: link.href }, { isFromPage: true });
  }

  #run(script: unknown): void {
    if (typeof script === 'string') this.window?.eval(`(function() {\n${script};\n})();`);
  }

  /** What the app tells the view to do. */
  command(name: string, [text]: unknown[]): void {
    if (name === 'injectJavaScript') this.#run(text);
    const steps = { reload: 0, goBack: -1, goForward: 1 }[name];
    const next = steps === undefined ? undefined : this.#past[this.#at + steps];
    if (next) void this.#open(next, { steps });
  }

  close(): void {
    this.#visit += 1;
    this.window?.close();
    this.window = undefined;
  }
}
