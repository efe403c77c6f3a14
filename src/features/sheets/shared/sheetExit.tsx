import { type ComponentType, useEffect, useRef } from 'react';
import { NavigationService } from '@/ui/navigation/NavigationService';

type Step = () => unknown;

export interface SheetExit {
  /** Closes the sheet once; the next step runs when the sheet has gone from the screen. */
  leave: (next?: Step) => void;
  /** From now on the user's leaving tells the caller nothing more. */
  settle: () => void;
  isOpen: () => boolean;
}

/**
 * The one way out of a sheet that answers a caller. `onLeft` is called when the user leaves it by a swipe, the
 * back button or otherwise without an answer.
 */
export function useSheetExit(onLeft: Step): SheetExit {
  const latest = useRef(onLeft);
  latest.current = onLeft;

  const place = useRef({
    isMounted: false,
    isLeaving: false,
    isSettled: false,
    next: undefined as Step | undefined,
  });
  const exit = useRef<SheetExit>({
    leave(next) {
      if (!exit.isOpen()) return;
      Object.assign(place.current, { isLeaving: true, isSettled: true, next });
      NavigationService.back();
    },
    settle() {
      place.current.isSettled = true;
    },
    isOpen: () => place.current.isMounted && !place.current.isLeaving,
  }).current;

  useEffect(() => {
    const { current } = place;
    current.isMounted = true;
    return () => {
      current.isMounted = false;
      const step = current.isSettled ? current.next : latest.current;
      // The navigator takes the sheet away while it renders.
      if (step) setTimeout(step);
    };
  }, []);

  return exit;
}

/**
 * Starts a sheet anew when it is asked for while it is open: its route then only gets other parameters, and the
 * caller before would wait for ever.
 */
export function perOpening<Props extends { route?: { params?: object } }>(Content: ComponentType<Props>) {
  return function Opening(props: Props) {
    const params = props.route?.params;
    const opening = useRef({ params, count: 0 });
    if (opening.current.params !== params) opening.current = { params, count: opening.current.count + 1 };
    return <Content key={opening.current.count} {...props} />;
  };
}
