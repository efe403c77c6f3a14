import type { KpxAPI, WalletAPI } from './keyStore/index';

export interface HttpCacheModule {
  /** In bytes. */
  getSizes(): Promise<number>;
  clear(): Promise<void>;
}

/** Home-screen widgets. */
export interface WidgetModule {
  refreshGasWidget(input: { authorization: string; deviceToken: string }): Promise<void>;
  refreshFavoriteAssetsWidget(input: { symbols: string[] }): Promise<void>;
  refreshCurrency(input: { currencyUnit?: string; currencySymbol?: string }): Promise<void>;
  switchEnvironment(input: { marketHost: string; ethereumHost: string }): Promise<void>;
}

export interface PhobosModule {
  deimos(input: object): Promise<string>;
}

export interface GatewayModule {
  /** Maps fixed domain names to the hosts that serve them now. */
  setDynamicDomain(hosts: Record<string, string>): void;
}

/** The hardware wallet over Bluetooth; messages travel as hexadecimal text. */
export interface HardWalletModule {
  initBluetooth(options: { locale: string }): Promise<unknown>;
  /** Its timeout, as that of a connection, is in seconds. */
  startScan(options: { timeout: number }): Promise<unknown>;
  stopScan(options: object): Promise<unknown>;
  connect(options: { torviAddress: string; timeout: number }): Promise<unknown>;
  isTorviConnected(options: { torviAddress: string }): Promise<unknown>;
  disconnect(options: { torviAddress: string }): Promise<unknown>;
  callTorviApi(message: string): Promise<string>;
}

/** Reports pages that could not be given their first script. */
export interface AppBrowserModule {
  addListener(
    event: 'InjectedFail',
    listener: (failure: { url: string; error: string }) => void,
  ): { remove(): void };
}

/** The app's native side by name. What a build may lack is typed so. */
export interface NativeParts {
  KpxAPI: typeof KpxAPI;
  WalletAPI: typeof WalletAPI;
  HardWalletAPI: HardWalletModule | undefined;
  HttpCache: HttpCacheModule | undefined;
  WidgetAPI: WidgetModule | undefined;
  PhobosAPI: PhobosModule | undefined;
  GatewayAPI: GatewayModule | undefined;
  VLMDAppBrowserManager: AppBrowserModule | undefined;
}
