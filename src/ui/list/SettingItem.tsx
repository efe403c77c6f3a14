import { memo, type ReactNode } from 'react';
import {
  Platform,
  Pressable,
  type StyleProp,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { innerFocusRing } from '@/ui/theme/focusRing';
import { RowTitle } from './RowTitle';

interface Props {
  title?: string;
  description?: string;
  thumb?: ImageSource;
  onPress?: () => void;
  /** Given where one of several rows is chosen. */
  isChosen?: boolean;
  hasArrow?: boolean;
  /** A text or an element at the right. */
  extraAfter?: ReactNode;
  /** Keeps the room of an arrow after the value. */
  hasPlaceholder?: boolean;
  testID?: string;
  accessibilityLabel?: string;
  style?: {
    touchStyle?: StyleProp<ViewStyle>;
    borderStyle?: StyleProp<ViewStyle>;
    contentStyle?: StyleProp<ViewStyle>;
    titleStyle?: StyleProp<TextStyle>;
    descStyle?: StyleProp<TextStyle>;
  };
}

const RIPPLE = { color: color.underlayColor, foreground: true };

/** A row of settings: title, description, value at the right, arrow. */
export const SettingItem = memo(function SettingItem({
  title,
  description,
  thumb,
  onPress,
  isChosen,
  hasArrow = true,
  extraAfter,
  hasPlaceholder = false,
  testID,
  accessibilityLabel,
  style = {},
}: Props) {
  const isText = typeof extraAfter === 'string' || typeof extraAfter === 'number';
  const renderRow = (isPressed: boolean) => (
    <View style={[styles.row, isPressed && styles.pressed, style.borderStyle]}>
      {thumb ? <Image source={thumb} style={styles.thumb} /> : null}
      <View style={[styles.content, style.contentStyle]}>
        <View style={styles.texts}>
          <Text style={[styles.title, style.titleStyle]}>{title}</Text>
          {description ? <Text style={[styles.description, style.descStyle]}>{description}</Text> : null}
        </View>
        <View style={[styles.value, isText ? styles.textValue : styles.fixedValue]}>
          {isText ? (
            <Text numberOfLines={1} style={styles.valueText}>
              {extraAfter}
            </Text>
          ) : (
            extraAfter
          )}
          {hasArrow ? <Image source={icon.arrowRightGray} style={styles.arrow} /> : null}
          {hasPlaceholder ? <View style={styles.arrow} /> : null}
        </View>
      </View>
    </View>
  );

  return (
    <RowTitle.Provider value={title}>
      {onPress ? (
        <Pressable
          accessibilityRole={isChosen === undefined ? 'button' : 'radio'}
          aria-checked={isChosen}
          accessibilityLabel={accessibilityLabel}
          testID={testID}
          android_ripple={RIPPLE}
          onPress={onPress}
          style={[styles.ground, style.touchStyle]}
        >
          {({ pressed }) => renderRow(pressed && Platform.OS !== 'android')}
        </Pressable>
      ) : (
        <View testID={testID} style={[styles.ground, style.touchStyle]}>
          {renderRow(false)}
        </View>
      )}
    </RowTitle.Provider>
  );
});

/** The line between two rows of settings. */
export const SettingItemBorder = () => <View style={styles.border} />;

const styles = StyleSheet.create({
  // A ground of the row itself would hide the ring of the keyboard's focus.
  ground: { backgroundColor: color.white, ...innerFocusRing },
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    marginBottom: Platform.OS === 'android' ? size.pixel : 0,
  },
  pressed: { backgroundColor: color.t6 },
  thumb: { marginLeft: 20 },
  content: {
    flex: 1,
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    marginLeft: 20,
    paddingRight: 20,
  },
  texts: { minWidth: 50, flexShrink: 1, paddingVertical: 6 },
  title: { color: color.t2, fontSize: 15 },
  description: { color: color.label, fontSize: 11, lineHeight: 21 },
  value: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  textValue: { flex: 1, minWidth: 60 },
  // A long title breaks before it reaches a switch or the arrow; only a very wide value gives way as well.
  fixedValue: { flexGrow: 1, flexShrink: 0.01 },
  valueText: {
    flexShrink: 1,
    paddingLeft: 16,
    color: color.t4,
    fontSize: 16,
    lineHeight: 24,
    textAlign: 'right',
  },
  arrow: { width: 16, height: 16, marginLeft: 10 },
  border: { height: size.pixel, marginLeft: 20, backgroundColor: color.t8 },
});
