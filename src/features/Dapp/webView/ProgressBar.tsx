import { useEffect, useRef, useState } from 'react';
import { Animated, View } from 'react-native';
import { nativeDriver } from '@/ui/nativeDriver';
import { size } from '@/ui/style';
import { PagePreloadOptions } from '../bridge/pageOptions';
import { usePageOptions } from './PageOptionsContext';

/** Shows how much of the page has loaded, from 0 to 1. */
export function ProgressBar({ progress }: { progress: number }) {
  const { lbg, lfg } = usePageOptions();
  const [width, setWidth] = useState(size.windowWidth);
  const slide = useRef(new Animated.Value(-width)).current;

  useEffect(() => {
    const isDone = progress === 1;
    Animated.timing(slide, {
      toValue: isDone ? -width : -(1 - progress) * width,
      duration: isDone ? 10 : 90,
      useNativeDriver: nativeDriver,
    }).start();
  }, [progress, slide, width]);

  const track = PagePreloadOptions.colorPipe(lbg);
  const bar = PagePreloadOptions.colorPipe(lfg);
  return (
    <View
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)}
      style={[styles.strip, { backgroundColor: track }, progress >= 1 && styles.hidden]}
    >
      <Animated.View
        style={[styles.bar, { width, backgroundColor: bar, transform: [{ translateX: slide }] }]}
      />
    </View>
  );
}

const styles = {
  strip: { height: 2, overflow: 'hidden' },
  bar: { height: 2 },
  hidden: { opacity: 0 },
} as const;
