import { useSyncExternalStore } from 'react';
import { type ScrollView, View } from 'react-native';
import type { KeyboardFrameProps } from './keyboardTypes';

/** The toolbars of a browser take less than this, a keyboard takes more. */
const LEAST_KEYBOARD = 120;

function subscribe(listener: () => void) {
  const { visualViewport } = window;
  visualViewport?.addEventListener('resize', listener);
  return () => visualViewport?.removeEventListener('resize', listener);
}

/** Points that an on-screen keyboard takes from the end of the page. */
function getCoveredHeight(): number {
  const { visualViewport, innerHeight } = window;
  if (!visualViewport) return 0;
  const covered = Math.round(innerHeight - visualViewport.height * visualViewport.scale);
  return covered >= LEAST_KEYBOARD ? covered : 0;
}

const useCoveredHeight = () => useSyncExternalStore(subscribe, getCoveredHeight);

/** A page that ends where the keyboard begins. */
export const KeyboardFrame = ({ style, children }: KeyboardFrameProps) => (
  <View style={[style, { paddingBottom: useCoveredHeight() }]}>{children}</View>
);

export const useIsKeyboardOpen = (): boolean => useCoveredHeight() > 0;

/** Whether a focused field can be typed into: here a keyboard may always be at hand. */
export const useCanType = (): boolean => true;

/** Scrolls the field in use into the view. */
export function revealFocusedField(view: ScrollView | null, _offset: number): void {
  const field = document.activeElement;
  const area = view?.getScrollableNode() as HTMLElement | null | undefined;
  if (field instanceof HTMLElement && field !== area && area?.contains(field)) {
    field.scrollIntoView({ block: 'nearest' });
  }
}
