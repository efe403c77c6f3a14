import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { CacheImage, type CacheImageProps } from '@/features/Common/CacheImage';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  testID: string;
  logo: CacheImageProps['source'];
  underlayColor?: string;
  /** The row, with its height. */
  style: StyleProp<ViewStyle>;
  /** What stands beside the logo, above the line. */
  contentStyle?: StyleProp<ViewStyle>;
  hasLine?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/** A row of a list of tokens or protocols: the round logo, then its texts over a thin line. */
export const LogoRow = ({
  testID,
  logo,
  underlayColor = color.highlightColor,
  style,
  contentStyle,
  hasLine = true,
  onPress,
  children,
}: Props) => (
  <PlatformTouchable
    testID={testID}
    underlayColor={underlayColor}
    style={[styles.row, style]}
    onPress={onPress}
  >
    <CacheImage
      source={logo}
      defaultSource={icon.tokenPlaceholder}
      style={styles.logo}
      containerStyle={styles.logoBox}
    />
    <View style={[styles.content, hasLine && styles.line, contentStyle]}>{children}</View>
  </PlatformTouchable>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingLeft: 15 },
  logo: { width: 40, height: 40, borderRadius: 20 },
  logoBox: { width: 40, height: 40, marginRight: 12 },
  content: {
    flex: 1,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingRight: 15,
  },
  line: { borderBottomWidth: size.pixel, borderBottomColor: color.line },
});
