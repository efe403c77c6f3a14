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

let services: PageServices | undefined;

/** The app hands the services in when it starts: the kit itself depends on no feature. */
export function providePageServices(given: PageServices): void {
  services = given;
}

export const getPageServices = (): PageServices | undefined => services;
