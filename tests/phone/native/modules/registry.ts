/** The native modules of the toolkit and of its libraries, each with the methods that its own sources name. */
import type { Props } from '../../protocol';
import { device, isAndroid, reportGap } from '../host';

/** Takes whatever the app hands over. */
// biome-ignore lint/suspicious/noExplicitAny: each module names its own parameters
export type NativeMethod = (...args: any[]) => unknown;
export type Methods = Record<string, NativeMethod>;

const own: Record<string, Methods> = {};
/** What a module does here; its other methods do nothing. */
export const provide = (modules: Record<string, Methods>): void => void Object.assign(own, modules);

/** Parts of the app that the native side calls by name. */
const callable = new Map<string, () => Methods>();
export const registerCallable = (name: string, get: () => Methods): void => void callable.set(name, get);
export const callApp = (name: string, method: string, ...args: unknown[]): unknown =>
  callable
    .get(name)?.()
    [method]?.(...args);

/** Tells the listeners of a native module's event. */
export const emit = (name: string, ...args: unknown[]): void =>
  void callApp('RCTDeviceEventEmitter', 'emit', name, ...args);

const ABSENT = new Set([
  'DevLoadingView',
  'DevMenu',
  'DevSettings',
  'FrameRateLogger',
  'ImageEditingManager',
  'ImageStoreManager',
  'JSCHeapCapture',
  'LogBox',
  'ReactDevToolsRuntimeSettingsModule',
  'ReactDevToolsSettingsManager',
  'RedBox',
  'SampleTurboModule',
  'Timing',
  'UIManager',
  ...(isAndroid
    ? [
        'AccessibilityManager',
        'ActionSheetManager',
        'AlertManager',
        'LinkingManager',
        'NativeAnimatedTurboModule',
        'PushNotificationManager',
        'SettingsManager',
      ]
    : [
        'AccessibilityInfo',
        'DialogManagerAndroid',
        'HeadlessJsTaskSupport',
        'IntentAndroid',
        'NativeAnimatedModule',
        'PermissionsAndroid',
        'ToastAndroid',
      ]),
]);

function makeModule(name: string): Methods | null {
  const known = own[name];
  const spec = device.turboModules[name];
  if (ABSENT.has(name) || !(spec || known)) return null;
  const module: Methods = { ...known };
  for (const [method, kind] of Object.entries(spec ?? {})) {
    if (module[method]) continue;
    module[method] = () => {
      if (kind === 'event') return { remove() {} };
      if (!/^(add|remove)Listeners?$/.test(method)) reportGap(`${name}.${method}`);
      return kind === 'promise' ? Promise.resolve() : undefined;
    };
  }
  return module;
}

const made = new Map<string, Methods | null>();
function getModule(name: string): Methods | null {
  const module = made.get(name) ?? makeModule(name);
  made.set(name, module);
  return module;
}

export const moduleProxy: Props = new Proxy(
  {},
  {
    get: (_target, name) => (typeof name === 'string' && name !== '__esModule' ? getModule(name) : undefined),
  },
);
