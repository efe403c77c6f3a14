/** The object that a page's calls of the DApp API are told about. */
export interface FragmentDAppView {
  onNavigationStateChange: () => void;
}

export interface FragmentWebView {
  unmounted: boolean;
  injectJavaScript: (script: string) => void;
}

/** What fragment pages share with the pages of the DApp browser. */
export interface PageServices {
  pageSdkScripts: readonly [string, string];
  pageClosingScript: string;
  makeNavigatorLanguageScript: () => string;
  getHeaders: () => Promise<Record<string, string>>;
  DAppMessageManager: new (
    dappView: FragmentDAppView,
    webView: FragmentWebView,
  ) => { handleAPICall: (text: string) => unknown };
}

interface LoadedServices {
  services?: PageServices;
  /** For the page's request. */
  headers: Record<string, string>;
}

let load: (() => Promise<PageServices>) | undefined;

/** The app says at its start where the services are, which only pages need: the kit itself depends on no feature. */
export function providePageServices(loader: () => Promise<PageServices>): void {
  load = loader;
}

/** A page is shown also where the services can't be had. */
export async function loadPageServices(): Promise<LoadedServices> {
  const services = await load?.().catch(() => undefined);
  const headers = await services?.getHeaders().catch(() => undefined);
  return { services, headers: headers ?? {} };
}
