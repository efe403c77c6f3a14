import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';

/** Keeps keys and screen readers out of a view that stays drawn. The toolkit would drop the attribute. */
export function useInert(isInert: boolean): RefObject<View | null> {
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    const element: unknown = view.current;
    if (element instanceof HTMLElement) element.toggleAttribute('inert', isInert);
  }, [isInert]);
  return view;
}
