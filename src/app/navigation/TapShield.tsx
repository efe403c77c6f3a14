import type { NavigationContainerRef, ParamListBase } from '@react-navigation/native';
import { type RefObject, useEffect, useState } from 'react';
import { View } from 'react-native';
import { size } from '@/libs/eui/style';

const SETTLING_TIME = 300;

interface Props {
  container: RefObject<NavigationContainerRef<ParamListBase> | null>;
}

/** Takes the second press of a double tap, which would land on the screen that has just come into view. */
export function TapShield({ container }: Props) {
  const [arrivedKey, setArrivedKey] = useState<string>();

  useEffect(() => {
    const readKey = () => container.current?.getCurrentRoute()?.key;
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
