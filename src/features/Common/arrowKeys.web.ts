import { type RefObject, useEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';

const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 };
const FIELDS = 'input, textarea, select, [contenteditable]';

/** Calls `onStep` when an arrow key is pressed within the view. Where that makes a step, the view takes the focus. */
export function useArrowKeys(view: RefObject<ScrollView | null>, onStep: (step: number) => boolean): void {
  const latest = useRef(onStep);
  latest.current = onStep;

  useEffect(() => {
    const element: unknown = view.current?.getScrollableNode();
    if (!(element instanceof HTMLElement)) return;
    const press = (event: KeyboardEvent) => {
      const step = STEPS[event.key];
      const isShortcut = event.altKey || event.ctrlKey || event.metaKey || event.shiftKey;
      const isTyping = event.target instanceof Element && event.target.matches(FIELDS);
      if (!step || isShortcut || isTyping || event.defaultPrevented) return;
      if (!latest.current(step)) return;
      event.preventDefault();
      // What had it goes out of reach with its page.
      element.tabIndex = -1;
      element.focus({ preventScroll: true });
    };
    element.addEventListener('keydown', press);
    return () => element.removeEventListener('keydown', press);
  }, [view]);
}
