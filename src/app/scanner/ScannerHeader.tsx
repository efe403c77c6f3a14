import { Text, View } from 'react-native';
import { color, icon, StyleSheet, size } from '@/ui';
import { type HeaderButton, type HeaderRoute, renderHeaderButtons } from '@/ui/navigation/headerButtons';

interface Props {
  route: HeaderRoute;
  title: string;
  tintColor?: string;
  leftButtons?: readonly HeaderButton[];
  rightButtons?: readonly HeaderButton[];
}

const BACK: HeaderButton = { id: 'back', icon: icon.backWhite };

/** A header without ground, over the camera's picture. */
export function ScannerHeader({ route, title, tintColor = color.white, leftButtons, rightButtons }: Props) {
  return (
    <View style={styles.bar} pointerEvents="box-none">
      <View style={styles.titleBox} pointerEvents="none">
        <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: tintColor }]}>
          {title}
        </Text>
      </View>
      {renderHeaderButtons(route, leftButtons?.length ? leftButtons : [BACK])}
      {renderHeaderButtons(route, rightButtons)}
    </View>
  );
}

const BAR_HEIGHT = 44;
const { ratio } = StyleSheet;

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: size.rawHeaderHeight / ratio - BAR_HEIGHT,
    height: BAR_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  titleBox: {
    position: 'absolute',
    left: 60,
    right: 60,
    top: 0,
    bottom: 0,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { fontSize: 17, fontWeight: '600' },
});
