import { useEffect, useRef } from 'react';
import { Animated, Text, View } from 'react-native';
import { color, Image, icon, StyleSheet } from '@/ui';
import { nativeDriver } from '@/ui/nativeDriver';

const BEAT = 600;

function useBeat() {
  const beat = useRef(new Animated.Value(0.3)).current;
  useEffect(() => {
    const to = (toValue: number) =>
      Animated.timing(beat, { toValue, duration: BEAT, useNativeDriver: nativeDriver });
    const loop = Animated.loop(Animated.sequence([to(1), to(0.3)]));
    loop.start();
    return () => loop.stop();
  }, [beat]);
  return beat;
}

/** Fills the page until the DApp has been reached. */
export function Connecting({ text }: { text: string }) {
  const opacity = useBeat();
  return (
    <View accessibilityRole="progressbar" accessibilityLabel={text} style={styles.page}>
      <View style={styles.row}>
        <Image source={icon.walletConnectLogo} style={styles.logo} />
        <Animated.View style={{ opacity }}>
          <Image source={icon.connect} style={styles.dots} />
        </Animated.View>
        <Image source={icon.velmoraLogo} style={styles.logo} />
      </View>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 30,
    paddingBottom: '30%',
    backgroundColor: color.t9,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 18 },
  logo: { width: 56, height: 56, borderRadius: 14 },
  dots: { width: 50, height: 10 },
  text: { marginTop: 24, color: color.t4, fontSize: 15, lineHeight: 21, textAlign: 'center' },
});
