/** The toolkit's own modules. */
import type { SystemAlert } from '../../protocol';
import { call, device, isAndroid, now, reportFault } from '../host';
import { later, restTimers, run } from '../loop';
import { contentOf, measuring, type Node } from '../views';
import { emit, provide } from './registry';

type Answer<Value> = (value: Value) => void;

const { window, insets } = device;
/**
 * A version '1.2.3' gives the numbers 1, 2 and 3; a part with letters in it would become NaN.
 */
const [major, minor, patch] = device.reactNative.split('.').map(Number);
const size = { ...window, fontScale: 1 };
/**
 * Android is told physical pixels: a window 400 wide with a scale of 3 gives a width of 1200 and a
 * densityDpi of 480.
 */
const pixels = {
  ...size,
  width: window.width * window.scale,
  height: window.height * window.scale,
  densityDpi: 160 * window.scale,
};
const no = (done: Answer<boolean>) => done(false);

provide({
  PlatformConstants: {
    getConstants: () => ({
      isTesting: false,
      reactNativeVersion: { major, minor, patch, prerelease: null },
      forceTouchAvailable: false,
      interfaceIdiom: 'phone',
      ...(isAndroid
        ? {
            Version: 35,
            Release: '15',
            Model: 'Phone',
            Brand: 'google',
            Manufacturer: 'Google',
            uiMode: 'normal',
          }
        : { osVersion: '18.5', systemName: 'iOS', isMacCatalyst: false }),
    }),
  },
  DeviceInfo: {
    // Window and screen are equally large on both platforms; they differ in the keys and in the
    // unit, physical pixels against the window's own size.
    getConstants: () => ({
      Dimensions: isAndroid
        ? { windowPhysicalPixels: pixels, screenPhysicalPixels: pixels }
        : { window: size, screen: size },
      isEdgeToEdge: true,
    }),
  },
  SourceCode: {
    getConstants: () => ({
      scriptURL: isAndroid ? 'assets://index.android.bundle' : 'file:///app/main.jsbundle',
    }),
  },
  I18nManager: {
    getConstants: () => ({ isRTL: false, doLeftAndRightSwapInRTL: true, localeIdentifier: 'en_US' }),
  },
  AppState: {
    getConstants: () => ({ initialAppState: 'active' }),
    getCurrentAppState: (done: Answer<object>) => done({ app_state: 'active' }),
  },
  Appearance: { getColorScheme: () => 'light' },
  StatusBarManager: {
    getConstants: () => ({ HEIGHT: insets.top, DEFAULT_BACKGROUND_COLOR: 0 }),
    getHeight: (done: Answer<object>) => done({ height: insets.top }),
  },
  AccessibilityInfo: {
    isReduceMotionEnabled: no,
    isTouchExplorationEnabled: no,
    isInvertColorsEnabled: no,
    isHighTextContrastEnabled: no,
    isAccessibilityServiceEnabled: no,
    isGrayscaleEnabled: no,
    getRecommendedTimeoutMillis: (time: number, done: Answer<number>) => done(time),
  },
  ExceptionsManager: {
    // Of the stack just the method names go on, innermost call first: frames a and b become 'a <
    // b'. Without a stack the second value is undefined.
    reportException: ({ message, stack }: { message: string; stack?: { methodName: string }[] }) =>
      call('fault', message, stack?.map(({ methodName }) => methodName).join(' < ')),
  },
  NativeMicrotasksCxx: {
    // The callback goes through the engine's own promise queue, so it runs once the current
    // synchronous code has ended, and ahead of what waits in a timer.
    queueMicrotask: (callback: () => void) => void Promise.resolve().then(() => run(callback)),
  },
  NativeIdleCallbacksCxx: {
    requestIdleCallback(callback: Answer<object>) {
      const request = { isOver: false };
      // The request can't be taken back out of the queue, so the queued step looks at the flag
      // when its turn comes. Cancelling after that changes nothing.
      later(() => request.isOver || callback({ didTimeout: false, timeRemaining: () => 40 }));
      return request;
    },
    cancelIdleCallback(request: { isOver: boolean }) {
      request.isOver = true;
    },
  },
  NativePerformanceCxx: {
    now,
    // Worked out anew at each call, so that timeOrigin() + now() agrees with Date.now() even after
    // leave has moved the clock.
    timeOrigin: () => Date.now() - now(),
    getSupportedPerformanceEntryTypes: () => [],
    getReactNativeStartupTiming: () => ({}),
    getEventCounts: () => [],
  },
  NativeReactNativeFeatureFlagsCxx: {
    enableBridgelessArchitecture: () => true,
    enableFabricRenderer: () => true,
    useTurboModules: () => true,
    enableLayoutAnimationsOnAndroid: () => true,
    useNativeViewConfigsInBridgelessMode: () => false,
  },
  NativeDOMCxx: {
    ...measuring,
    isConnected: () => true,
    getParentNode: () => null,
    getChildNodes: () => [],
    getOffset: () => [null, 0, 0],
    getScrollPosition: () => [0, 0],
    getScrollSize: () => [0, 0],
    getBorderWidth: () => [0, 0, 0, 0],
    getTagName: ({ family }: Node) => family.name,
    getTextContent: contentOf,
    compareDocumentPosition: () => 0,
    linkRootNode: () => ({}),
    getElementById: () => null,
  },
  ImageLoader: {
    // The platforms expect different shapes: an object on Android, a pair of width and height on
    // iOS.
    getSize: async () => (isAndroid ? { width: 64, height: 64 } : [64, 64]),
    getSizeWithHeaders: async () => ({ width: 64, height: 64 }),
    prefetchImage: async () => true,
    queryCache: async () => ({}),
  },
  PermissionsAndroid: {
    checkPermission: async () => true,
    requestPermission: async () => 'granted',
    requestMultiplePermissions: async () => ({}),
    shouldShowRequestPermissionRationale: async () => false,
  },
  ToastAndroid: { getConstants: () => ({ SHORT: 0, LONG: 1, TOP: 49, BOTTOM: 81, CENTER: 17 }) },
  ShareModule: { share: async () => ({ action: 'sharedAction', activityType: null }) },
});

const links = {
  getInitialURL: async () => null,
  canOpenURL: async () => true,
  openURL: async (url: string) => call('visit', url),
  openSettings: async () => {},
};
// Both names share one object; the registry's ABSENT set hides LinkingManager on Android and
// IntentAndroid on iOS. provide merges by module name, so these join the modules above, while a
// name given twice would replace the earlier module as a whole.
provide({ IntentAndroid: links, LinkingManager: links });

/** What the open alerts do once they are answered. */
const answers: ((button: string) => void)[] = [];
/**
 * Takes the newest alert off the list, so alerts are answered in reverse order of opening. With
 * none open, nothing happens.
 */
export const answerAlert = (button: string): void => answers.pop()?.(button);

/**
 * The answer is stored before the host hears of the alert, so it is in place however soon the host
 * replies.
 */
function show(alert: SystemAlert, answer: (button: string) => void): void {
  answers.push(answer);
  call('alert', alert);
}

type AndroidButton = 'buttonPositive' | 'buttonNegative' | 'buttonNeutral';
const ANDROID_BUTTONS = { buttonNeutral: -3, buttonNegative: -2, buttonPositive: -1 };
interface AndroidAlert extends Partial<Record<AndroidButton, string>> {
  title?: string;
  message?: string;
}

/** Whether another app has opened this one: the way back leads there. */
let hasCaller = false;

provide({
  DialogManagerAndroid: {
    getConstants: () => ({ buttonClicked: 'buttonClicked', dismissed: 'dismissed', ...ANDROID_BUTTONS }),
    showAlert(
      { title, message, ...labels }: AndroidAlert,
      _fail: unknown,
      done: (...args: unknown[]) => void,
    ) {
      const keys: AndroidButton[] = ['buttonNeutral', 'buttonNegative', 'buttonPositive'];
      // The order comes from keys, not from the app's object, and a missing or empty label leaves
      // its button out: just { buttonPositive: 'OK' } gives [['buttonPositive', 'OK']].
      const buttons = keys.flatMap((key): [string, string][] => (labels[key] ? [[key, labels[key]]] : []));
      // Leads from the key that the host answers with back to Android's number, such as
      // 'buttonNegative' to -2.
      const number = (button: string) => Object.entries(ANDROID_BUTTONS).find(([key]) => key === button)?.[1];
      show({ title, message, buttons }, (button) => done('buttonClicked', number(button)));
    },
  },
  AlertManager: {
    alertWithArgs(
      {
        title,
        message,
        buttons = [],
      }: { title?: string; message?: string; buttons?: Record<string, string>[] },
      done: (button: number, text: string) => void,
    ) {
      // Each button is an object of id and label, so [{ 0: 'No' }, { 1: 'Yes' }] becomes [['0',
      // 'No'], ['1', 'Yes']]. The id comes back as a string and is made a number again; the text
      // is empty, as nothing is typed into an alert here.
      show({ title, message, buttons: buttons.flatMap(Object.entries) }, (button) =>
        done(Number(button), ''),
      );
    },
  },
  DeviceEventManager: {
    invokeDefaultBackPressHandler() {
      // Until openLink has run once, there is no app to go back to, and the back press counts as a
      // fault.
      if (!hasCaller) return reportFault('The way back leads out of the app');
      call('giveWay');
      later(() => moveToFront(false));
    },
  },
});

/**
 * Where the app stands now; moveToFront compares with it so that a repeated move sends no second
 * event and leaves the timers alone.
 */
let isInFront = true;
export function moveToFront(comes: boolean): void {
  if (comes === isInFront) return;
  isInFront = comes;
  const tell = (state: string) => emit('appStateDidChange', { app_state: state });
  // iOS passes through 'inactive' on its way to 'background'; coming back goes straight to
  // 'active'. Android has the one step both ways.
  if (!(isAndroid || comes)) tell('inactive');
  tell(comes ? 'active' : 'background');
  // Comes last, after the app has heard of the change: true on leaving, false on return.
  restTimers(!comes);
}

/** The app goes to the background and comes back, while the clock moves on. */
export function leave(seconds: number): void {
  moveToFront(false);
  const { now: real } = Date;
  // The clock is moved while the app is away, so code that reacts to 'active' already reads the
  // later time. Each call wraps the one before, so the shifts add up: leave(60) and then leave(30)
  // puts the clock 90 seconds ahead.
  Date.now = () => real() + seconds * 1000;
  moveToFront(true);
}

/** Another app opens a link in this one. */
export function openLink(url: string): void {
  hasCaller = true;
  moveToFront(false);
  // The link arrives while the app is still in the background, before it hears that it is active
  // again.
  emit('url', { url });
  moveToFront(true);
}
