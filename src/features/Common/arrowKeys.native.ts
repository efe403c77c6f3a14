/*
 * Does nothing on native, but keeps the web hook's signature for callers.
 */
import type { RefObject } from 'react';
import type { ScrollView } from 'react-native';

export function useArrowKeys(_view: RefObject<ScrollView | null>, _onStep: (step: number) => boolean): void {}
