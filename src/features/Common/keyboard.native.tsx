import { HeaderHeightContext } from '@react-navigation/elements';
import { useContext, useEffect, useState } from 'react';
import { Keyboard, KeyboardAvoidingView, type ScrollView, TextInput } from 'react-native';
import type { KeyboardFrameProps } from './keyboardTypes';

/** A page that ends where the keyboard begins. */
export function KeyboardFrame({ style, offset = 0, children }: KeyboardFrameProps) {
  const headerHeight = useContext(HeaderHeightContext) ?? 0;
  return (
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={headerHeight + offset} style={style}>
      {children}
    </KeyboardAvoidingView>
  );
}

export function useIsKeyboardOpen(): boolean {
  const [isOpen, setIsOpen] = useState(() => Keyboard.isVisible());
  useEffect(() => {
    const listeners = [
      Keyboard.addListener('keyboardDidShow', () => setIsOpen(true)),
      Keyboard.addListener('keyboardDidHide', () => setIsOpen(false)),
    ];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, []);
  return isOpen;
}

/** Whether a focused field can be typed into. */
export const useCanType = useIsKeyboardOpen;

const MARGIN = 16;

/** Scrolls the field in use above the end of the scroll view, whose present offset is given. */
export function revealFocusedField(view: ScrollView | null, offset: number): void {
  const field = TextInput.State.currentlyFocusedInput();
  const area = view?.getNativeScrollRef();
  if (!field || !area) return;
  area.measureInWindow((_areaX, areaTop, _areaWidth, areaHeight) => {
    field.measureInWindow((_x, top, _width, height) => {
      const hidden = top + height + MARGIN - (areaTop + areaHeight);
      if (hidden > 0) view?.scrollTo({ y: offset + hidden });
    });
  });
}
