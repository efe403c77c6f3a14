import { useEffect, useRef } from 'react';
import { Animated, Easing, Platform, Pressable, Text, View } from 'react-native';
import { joinParts, type Parts } from '@/app/scanner/parts';
import { t } from '@/i18n/translate';
import { color, Image, icon, Progress, StyleSheet } from '@/ui';

const FRAME_SIZE = 200;
const LINE_WAY = 198;
const LINE_DURATION = 2500;

/** The line that wanders through the frame while the camera looks for a code. */
function ScanLine() {
  const position = useRef(new Animated.Value(0)).current;

  useEffect(() => {
    const moveTo = (toValue: number) =>
      Animated.timing(position, {
        toValue,
        duration: LINE_DURATION,
        easing: Easing.linear,
        useNativeDriver: Platform.OS !== 'web',
      });
    const movement = Animated.loop(
      Animated.sequence([moveTo(StyleSheet.getScaledValue('top', LINE_WAY)), moveTo(0)]),
    );
    movement.start();
    return () => movement.stop();
  }, [position]);

  return (
    <Animated.View style={[styles.line, { transform: [{ translateY: position }] }]}>
      <Image source={icon.scanLine} style={styles.lineImage} resizeMode="stretch" />
    </Animated.View>
  );
}

const CORNERS = [
  { name: 'cornerLeftTop', place: { left: 0, top: 0 } },
  { name: 'cornerRightTop', place: { right: 0, top: 0 } },
  { name: 'cornerRightBottom', place: { right: 0, bottom: 0 } },
  { name: 'cornerLeftBottom', place: { left: 0, bottom: 0 } },
] as const;

interface Props {
  tip: string;
  subTip?: string;
  /** The parts of a long text that have been read. */
  parts?: Parts;
  hasCorners?: boolean;
  isTorchOn: boolean;
  onToggleTorch: () => void;
}

/** Lies over the camera's picture, dark but for the frame in its middle, and lets touches through to it. */
export function ScanFrame({ tip, subTip, parts = [], hasCorners, isTorchOn, onToggleTorch }: Props) {
  const readCount = parts.filter((part) => part !== undefined).length;
  const isCollecting = parts.length > 0 && joinParts(parts) === undefined;
  return (
    <View style={styles.fill} pointerEvents="box-none">
      <View pointerEvents="none" style={styles.mask} />
      <View pointerEvents="none" style={styles.middle}>
        <View style={styles.mask} />
        <View style={styles.frame}>
          <ScanLine />
          {hasCorners &&
            CORNERS.map(({ name, place }) => (
              <Image key={name} source={icon[name]} style={[styles.corner, place]} />
            ))}
        </View>
        <View style={styles.mask} />
      </View>
      <View pointerEvents="box-none" style={[styles.mask, styles.below]}>
        <Text style={styles.tip}>{tip}</Text>
        {subTip ? <Text style={styles.subTip}>{subTip}</Text> : null}
        {isCollecting && (
          <View style={styles.progress}>
            <Text style={styles.subTip}>{t('v1_migration_scan_qrcode')}</Text>
            <Progress
              progress={readCount / parts.length}
              color={color.main}
              backgroundColor={color.white}
              style={styles.bar}
            />
          </View>
        )}
        <Pressable
          accessibilityRole="switch"
          accessibilityLabel={t('flashlight')}
          aria-checked={isTorchOn}
          hitSlop={10}
          style={styles.torch}
          onPress={onToggleTorch}
        >
          <Image source={isTorchOn ? icon.light : icon.lightClose} style={styles.torchIcon} />
        </Pressable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { position: 'absolute', left: 0, right: 0, top: 0, bottom: 0 },
  mask: { flex: 1, backgroundColor: 'rgba(0, 0, 0, 0.6)' },
  middle: { flexDirection: 'row', height: FRAME_SIZE },
  frame: { width: FRAME_SIZE, height: FRAME_SIZE, overflow: 'hidden' },
  line: { position: 'absolute', left: 0, right: 0, top: 0 },
  lineImage: { width: FRAME_SIZE, height: 2 },
  corner: { position: 'absolute' },
  below: { alignItems: 'center', paddingTop: 24, paddingHorizontal: 32 },
  tip: { fontSize: 15, lineHeight: 22, textAlign: 'center', color: color.white },
  subTip: { marginTop: 6, fontSize: 13, lineHeight: 18, textAlign: 'center', color: color.t7 },
  progress: { alignItems: 'center', marginTop: 10 },
  bar: { width: 119, marginTop: 10 },
  torch: { position: 'absolute', bottom: 48 },
  torchIcon: { width: 32, height: 32 },
});
