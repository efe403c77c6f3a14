/*
 * Keeps Tab inside the topmost active trap. Active traps share one stack and a single key listener
 * on the document, which exists only while the stack holds something.
 */
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { FocusTrapProps } from './focusTrapProps';

const FOCUSABLE = 'a[href], button, input, textarea, select, [tabindex]:not([tabindex="-1"])';

/**
 * In order of activation; only the last one handles keys, so a nested trap suspends the one
 * beneath it.
 */
const traps: HTMLElement[] = [];

/**
 * An element that isn't rendered, such as one under `display: none`, has no client rects.
 */
const isReachable = (element: HTMLElement) =>
  !element.matches(':disabled, [aria-disabled="true"]') && element.getClientRects().length > 0;

function handleKey(event: KeyboardEvent) {
  const trap = traps.at(-1);
  if (event.key !== 'Tab' || !trap) return;
  const reachable = [...trap.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(isReachable);
  // With nothing reachable inside, the trap itself takes the focus.
  const first = reachable[0] ?? trap;
  const last = reachable.at(-1) ?? trap;
  const focused = document.activeElement;
  // Focus on the box itself counts as outside, so that Shift+Tab goes to the last element instead
  // of leaving.
  const isOutside = !trap.contains(focused) || focused === trap;
  if (isOutside || focused === (event.shiftKey ? first : last)) {
    event.preventDefault();
    (event.shiftKey ? last : first).focus();
  }
}

/** Keeps the keyboard's focus inside while it is shown, and gives it back afterwards. */
export function FocusTrap({ isActive = true, ...view }: FocusTrapProps) {
  const box = useRef<View>(null);

  useEffect(() => {
    if (!isActive) return;
    const element = box.current as unknown as HTMLElement;
    const before = document.activeElement;
    if (!element.contains(before)) element.focus({ preventScroll: true });
    // Listens in the capture phase, so a handler inside that stops the event from bubbling can't
    // disable the trap.
    if (traps.length === 0) document.addEventListener('keydown', handleKey, true);
    traps.push(element);
    return () => {
      // Removed by identity, as traps may close in another order than they opened.
      traps.splice(traps.indexOf(element), 1);
      if (traps.length === 0) document.removeEventListener('keydown', handleKey, true);
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
    };
  }, [isActive]);

  return <View ref={box} role="dialog" aria-modal={isActive} tabIndex={-1} {...view} />;
}
