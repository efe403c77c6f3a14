import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { useContext, useEffect, useRef } from 'react';
import { Toast, type ToastOptions } from '@/ui/toast/Toast';

/** What work that may outlive its page has to know of it. */
export interface Page {
  /** The page is still there, if only behind the lock or under another page. */
  isOpen: () => boolean;
  /** Shows a notice, no longer than the page is there; the answer hides it and no later one. */
  showLoading: (text: ToastOptions['message']) => () => Promise<void>;
  /** Shows a notice while the work lasts. */
  during: <Result>(text: ToastOptions['message'], work: () => Promise<Result>) => Promise<Result>;
}

/** For work that goes on when the user leaves: ask it before a page or a sheet is opened or a wallet switched. */
export function usePage(): Page {
  const navigation = useContext(NavigationContext);
  const route = useContext(NavigationRouteContext);
  const place = useRef({ navigation, route });
  place.current = { navigation, route };
  const isMounted = useRef(true);
  const hideNotice = useRef(async () => {});

  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
      void hideNotice.current();
    };
  }, []);

  const showLoading: Page['showLoading'] = (text) => {
    hideNotice.current = Toast.loading(text).hide;
    return hideNotice.current;
  };

  return useRef<Page>({
    isOpen() {
      const { navigation: stack, route: own } = place.current;
      // A page that is on its way out is still mounted.
      const isListed = !stack || !own || stack.getState().routes.some(({ key }) => key === own.key);
      return isMounted.current && isListed;
    },
    showLoading,
    during(text, work) {
      const hide = showLoading(text);
      return work().finally(hide);
    },
  }).current;
}
