/*
 * Draws the header shared by the token pages: a back arrow, a search field and an optional text
 * button, below the top safe-area inset. It keeps no text of its own; the page passes the keyword
 * in and learns of changes through callbacks. The mode decides both ends: search mode drops the
 * arrow and offers cancel, while remove and normal keep the arrow beside their own button.
 */
import { Pressable, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type TextKey, t } from '@/i18n/translate';
import { Image, SearchInput } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { ListMode } from './tokenItems';

interface Props {
  /** Says what stands at the right of the field; nothing without one. */
  mode?: ListMode;
  placeholder: string;
  /**
   * Controlled value: a page that lets the user type must feed the text from handleInputChange
   * back in here.
   */
  keyword: string;
  style?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  autoFocus?: boolean;
  /**
   * Lets a page use the field as a mere link. AssetNew opens the search page from it and passes no
   * change handler.
   */
  handleInputFocus?: () => void;
  handleInputChange?: (text: string) => void;
  handleRightBtn?: () => void;
  disabledBtn?: boolean;
}

/**
 * A mode without an entry, such as recommend, gets no right button, the same as no mode at all.
 */
const RIGHT_TEXTS: Partial<Record<ListMode, TextKey>> = {
  [ListMode.search]: 'cancel',
  [ListMode.remove]: 'done',
  [ListMode.normal]: 'manage',
};

/**
 * Exported because AssetNew's plain title bar uses it too; its width of 44 is what that bar's
 * spacer balances.
 */
export const BackButton = () => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={t('back')}
    hitSlop={10}
    onPress={() => NavigationService.pop()}
    style={styles.back}
  >
    <Image source={icon.back} />
  </Pressable>
);

/** The header of a page that searches. */
export function AssetSearchNavBar({
  mode,
  placeholder,
  keyword,
  style,
  inputStyle,
  autoFocus = false,
  handleInputFocus,
  handleInputChange,
  handleRightBtn,
  disabledBtn = false,
}: Props) {
  const { top } = useSafeAreaInsets();
  const rightText = mode && RIGHT_TEXTS[mode];
  return (
    <View style={[styles.bar, { paddingTop: top }, style]}>
      {mode !== ListMode.search && <BackButton />}
      <SearchInput
        testID="searchToken"
        placeholder={placeholder}
        value={keyword}
        autoFocus={autoFocus}
        onFocus={handleInputFocus}
        onChangeText={handleInputChange}
        containerStyle={styles.search}
        inputStyle={inputStyle}
      />
      {rightText ? (
        <Pressable
          accessibilityRole="button"
          aria-disabled={disabledBtn}
          disabled={disabledBtn}
          hitSlop={10}
          onPress={handleRightBtn}
          style={styles.right}
        >
          <Text style={styles.rightText}>{t(rightText)}</Text>
        </Pressable>
      ) : null}
    </View>
  );
}

/**
 * Arrow, field and button share a height of 44, so they line up in the row; the field takes the
 * width that is left.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', backgroundColor: color.white },
  back: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  search: { flex: 1, height: 44, paddingBottom: 0, paddingRight: 12, borderBottomWidth: 0 },
  right: { height: 44, justifyContent: 'center', paddingRight: 15 },
  rightText: { color: color.main, fontSize: 15 },
});
