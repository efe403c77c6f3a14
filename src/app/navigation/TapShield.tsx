import type { NavigationContainerRef, ParamListBase } from '@react-navigation/native';
import { type RefObject, useEffect, useState } from 'react';
import { View } from 'react-native';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import { size } from '@/ui/style';

const SETTLING_TIME = 300;

interface Props {
  container: RefObject<NavigationContainerRef<ParamListBase> | null>;
}

/** Takes the second press of a double tap, which would land on the screen that has just come into view. */
export function TapShield({ container }: Props) {
  const [arrivedKey, setArrivedKey] = useState<string>();

  useEffect(() => {
    const readKey = () => {
      const { name = '', key } = container.current?.getCurrentRoute() ?? {};
      // The tabs take turns without a pause.
      return name in TAB_NAMES ? 'tabs' : key;
    };
    let shownKey = readKey();
    return container.current?.addListener('state', () => {
      const key = readKey();
      if (key !== shownKey) setArrivedKey(key);
      shownKey = key;
    });
  }, [container]);

  useEffect(() => {
    if (!arrivedKey) return undefined;
    const timer = setTimeout(setArrivedKey, SETTLING_TIME, undefined);
    return () => clearTimeout(timer);
  }, [arrivedKey]);

  return arrivedKey ? <View style={size.absoluteFillObject} onStartShouldSetResponder={() => true} /> : null;
}
