import { LinearGradient } from 'expo-linear-gradient';
import { Component, type ReactNode, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { Animated, StyleSheet as PlainStyles, Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { captureMessage } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { t } from '@/i18n/translate';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { nativeDriver } from '@/ui/nativeDriver';
import { color, icon } from '@/ui/style';
import { defaultOptions, PagePreloadOptions } from '../bridge/pageOptions';
import { usePageOptions } from './PageOptionsContext';

export interface HeaderHandle {
  /** The page has scrolled to this offset. */
  onScroll: (offset: number) => void;
}

interface Props {
  ref?: Ref<HeaderHandle>;
  title: string;
  canGoBack: boolean;
  goBack: () => void;
  close: () => void;
  showMenu: () => void;
}

const HEIGHT = 44;
const SCROLL_DELAY = 100;

const { colorPipe, addAlphaToHex, numberPipe } = PagePreloadOptions;

function useFade(isTransparent: boolean, distance: number) {
  const fade = useRef(new Animated.Value(isTransparent ? 0 : 1)).current;
  const isActive = useRef(false);
  useEffect(() => {
    const timer = setTimeout(() => {
      isActive.current = true;
    }, SCROLL_DELAY);
    return () => clearTimeout(timer);
  }, []);
  const onScroll = (offset: number) => {
    if (!isActive.current || !distance) return;
    const ratio = offset / distance;
    fade.setValue(offset <= 0 || ratio <= 0.01 ? 0 : Math.min(ratio, 1));
  };
  return { fade, onScroll };
}

function Background({ fade }: { fade: Animated.Value }) {
  const { hbg, trans, trans_y } = usePageOptions();
  const opacity = trans_y ? fade : undefined;
  if (Array.isArray(hbg)) {
    const [first = 'transparent', second = first, ...others] = hbg.map((one) => colorPipe(one));
    return (
      <Animated.View style={[PlainStyles.absoluteFill, { opacity }]}>
        <LinearGradient colors={[first, second, ...others]} style={PlainStyles.absoluteFill} />
      </Animated.View>
    );
  }
  const style = { backgroundColor: colorPipe(hbg), opacity: opacity ?? (trans ? 0 : 1) };
  return <Animated.View style={[PlainStyles.absoluteFill, style]} />;
}

interface ButtonProps {
  source: ImageSource;
  label: string;
  testID: string;
  onPress: () => void;
}

/**
 * The page's colour, or the app's own one where the header's background can be gone: nobody knows what lies behind it
 * then, and without the way out a page could pass for the app.
 */
function useCapsuleColor() {
  const { hfg, trans, trans_y } = usePageOptions();
  const isOwn = Boolean(trans || trans_y);
  return { isOwn, capsuleColor: isOwn ? defaultOptions.hfg : hfg };
}

function CapsuleButton({ source, label, testID, onPress }: ButtonProps) {
  const { capsuleColor } = useCapsuleColor();
  const scale = useRef(new Animated.Value(0.85)).current;
  const spring = (toValue: number, friction: number) =>
    Animated.spring(scale, { toValue, tension: 100, friction, useNativeDriver: nativeDriver }).start();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      testID={testID}
      onPress={onPress}
      onPressIn={() => spring(0.7, 7)}
      onPressOut={() => spring(0.85, 4)}
      style={({ pressed }) => [styles.capsuleButton, pressed && styles.pressed]}
    >
      <Animated.View style={{ transform: [{ scale }] }}>
        <Image source={source} tintColor={addAlphaToHex(capsuleColor, 0.9)} style={styles.capsuleIcon} />
      </Animated.View>
    </Pressable>
  );
}

/** The browser's own header, in the colours of the page. */
export function WebViewHeader({ ref, title, canGoBack, goBack, close, showMenu }: Props) {
  const options = usePageOptions();
  const { top } = useSafeAreaInsets();
  const { hfg, title_left, title_size, trans, trans_y } = options;
  const { fade, onScroll } = useFade(Boolean(trans), numberPipe(trans_y));
  useImperativeHandle(ref, () => ({ onScroll }));

  const { isOwn, capsuleColor } = useCapsuleColor();
  const frame = { borderColor: addAlphaToHex(capsuleColor, 0.2) };
  const titleStyle = {
    color: colorPipe(hfg),
    fontSize: numberPipe(title_size),
    opacity: trans_y ? fade : trans ? 0 : 1,
  };
  const titleText = (
    <Animated.Text
      accessibilityRole="header"
      numberOfLines={1}
      style={[title_left ? styles.leftTitle : styles.title, titleStyle]}
    >
      {title}
    </Animated.Text>
  );

  return (
    <View style={[{ paddingTop: top }, trans ? styles.over : undefined]}>
      <Background fade={fade} />
      <View style={styles.row}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('back')}
          aria-hidden={!canGoBack}
          testID="webViewBack"
          disabled={!canGoBack}
          hitSlop={10}
          onPress={goBack}
          style={styles.back}
        >
          {canGoBack ? (
            <Image source={icon.back} tintColor={addAlphaToHex(hfg, 0.85)} style={styles.backIcon} />
          ) : null}
          {title_left ? titleText : null}
        </Pressable>
        {title_left ? null : titleText}
        <View style={styles.right}>
          <View style={[styles.capsule, frame, isOwn ? styles.ownCapsule : undefined]}>
            <CapsuleButton
              source={icon.webviewMenu}
              label={t('more')}
              testID="webViewMenu"
              onPress={showMenu}
            />
            <View style={[styles.divider, frame]} />
            <CapsuleButton source={icon.close} label={t('close')} testID="webViewClose" onPress={close} />
          </View>
        </View>
      </View>
    </View>
  );
}

function PlainHeader({ title }: { title: string }) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={{ paddingTop: top }}>
      <View style={[styles.row, styles.plain]}>
        <Text numberOfLines={1} style={styles.plainTitle}>
          {title}
        </Text>
      </View>
    </View>
  );
}

/** A page's options must not cost the user the screen: a header that can't be drawn gives way to a plain one. */
export class HeaderBoundary extends Component<
  { title: string; children: ReactNode },
  { hasFailed: boolean }
> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: { componentStack?: string | null }) {
    captureMessage(messageOf(error), {
      tags: { component: componentStack ?? '' },
      extras: { type: 'WebViewHeader' },
    });
  }

  override render() {
    return this.state.hasFailed ? <PlainHeader title={this.props.title} /> : this.props.children;
  }
}

// Device points, as the navigator's own header.
const styles = PlainStyles.create({
  over: { position: 'absolute', top: 0, left: 0, right: 0, zIndex: 2 },
  row: { height: HEIGHT, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 12 },
  back: { flex: 1, minHeight: HEIGHT, flexDirection: 'row', alignItems: 'center' },
  backIcon: { width: 24, height: 24, marginRight: 8 },
  title: { maxWidth: 160, fontWeight: '500', textAlign: 'center' },
  leftTitle: { maxWidth: 210, flexShrink: 1, fontWeight: '500' },
  // On narrow phones the title makes room for the capsule.
  right: { flex: 1, minWidth: 90, alignItems: 'flex-end' },
  capsule: {
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: PlainStyles.hairlineWidth,
    borderRadius: 16,
    overflow: 'hidden',
  },
  ownCapsule: { backgroundColor: defaultOptions.hbg as string },
  capsuleButton: { width: 42, height: 30, alignItems: 'center', justifyContent: 'center' },
  capsuleIcon: { width: 21, height: 21 },
  pressed: { backgroundColor: 'rgba(0, 0, 0, 0.05)' },
  divider: { height: 16, borderLeftWidth: PlainStyles.hairlineWidth },
  plain: { justifyContent: 'center' },
  plainTitle: { fontSize: 17, fontWeight: '500', color: color.t2 },
});
