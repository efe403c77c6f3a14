import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useRef } from 'react';
import { Toast, type ToastOptions } from '@/ui';

const DELAY = 200;
const DURATION = 60_000;

type Content = Pick<ToastOptions, 'type' | 'message'>;

export interface Banner {
  /** Asks for the content when the last banner has gone; nothing shows none. */
  show: (getContent: () => Content | undefined) => void;
  hide: () => void;
}

/** The strip at the top of a screen: one at a time, and none once another screen shows. */
export function useBanner(): Banner {
  const banner = useRef<Banner>(undefined);
  banner.current ??= makeBanner();
  const { hide } = banner.current;
  const navigation = useContext(NavigationContext);
  useEffect(() => hide, [hide]);
  useEffect(() => navigation?.addListener('blur', hide), [navigation, hide]);
  return banner.current;
}

function makeBanner(): Banner {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let shown: { toast: ReturnType<typeof Toast.show>; key: string } | undefined;

  const hide = () => {
    clearTimeout(timer);
    shown?.toast.hide();
    shown = undefined;
  };

  const show: Banner['show'] = (getContent) => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      const content = getContent();
      const key = JSON.stringify(content);
      if (content && shown?.key === key) return;
      hide();
      if (!content) return;
      const toast = Toast.show({
        ...content,
        align: 'top',
        model: 'banner',
        duration: DURATION,
        // The header below stays in use.
        style: { pointerEvents: 'none' },
      });
      shown = { toast, key };
    }, DELAY);
  };

  return { show, hide };
}
