import type { Ref } from 'react';
import type { View } from 'react-native';

/** A phone has no keyboard that moves between buttons. */
export const useFirstFocus = (_isFirst?: boolean): Ref<View> | undefined => undefined;
