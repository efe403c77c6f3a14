import type { RefObject } from 'react';
import type { TextInput, TextInputProps } from 'react-native';

/** The props with which a multi-line field tells the height of its text. */
export const useTextHeight = (
  _field: RefObject<TextInput | null>,
  onHeight: ((height: number) => void) | undefined,
): TextInputProps => ({
  onContentSizeChange: ({ nativeEvent }) => onHeight?.(nativeEvent.contentSize.height),
});
