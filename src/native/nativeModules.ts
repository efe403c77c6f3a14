/*
 * Wraps native parts that a build may lack, so that callers get a plain default or nothing at all
 * instead of an error about a missing part. Widget calls share one guarded path, while the user
 * agent and the device value are kept in module variables once they are known.
 */
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { nativeModule } from '@/native';
import { deviceInfo } from '@/platform/deviceInfo';

function describeSize(bytes: number): string {
  const kilobytes = toBN(bytes).div(1024);
  if (kilobytes.isNaN() || kilobytes.isZero()) return '';
  if (kilobytes.lt(1)) return '<1KB';
  // The step to megabytes comes at 1000 KB but divides by 1024, so 1,030,000 bytes are 1005.86 KB,
  // or 0.98 MB, and read '<1MB'.
  if (kilobytes.lt(1000)) return `${kilobytes.toFixed(2)}KB`;
  const megabytes = kilobytes.div(1024);
  if (megabytes.lt(1)) return '<1MB';
  return megabytes.gt(100) ? '>100MB' : `${megabytes.toFixed(2)}MB`;
}

export const httpCache = {
  getSizes: async (): Promise<number> => (await nativeModule('HttpCache')?.getSizes()) ?? 0,
  getSemanticSizes: async (): Promise<string> => describeSize(await httpCache.getSizes()),
  clear: async (): Promise<void> => nativeModule('HttpCache')?.clear(),
};

type WidgetModule = NonNullable<ReturnType<typeof nativeModule<'WidgetAPI'>>>;

/** Home-screen widgets exist on iOS alone, and the app never depends on them. */
async function updateWidget(update: (widget: WidgetModule) => Promise<unknown>): Promise<void> {
  const widget = is.iOS() ? nativeModule('WidgetAPI') : undefined;
  if (!widget) return;
  try {
    // The await has to stay inside the try, or a rejected update would reach the caller.
    await update(widget);
  } catch {
    // A widget that can't be drawn shows its last content.
  }
}

export const tokenWidget = {
  async refreshGasWidget(authToken?: string | null): Promise<void> {
    if (!authToken) return;
    await updateWidget((widget) =>
      widget.refreshGasWidget({
        authorization: `Token ${authToken}`,
        deviceToken: deviceInfo.getUniqueId(),
      }),
    );
  },
  async refreshFavoriteAssetsWidget(symbols?: string[] | null): Promise<void> {
    // An empty list still goes through and reaches the widget; only a missing one is skipped.
    if (!symbols) return;
    await updateWidget((widget) => widget.refreshFavoriteAssetsWidget({ symbols }));
  },
  async refreshCurrency(currencyUnit?: string, currencySymbol?: string): Promise<void> {
    if (!currencyUnit && !currencySymbol) return;
    await updateWidget((widget) => widget.refreshCurrency({ currencyUnit, currencySymbol }));
  },
  switchEnvironment: (marketHost: string, ethereumHost: string): Promise<void> =>
    updateWidget((widget) => widget.switchEnvironment({ marketHost, ethereumHost })),
};

/**
 * Empty until the first refresh succeeds; getDevicesAgent reads it synchronously and doesn't wait
 * for one.
 */
let webUserAgent = '';

export const syncCacheModules = {
  SilentRefreshCacheModules(): void {
    deviceInfo.getUserAgent().then(
      (userAgent) => {
        webUserAgent = userAgent;
      },
      () => {
        // The last known user agent stays good enough.
      },
    );
  },
  getDevicesAgent: (): string => webUserAgent,
};

let deviceValue = '';

export const phobos = {
  async deimos(): Promise<string> {
    // An empty answer is falsy and so is asked for again next time; the first non-empty one is
    // kept as long as the module lives.
    deviceValue ||= (await nativeModule('PhobosAPI')?.deimos({})) ?? '';
    return deviceValue;
  },
};

export const modules = { httpCache, tokenWidget, syncCacheModules, phobos };
