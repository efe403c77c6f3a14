import { useEffect, useRef } from 'react';
import { Animated, type StyleProp, type TextStyle } from 'react-native';
import { nativeDriver } from '@/ui/nativeDriver';

interface Props {
  style?: StyleProp<TextStyle>;
  text: string;
}

const FAINT = 0.1;

/** A text that fades out and in whenever it changes. */
export function FeeAnimatedText({ style, text }: Props) {
  const opacity = useRef(new Animated.Value(1)).current;

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new text is shown by the movement
  useEffect(() => {
    const fadeTo = (toValue: number) =>
      Animated.timing(opacity, { toValue, duration: 500, useNativeDriver: nativeDriver });
    const blink = Animated.sequence([fadeTo(FAINT), fadeTo(1)]);
    blink.start();
    return () => blink.stop();
  }, [text, opacity]);

  return <Animated.Text style={[style, { opacity }]}>{text}</Animated.Text>;
}
