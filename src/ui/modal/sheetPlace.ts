import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import type { StackNavigationOptions } from '@react-navigation/stack';
import { useContext, useEffect, useState } from 'react';

interface StackState {
  index: number;
  routes: { key: string }[];
}

export interface SheetScreenProps {
  navigation?: SheetScreenNavigation;
  route?: { key: string; params?: object };
}

export interface SheetScreenNavigation {
  getState: () => StackState | undefined;
  getParent: () => { setOptions: (options: StackNavigationOptions) => void } | undefined;
  setOptions: (options: StackNavigationOptions) => void;
  addListener?: (event: 'focus' | 'blur', listener: () => void) => () => void;
  isFocused?: () => boolean;
  goBack: () => void;
}

/**
 * The sheet's own navigation and route, whether it is the top sheet of its stack, and whether it has the
 * focus: other screens may lie over the whole stack.
 */
export function useSheetPlace(props: SheetScreenProps) {
  const contextNavigation = useContext(NavigationContext) as SheetScreenNavigation | undefined;
  const contextRoute = useContext(NavigationRouteContext);
  const navigation = props.navigation ?? contextNavigation;
  const route = props.route ?? contextRoute;

  const [, redraw] = useState(0);
  useEffect(() => {
    const update = () => redraw((count) => count + 1);
    const stops = [navigation?.addListener?.('focus', update), navigation?.addListener?.('blur', update)];
    return () => {
      for (const stop of stops) stop?.();
    };
  }, [navigation]);

  const state = navigation?.getState();
  const topKey = state?.routes?.[state.index]?.key;
  const isOnTop = topKey === undefined || topKey === route?.key;
  return { navigation, route, isOnTop, isFocused: navigation?.isFocused?.() ?? isOnTop };
}
