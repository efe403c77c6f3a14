import { useEffect, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { tt } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

const TICK_MS = 200;
const STEP = 5;

const looks = {
  warning: { backgroundColor: color.red, source: icon.contractRiskBigger },
  tips: { backgroundColor: color.t4, source: icon.tips },
};

/** Says what is known of a token in one line; a long one passes by. */
export function RiskBanner({ message, messageType }: { message?: string; messageType?: string }) {
  const line = useRef<ScrollView>(null);
  const position = useRef(0);
  const [textWidth, setTextWidth] = useState(0);
  const [lineWidth, setLineWidth] = useState(Number.POSITIVE_INFINITY);
  const isLong = textWidth > lineWidth;

  useEffect(() => {
    if (!isLong) return undefined;
    const tick = () => {
      const isOver = position.current > textWidth;
      position.current = isOver ? 0 : position.current + STEP;
      line.current?.scrollTo({ x: position.current, animated: !isOver });
    };
    const timer = setInterval(tick, TICK_MS);
    return () => clearInterval(timer);
  }, [isLong, textWidth]);

  if (!message) return null;
  const { backgroundColor, source } = messageType === 'warning' ? looks.warning : looks.tips;
  return (
    <View accessibilityRole="alert" style={[styles.banner, { backgroundColor }]}>
      <Image source={source} tintColor={color.white} style={styles.icon} />
      <ScrollView
        ref={line}
        horizontal
        scrollEnabled={false}
        showsHorizontalScrollIndicator={false}
        onLayout={({ nativeEvent }) => setLineWidth(nativeEvent.layout.width)}
      >
        <Text
          numberOfLines={1}
          style={styles.text}
          onLayout={({ nativeEvent }) => setTextWidth(nativeEvent.layout.width)}
        >
          {tt(message)}
        </Text>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 32,
    marginBottom: 12,
    paddingHorizontal: 8,
    borderRadius: 6,
  },
  icon: { width: 24, height: 24, marginRight: 6 },
  text: { color: color.white, fontSize: 13, lineHeight: 18 },
});
