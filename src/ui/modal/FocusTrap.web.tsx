import { useEffect, useId, useRef, useState } from 'react';
import { View } from 'react-native';
import type { FocusTrapProps } from './focusTrapProps';
import { isSystemDialogOpen } from './systemDialog';

const FOCUSABLE = 'a[href], button, input, textarea, select, [tabindex]:not([tabindex="-1"])';

const traps: HTMLElement[] = [];

const isReachable = (element: HTMLElement) =>
  !element.matches(':disabled, [aria-disabled="true"]') && element.getClientRects().length > 0;

function handleKey(event: KeyboardEvent) {
  const trap = traps.at(-1);
  if (event.key !== 'Tab' || !trap || isSystemDialogOpen()) return;
  const reachable = [...trap.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(isReachable);
  const first = reachable[0] ?? trap;
  const last = reachable.at(-1) ?? trap;
  const focused = document.activeElement;
  const isOutside = !trap.contains(focused) || focused === trap;
  if (isOutside || focused === (event.shiftKey ? first : last)) {
    event.preventDefault();
    (event.shiftKey ? last : first).focus();
  }
}

const focus = (element: unknown) => element instanceof HTMLElement && element.focus({ preventScroll: true });

function giveBack(opener: Element | null) {
  // What opened since may have the focus by now.
  if (document.activeElement !== document.body) return;
  focus(opener);
  // The opener may have gone, or be busy.
  if (document.activeElement === document.body) focus(traps.at(-1));
}

/** Keeps the keyboard's focus inside while it is active, and gives it back when it has gone. */
export function FocusTrap({ isActive = true, ...view }: FocusTrapProps) {
  const box = useRef<View>(null);
  // Read before the content can take the focus.
  const [opener] = useState(() => document.activeElement);
  const lastFocused = useRef<EventTarget>(undefined);
  const headingId = useId();

  useEffect(() => {
    const element = box.current as unknown as HTMLElement;
    const heading = element.querySelector('h1, [role="heading"]');
    if (!heading || element.hasAttribute('aria-label')) return;
    heading.id ||= headingId;
    element.setAttribute('aria-labelledby', heading.id);
  }, [headingId]);

  useEffect(() => {
    if (!isActive) return;
    const element = box.current as unknown as HTMLElement;
    if (!element.contains(document.activeElement)) focus(lastFocused.current ?? element);
    if (traps.length === 0) document.addEventListener('keydown', handleKey, true);
    traps.push(element);
    return () => {
      traps.splice(traps.indexOf(element), 1);
      if (traps.length === 0) document.removeEventListener('keydown', handleKey, true);
    };
  }, [isActive]);

  useEffect(() => () => giveBack(opener), [opener]);

  return (
    <View
      ref={box}
      role="dialog"
      aria-modal={isActive}
      tabIndex={-1}
      onFocus={({ target }) => {
        lastFocused.current = target as unknown as EventTarget;
      }}
      {...view}
    />
  );
}
