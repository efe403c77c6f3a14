import { memo, type ReactNode } from 'react';
import {
  type ImageStyle,
  type StyleProp,
  Text,
  type TextStyle,
  TouchableHighlight,
  View,
  type ViewStyle,
} from 'react-native';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { innerFocusRing } from '@/ui/theme/focusRing';
import { RowTitle, textOf } from './RowTitle';

interface Props {
  /** A text or an element. */
  title?: ReactNode;
  textStyle?: StyleProp<TextStyle>;
  description?: string;
  /** A picture of the app, a web address, or an element with `thumbIsComponent`. */
  thumb?: ImageSource | ReactNode;
  thumbIsComponent?: boolean;
  thumbStyle?: StyleProp<ImageStyle>;
  extraBefore?: ReactNode;
  extraBeforeStyle?: StyleProp<ViewStyle>;
  extraAfter?: ReactNode;
  extraAfterStyle?: StyleProp<ViewStyle>;
  hasArrow?: boolean;
  align?: TextStyle['textAlign'];
  onPress?: () => void;
  /** Given where one of several rows is chosen. */
  isChosen?: boolean;
  disabled?: boolean;
  underlayColor?: string;
  testID?: string;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
}

const isText = (node: ReactNode) => typeof node === 'string' || typeof node === 'number';
const renderExtra = (node: ReactNode) => (isText(node) ? <Text style={styles.extra}>{node}</Text> : node);

/** A general row: picture, title over description, what the owner puts at both ends, arrow. */
export const ListItem = memo(function ListItem({
  title,
  textStyle,
  description,
  thumb,
  thumbIsComponent = false,
  thumbStyle,
  extraBefore,
  extraBeforeStyle,
  extraAfter,
  extraAfterStyle,
  hasArrow = true,
  align = 'left',
  onPress,
  isChosen,
  disabled = false,
  underlayColor = '#ececec',
  testID,
  style,
  contentStyle,
}: Props) {
  const renderThumb = () => {
    if (thumbIsComponent) return thumb as ReactNode;
    const source = typeof thumb === 'string' ? { uri: thumb } : (thumb as ImageSource);
    return thumb ? <Image source={source} style={[styles.thumb, thumbStyle]} /> : null;
  };
  const row = (
    <View style={[styles.row, style]} testID={onPress && !disabled ? undefined : testID}>
      <View style={extraBeforeStyle}>{renderExtra(extraBefore)}</View>
      {renderThumb()}
      <View style={[styles.content, contentStyle]}>
        {isText(title) ? (
          <Text numberOfLines={1} style={[styles.title, { textAlign: align }, textStyle]}>
            {title}
          </Text>
        ) : (
          title
        )}
        {description ? <Text style={styles.description}>{description}</Text> : null}
      </View>
      <View style={extraAfterStyle}>{renderExtra(extraAfter)}</View>
      {hasArrow ? <Image source={icon.forward} style={styles.arrow} /> : null}
    </View>
  );

  return (
    <RowTitle.Provider value={textOf(title)}>
      {onPress && !disabled ? (
        <TouchableHighlight
          accessibilityRole={isChosen === undefined ? 'button' : 'radio'}
          aria-checked={isChosen}
          underlayColor={underlayColor}
          style={innerFocusRing}
          onPress={onPress}
          testID={testID}
        >
          {row}
        </TouchableHighlight>
      ) : (
        row
      )}
    </RowTitle.Provider>
  );
});

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    padding: 10,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  thumb: { width: 34, height: 34, marginRight: 8, borderRadius: 4 },
  content: { flex: 1 },
  title: { marginRight: 16, color: color.t2, fontSize: 15, lineHeight: 22 },
  description: { color: color.t4, fontSize: 12, lineHeight: 14 },
  extra: { color: color.t4, fontSize: 16, lineHeight: 24 },
  arrow: { width: 16, height: 16, marginLeft: 10 },
});
