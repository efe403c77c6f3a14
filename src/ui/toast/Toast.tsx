import { Animated } from 'react-native';
import { eventBus } from '@/base/eventBus';
import { announce } from '@/ui/announce';
import { nativeDriver } from '@/ui/nativeDriver';
import { afterHiding } from '@/ui/overlay/afterHiding';
import { TOAST_HIDE, TOAST_SHOW } from './ToastContainer';
import { BANNER_AWAY, ToastAlert, ToastBanner, type ToastOptions } from './ToastContent';

export { ToastContainer } from './ToastContainer';
export type { ToastOptions } from './ToastContent';

const DURATION = 1500;
const LEAVE_DURATION = 100;

/** The one pending auto-hide of the app. */
let timer: ReturnType<typeof setTimeout> | undefined;
let latest: symbol | undefined;

const clearLayer = () => {
  latest = undefined;
  eventBus.emit(TOAST_HIDE);
};

function show(options: ToastOptions) {
  const { type = 'info', model = 'banner', onClose } = options;
  const id = Symbol('toast');
  const slide = new Animated.Value(BANNER_AWAY);

  /** Leaves a notice alone that has been shown since. */
  const hideOwn = () => {
    if (latest === id) clearLayer();
    return afterHiding(undefined);
  };

  const expire = () => {
    if (model === 'banner') {
      Animated.timing(slide, {
        toValue: BANNER_AWAY,
        duration: LEAVE_DURATION,
        useNativeDriver: nativeDriver,
      }).start();
    }
    setTimeout(hideOwn, model === 'banner' ? LEAVE_DURATION : 0);
    onClose?.();
  };

  const autoHide = ({ duration = DURATION }: { duration?: number } = {}) => {
    clearTimeout(timer);
    timer = setTimeout(expire, duration);
  };

  latest = id;
  eventBus.emit(TOAST_SHOW, {
    content: model === 'banner' ? <ToastBanner {...options} slide={slide} /> : <ToastAlert {...options} />,
  });
  announce([options.message].flat().join(' '));
  clearTimeout(timer);
  if (type !== 'loading') autoHide(options);

  return { hide: hideOwn, autoHide };
}

function hide(callback?: () => unknown): Promise<void> {
  clearLayer();
  return afterHiding(callback);
}

type Message = ToastOptions['message'];

/** The app's channel for short notices: one at a time, a new one replaces the last. */
export const Toast = {
  show,
  hide,
  isShown: (): boolean => latest !== undefined,
  info: (message: Message, onClose?: () => void) => show({ type: 'info', align: 'top', message, onClose }),
  warning: (message: Message, onClose?: () => void) =>
    show({ type: 'warning', align: 'top', message, duration: 3000, onClose }),
  loading: (message?: Message) => show({ type: 'loading', align: 'center', model: 'alert', message }),
  success: (message: Message, onClose?: () => void) =>
    show({ type: 'success', align: 'center', model: 'alert', message, onClose }),
};
