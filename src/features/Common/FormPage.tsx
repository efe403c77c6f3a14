import { type ReactNode, useRef } from 'react';
import { ScrollView, type ScrollViewProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, StyleSheet, size } from '@/ui/style';
import { KeyboardFrame, revealFocusedField, useIsKeyboardOpen } from './keyboard';

interface Props extends Pick<ScrollViewProps, 'refreshControl'> {
  /** What stays below the scrolling form, above the keyboard too. */
  footer?: ReactNode;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A page with fields: the one in use and the footer stay clear of the keyboard. */
export function FormPage({ footer, refreshControl, style, contentStyle, children }: Props) {
  const view = useRef<ScrollView>(null);
  const offset = useRef(0);
  const reveal = () => revealFocusedField(view.current, offset.current);

  return (
    <KeyboardFrame style={[styles.page, style]}>
      <ScrollView
        ref={view}
        refreshControl={refreshControl}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="interactive"
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => {
          offset.current = nativeEvent.contentOffset.y;
        }}
        // The view gets lower when the keyboard comes up.
        onLayout={reveal}
        style={styles.form}
      >
        <View style={contentStyle} onFocus={() => setTimeout(reveal, FOCUS_DELAY)}>
          {children}
        </View>
      </ScrollView>
      {footer}
    </KeyboardFrame>
  );
}

/** What a focused field shows below itself is there by then. */
const FOCUS_DELAY = 50;

/** The white bar at the end of a page; its bottom room is that of the system's gesture bar. */
export function BottomBar({ style, children }: Pick<Props, 'style' | 'children'>) {
  const inset = useBottomInset();
  const isKeyboardOpen = useIsKeyboardOpen();
  return <View style={[styles.bar, { paddingBottom: isKeyboardOpen ? 0 : inset }, style]}>{children}</View>;
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  form: { flex: 1 },
  bar: { backgroundColor: color.white, borderTopWidth: size.pixel, borderTopColor: color.t8 },
});
