/*
 * Draws the bar at the top of a popup from a plain description: either a search field alone, or a
 * title between two slots that act as buttons. `PopupHeader` picks the form, `Slot` draws each
 * side and `nameOf` finds what a screen reader calls it. A second line under the title hands the
 * middle over to `NavTitle`.
 */
import { isValidElement, type ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { color, icon, StyleSheet } from '@/ui/style';
import { NavTitle } from './NavTitle';
import { SearchInput, type SearchInputProps } from './SearchInput';

export interface PopupHeaderSlot {
  /** A text or an element. */
  content?: ReactNode;
  /**
   * Without it the slot still looks and reads as a button, but a press does nothing.
   */
  action?: () => void;
  style?: StyleProp<ViewStyle>;
  /** Names an element that does not name itself. */
  accessibilityLabel?: string;
  /** It confirms what stands below, or leads past what does. */
  isConfirming?: boolean;
}

export interface PopupHeaderDescription {
  title?: string;
  subTitle?: string;
  left?: PopupHeaderSlot | null;
  right?: PopupHeaderSlot | null;
  /** The header is a search field alone. */
  searchInput?: SearchInputProps;
}

export interface PopupHeaderProps {
  header?: PopupHeaderDescription;
  /**
   * Reaches the plain title only; with a `subTitle`, `NavTitle` draws both lines and doesn't get
   * it.
   */
  titleStyle?: StyleProp<TextStyle>;
  headerStyle?: StyleProp<ViewStyle>;
}

/**
 * Looked up by the identity of the image source, so an icon must be the very value from `icon`. It
 * holds text keys, not texts, so that translation happens at render.
 */
const iconTexts = new Map<unknown, TextKey>([
  [icon.close, 'close'],
  [icon.listClose, 'close'],
  [icon.back, 'back'],
]);

function nameOf({ content, accessibilityLabel }: PopupHeaderSlot): string | undefined {
  // A given label wins. Text content gets no label here, as it can be read out itself.
  if (accessibilityLabel || !isValidElement<{ source?: unknown }>(content)) return accessibilityLabel;
  const text = iconTexts.get(content.props.source);
  return text && t(text);
}

function Slot({ side, slot }: { side: 'left' | 'right'; slot?: PopupHeaderSlot | null }) {
  // An empty slot keeps its minimum width of 44, so a title with a button on one side only stays
  // in the middle.
  if (!slot) return <View style={styles.slot} />;
  const { content, action, style } = slot;
  // Native text must stand inside a `Text`; elements are drawn as they are.
  const isText = typeof content === 'string' || typeof content === 'number';
  return (
    <View style={[styles.slot, style]}>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={nameOf(slot)}
        testID={`popupHeader-${side}`}
        onPress={() => action?.()}
        style={styles.touch}
      >
        {isText ? <Text style={styles.text}>{content}</Text> : content}
      </TouchableOpacity>
    </View>
  );
}

/** The top of popups and half-height sheets. */
export function PopupHeader({ header, titleStyle, headerStyle }: PopupHeaderProps) {
  if (!header) return null;
  const { title, subTitle, left, right, searchInput } = header;
  // The search field wins over everything else: title and slots given beside it are not drawn.
  if (searchInput) {
    return (
      <View style={[styles.row, headerStyle]}>
        <SearchInput {...searchInput} containerStyle={[styles.search, searchInput.containerStyle]} />
      </View>
    );
  }
  return (
    <View style={[styles.row, headerStyle]}>
      <Slot side="left" slot={left} />
      {subTitle ? (
        <NavTitle title={title} subTitle={subTitle} subTitleColor={styles.subTitle} />
      ) : (
        <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, titleStyle]}>
          {title}
        </Text>
      )}
      <Slot side="right" slot={right} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingTop: 6,
  },
  slot: { minWidth: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  touch: { minWidth: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  text: { paddingHorizontal: 15 },
  title: { flex: 1, color: color.t13, fontSize: 15, textAlign: 'center' },
  subTitle: { color: color.t13 },
  search: { flex: 1 },
});
