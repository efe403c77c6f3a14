/*
 * Wraps the app's text field as a search box with a magnifier and, if a text for it is given, a
 * cancel word. It holds no text of its own: `value` and the change handlers pass through to the
 * field with the rest of the props, and the search key reports the value of the latest render.
 */
import { memo, type Ref } from 'react';
import {
  type ImageStyle,
  Keyboard,
  Pressable,
  type StyleProp,
  Text,
  type TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { TextField } from '@/ui/form/TextField';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';

export interface SearchInputProps extends Omit<TextInputProps, 'style'> {
  ref?: Ref<TextInput>;
  /** Called with the text on the keyboard's search key. */
  onSearch?: (text: string | undefined) => void;
  /** When false, the search key closes the keyboard. */
  keyboardShouldPersist?: boolean;
  /** Without it there is no cancel word. */
  cancelText?: string;
  /**
   * Reached only through the cancel word, so it needs a `cancelText` that isn't empty. Clearing
   * the text is left to the owner.
   */
  onCancel?: () => void;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  iconSearchStyle?: StyleProp<ImageStyle>;
  cancelStyle?: StyleProp<ViewStyle>;
  cancelTextStyle?: StyleProp<TextStyle>;
}

export const SearchInput = memo(function SearchInput({
  onSearch,
  keyboardShouldPersist,
  cancelText,
  onCancel,
  containerStyle,
  inputStyle,
  iconSearchStyle,
  cancelStyle,
  cancelTextStyle,
  ...field
}: SearchInputProps) {
  const search = () => {
    // Only an explicit false counts; left unset, nothing is dismissed here.
    if (keyboardShouldPersist === false) Keyboard.dismiss();
    // Undefined when the owner passes no `value`, even if something was typed.
    onSearch?.(field.value);
  };

  // The field's props come after the defaults, so a caller can change each of them; an
  // `onSubmitEditing` of its own replaces `search`, and `onSearch` is then not called.
  return (
    <View style={[styles.row, containerStyle]}>
      <View style={styles.field}>
        <TextField
          autoCorrect={false}
          autoCapitalize="none"
          returnKeyType="search"
          clearButtonMode="while-editing"
          onSubmitEditing={search}
          {...field}
          style={[styles.input, inputStyle]}
        />
        <View style={styles.magnifier}>
          <Image source={icon.search} style={[size.iconMini, iconSearchStyle]} />
        </View>
      </View>
      {cancelText ? (
        <Pressable
          accessibilityRole="button"
          testID="searchCancel"
          onPress={() => onCancel?.()}
          style={cancelStyle}
        >
          <Text numberOfLines={1} style={[styles.cancel, cancelTextStyle]}>
            {cancelText}
          </Text>
        </Pressable>
      ) : null}
    </View>
  );
});

/**
 * The input's left padding of 34 keeps the text clear of the magnifier, which lies over it from 12
 * on and lets touches through to the field. The row's 37 is the input's 30 and the 7 below it.
 */
const styles = StyleSheet.create({
  row: {
    height: 37,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 8,
    paddingRight: 2,
    paddingBottom: 7,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.white,
  },
  field: { flex: 1 },
  input: {
    height: 30,
    paddingLeft: 34,
    paddingRight: 20,
    paddingVertical: 0,
    borderRadius: 100,
    backgroundColor: color.t9,
    color: color.t2,
    fontSize: 13,
  },
  magnifier: { position: 'absolute', left: 12, top: 7, pointerEvents: 'none' },
  cancel: {
    height: 30,
    paddingTop: 2,
    paddingHorizontal: 10,
    color: color.main,
    fontSize: 16,
    lineHeight: 26,
    letterSpacing: 0.28,
    textAlign: 'right',
  },
});
