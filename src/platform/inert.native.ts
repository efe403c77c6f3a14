import { type RefObject, useRef } from 'react';
import type { View } from 'react-native';

/** Phones leave out by themselves what isn't on the screen. */
export const useInert = (_isInert: boolean): RefObject<View | null> => useRef(null);
