import { type ReactNode, useEffect } from 'react';
import { Animated, Platform, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { LottieLoading } from '@/ui/buttons/LottieLoading';
import { Spin } from '@/ui/buttons/Spin';
import { Image } from '@/ui/icon/Image';
import { nativeDriver } from '@/ui/nativeDriver';
import { color, icon, StyleSheet, size } from '@/ui/style';

export interface ToastOptions {
  type?: 'info' | 'warning' | 'loading' | 'success';
  message?: string | readonly string[];
  /** Where an alert-model box stands. */
  align?: 'top' | 'center' | 'bottom';
  model?: 'banner' | 'alert';
  duration?: number;
  /** A longer text is cut. */
  numberOfLines?: number;
  onClose?: () => void;
  /** What lies below stays within reach; of alerts those that only tell something do so anyway. */
  letsTouchesPass?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  /** Drawn after the texts of a banner. */
  elements?: ReactNode;
  /** Older callers still pass it; a banner always moves. */
  animate?: boolean;
}

const linesOf = (message: ToastOptions['message']): readonly string[] =>
  (typeof message === 'object' ? message : [message ?? '']).map(String);

const hasNotch = size.safeAreaBottomHeight > 0;
const topInset = hasNotch ? size.safeAreaTopHeight : size.statusBarHeight;

interface LinesProps extends Pick<ToastOptions, 'message' | 'numberOfLines'> {
  style: StyleProp<TextStyle>;
}

function Lines({ message, numberOfLines, style }: LinesProps) {
  return linesOf(message).map((line, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a toast never change places
    <Text key={index} numberOfLines={numberOfLines} style={style}>
      {line}
    </Text>
  ));
}

const BANNER_COLORS: Record<string, string> = { warning: '#F67676', success: '#6BC7A1' };

/** How far above its place a banner waits. */
export const BANNER_AWAY = -100;

interface BannerProps extends ToastOptions {
  /** The banner's vertical translation. */
  slide: Animated.Value;
}

export function ToastBanner({
  type = 'info',
  message,
  style,
  textStyle,
  containerStyle,
  elements,
  numberOfLines,
  letsTouchesPass,
  slide,
}: BannerProps) {
  useEffect(() => {
    Animated.timing(slide, { toValue: -topInset, duration: 300, useNativeDriver: nativeDriver }).start();
  }, [slide]);

  return (
    <View
      pointerEvents={letsTouchesPass ? 'none' : 'box-none'}
      style={[
        styles.bannerLayer,
        { paddingTop: topInset, minHeight: size.getSafeHeaderHeight(32) },
        containerStyle,
      ]}
    >
      <Animated.View
        role="alert"
        accessibilityLiveRegion="polite"
        style={[
          styles.banner,
          { backgroundColor: BANNER_COLORS[type] ?? color.info },
          style,
          { transform: [{ translateY: slide }] },
        ]}
      >
        {type === 'loading' && (
          <Spin style={styles.bannerSpinner}>
            <Image source={icon.loadingWhite} style={styles.bannerIcon} />
          </Spin>
        )}
        <View style={styles.bannerTexts}>
          <Lines message={message} numberOfLines={numberOfLines} style={[styles.bannerText, textStyle]} />
        </View>
        {elements}
      </Animated.View>
    </View>
  );
}

const PLACES = {
  top: { alignItems: 'flex-start', paddingTop: 58 },
  center: { alignItems: 'center' },
  bottom: { alignItems: 'flex-end', paddingBottom: 100 },
} as const;

export function ToastAlert({
  type = 'info',
  align = 'top',
  message,
  style,
  textStyle,
  containerStyle,
  numberOfLines,
  letsTouchesPass = type === 'info' || type === 'warning',
}: ToastOptions) {
  const lines = linesOf(message);
  return (
    <View
      pointerEvents={letsTouchesPass ? 'none' : 'auto'}
      style={[styles.alertLayer, PLACES[align], containerStyle]}
    >
      <View
        role="alert"
        accessibilityLiveRegion="polite"
        aria-busy={type === 'loading'}
        style={[BOXES[type], style]}
      >
        {type === 'loading' && <LottieLoading />}
        {type === 'success' && <Image source={icon.succeed} style={styles.successIcon} />}
        {type === 'warning' && <Image source={icon.bigWarning} style={styles.warningIcon} />}
        {type === 'loading' || type === 'success' ? (
          lines.some(Boolean) && (
            <Text
              numberOfLines={numberOfLines}
              style={[type === 'loading' ? styles.loadingText : styles.successText, textStyle]}
            >
              {lines.join('')}
            </Text>
          )
        ) : (
          <View style={styles.alertTexts}>
            <Lines
              message={message}
              numberOfLines={numberOfLines}
              style={[type === 'warning' ? styles.warningText : styles.infoText, textStyle]}
            />
          </View>
        )}
      </View>
    </View>
  );
}

const hardShadow = (shadowColor: string): ViewStyle =>
  Platform.OS === 'android'
    ? { elevation: 3 }
    : { shadowColor, shadowOffset: { width: 1, height: 1 }, shadowRadius: 3, shadowOpacity: 0.1 };

const pill: ViewStyle = {
  maxWidth: size.fullScreenWidth * 0.8,
  paddingHorizontal: 23,
  paddingVertical: 10,
  borderRadius: 100,
  backgroundColor: color.main,
  shadowColor: 'rgba(17, 41, 59, 0.2)',
  shadowOffset: { width: 0, height: 2 },
  shadowRadius: 14,
  shadowOpacity: 1,
  elevation: 1,
};

const square: ViewStyle = {
  width: 125,
  minHeight: 125,
  borderRadius: 12,
  backgroundColor: color.white,
  shadowColor: 'rgba(17, 41, 59, 0.35)',
  shadowOffset: { width: 0, height: 4 },
  shadowRadius: 24,
  shadowOpacity: 1,
  elevation: 8,
  paddingHorizontal: 10,
  paddingVertical: 20,
  alignItems: 'center',
  justifyContent: 'center',
};

const styles = StyleSheet.create({
  bannerLayer: { ...size.absoluteFillObject, zIndex: 100, justifyContent: 'flex-start' },
  banner: {
    width: size.fullScreenWidth,
    minHeight: 44 + size.statusBarOffset + (hasNotch ? size.safeAreaTopHeight : 0),
    flexDirection: 'row',
    alignItems: 'center',
    padding: 15,
    paddingTop: (hasNotch ? size.safeAreaTopHeight : 0) + size.statusBarHeight + 10,
    borderBottomLeftRadius: 6,
    borderBottomRightRadius: 6,
    ...hardShadow(color.black),
  },
  bannerSpinner: { marginRight: 7 },
  bannerIcon: { width: 18, height: 18 },
  bannerTexts: { flex: 1, paddingRight: 5 },
  bannerText: { color: color.white, fontSize: 13, lineHeight: 17, textAlign: 'left' },

  alertLayer: { ...size.absoluteFillObject, zIndex: 100, flexDirection: 'row', justifyContent: 'center' },
  alertTexts: { flexShrink: 1 },
  info: pill,
  infoText: { color: color.white, fontSize: 13, textAlign: 'center' },
  warning: { ...pill, ...hardShadow(color.t1), flexDirection: 'row', backgroundColor: color.white },
  warningIcon: { width: 16, height: 16, marginRight: 5, marginTop: 2 },
  warningText: { color: color.red, fontSize: 13, lineHeight: 20, textAlign: 'center' },
  loading: square,
  loadingText: { marginTop: 20, color: color.black, fontSize: 13, textAlign: 'center' },
  success: square,
  successIcon: { width: 56, height: 56 },
  successText: { marginTop: 13, color: color.t13, fontSize: 15, lineHeight: 20, textAlign: 'center' },
});

const BOXES = {
  info: styles.info,
  warning: styles.warning,
  loading: styles.loading,
  success: styles.success,
};
