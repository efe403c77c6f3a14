import { type RefObject, useLayoutEffect } from 'react';
import type { TextInput, TextInputProps } from 'react-native';

/**
 * The props with which a multi-line field tells the height of its text. A browser never gives less than the
 * height the field has, so the field is measured while it has none.
 */
export function useTextHeight(
  field: RefObject<TextInput | null>,
  onHeight: ((height: number) => void) | undefined,
): TextInputProps {
  const measure = () => {
    const element = field.current as HTMLTextAreaElement | null;
    if (!element || !onHeight) return;
    const { height } = element.style;
    element.style.height = '0';
    onHeight(element.scrollHeight);
    element.style.height = height;
  };
  useLayoutEffect(measure);
  return { onChange: measure };
}
