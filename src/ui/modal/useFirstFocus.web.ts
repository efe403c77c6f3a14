import { useEffect, useRef } from 'react';
import type { View } from 'react-native';

/** For the element that the keyboard starts at when a dialog opens. */
export function useFirstFocus(isFirst = false) {
  const element = useRef<View>(null);
  useEffect(() => {
    if (isFirst) (element.current as HTMLElement | null)?.focus({ preventScroll: true });
  }, [isFirst]);
  return element;
}
