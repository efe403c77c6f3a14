import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { textOverflow } from '@/base/format/text';
import { CacheImage } from '@/features/Common/CacheImage';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import type { ImageSource } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { PRESSED } from './EntryBar';
import { getIconResource, withOfflineColor, withOfflineIcon, withOfflineText } from './looks';

interface Props {
  startIcon: ImageSource;
  title: string;
  /** Laid over the icon. */
  attachElement?: ReactNode;
  isOffline?: boolean;
  style?: StyleProp<ViewStyle>;
  onPress: () => void;
}

const MAX_LENGTH = 10;
/** From here on a title shrinks to fit. */
const LONG_TITLE = 12;

/** One shortcut: an icon with its label. */
export const EntryBarItem = ({
  startIcon,
  title,
  attachElement,
  isOffline = false,
  style,
  onPress,
}: Props) => (
  <PlatformTouchable
    // A title that shows whole is read with the count at its icon.
    accessibilityLabel={title.length > MAX_LENGTH ? withOfflineText(isOffline, title) : undefined}
    underlayColor={PRESSED}
    style={[styles.item, style]}
    onPress={onPress}
  >
    <View>
      <CacheImage
        source={getIconResource(withOfflineIcon(isOffline, startIcon))}
        defaultSource={icon.functionBarPlaceholder}
        style={styles.icon}
      />
      {attachElement}
    </View>
    <Text
      numberOfLines={1}
      adjustsFontSizeToFit={withOfflineText(isOffline, title).length > LONG_TITLE}
      style={[styles.title, { color: withOfflineColor(isOffline) }]}
    >
      {withOfflineText(isOffline, textOverflow(title, MAX_LENGTH))}
    </Text>
  </PlatformTouchable>
);

/** The count at the corner of an entry's icon. */
export const StatusBar = ({ newsCount }: { newsCount: number | string }) => (
  <View style={styles.bubble}>
    <Text style={styles.count}>{newsCount}</Text>
  </View>
);

const styles = StyleSheet.create({
  item: { flex: 1, height: '100%', alignItems: 'center', justifyContent: 'center', paddingHorizontal: 2 },
  icon: { width: 24, height: 24 },
  title: { marginTop: 5, fontSize: 11, lineHeight: 15, textAlign: 'center' },
  bubble: {
    position: 'absolute',
    top: -8,
    left: 14,
    minWidth: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 9,
    backgroundColor: color.info,
  },
  count: { fontSize: 13, lineHeight: 18, color: color.white },
});
