import { HeaderHeightContext } from '@react-navigation/elements';
import { type ReactNode, useContext } from 'react';
import { ScrollView, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { color } from '@/ui/style';
import { size } from '@/ui/theme/size';
import { useModalContext } from './context';

interface LayoutProps {
  style?: StyleProp<ViewStyle>;
  /** The sheet's header lies over the content. */
  isTransparentHeader?: boolean;
  scrollEnabled?: boolean;
  children?: ReactNode;
}

/** The body of a sheet. */
export function Layout({ style, isTransparentHeader = false, scrollEnabled = true, children }: LayoutProps) {
  const headerHeight = useContext(HeaderHeightContext) ?? 0;
  const { offset = 0 } = useModalContext();
  // On iPhones the sheets themselves keep the home indicator free.
  const insets = useContext(SafeAreaInsetsContext);
  const systemBar = size.safeAreaBottomHeight > 0 ? 0 : (insets?.bottom ?? 0);
  return (
    <View
      style={[
        styles.body,
        { paddingTop: isTransparentHeader ? headerHeight : 0, paddingBottom: offset + systemBar },
        style,
      ]}
    >
      <ScrollView scrollEnabled={scrollEnabled} keyboardShouldPersistTaps="handled" style={styles.scroll}>
        {children}
      </ScrollView>
    </View>
  );
}

/** The strip with the grab bar at the top of a sheet. */
export const GestureHeader = ({ gestureHeaderStyle }: { gestureHeaderStyle?: StyleProp<ViewStyle> }) => (
  <View style={[styles.strip, gestureHeaderStyle]}>
    <View style={styles.bar} />
  </View>
);

interface GestureLayoutProps extends LayoutProps {
  title?: string;
  titleStyle?: StyleProp<ViewStyle>;
  gestureHeaderStyle?: StyleProp<ViewStyle>;
}

export function GestureLayout({ title, titleStyle, gestureHeaderStyle, ...layout }: GestureLayoutProps) {
  return (
    <>
      <GestureHeader gestureHeaderStyle={gestureHeaderStyle} />
      {title ? (
        <View style={[styles.titleRow, titleStyle]}>
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
        </View>
      ) : null}
      <Layout {...layout} />
    </>
  );
}

const row: ViewStyle = { alignItems: 'center', justifyContent: 'center', backgroundColor: color.ground };
const title: TextStyle = { fontSize: 17, color: color.t2 };

// Device points: these stay the same on every phone.
const styles = {
  body: { flex: 1, alignItems: 'stretch', justifyContent: 'flex-start', backgroundColor: color.white },
  scroll: { flex: 1 },
  strip: { ...row, height: 20, width: '100%' },
  bar: { width: 35, height: 5, borderRadius: 5, backgroundColor: '#C4C9D9' },
  titleRow: { ...row, height: 44 },
  title,
} satisfies Record<string, ViewStyle | TextStyle>;
