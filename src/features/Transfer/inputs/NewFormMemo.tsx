import { type Ref, useImperativeHandle, useRef } from 'react';
import { type StyleProp, type TextInput, type TextInputProps, View, type ViewStyle } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { TextField } from '@/ui/form/TextField';
import { color, StyleSheet, size } from '@/ui/style';

export interface MemoFieldHandle {
  focus: () => void;
}

export interface NewFormMemoProps extends TextInputProps {
  ref?: Ref<MemoFieldHandle>;
  onChangeText?: (text: string) => void;
  containerStyle?: StyleProp<ViewStyle>;
  chainType?: ChainType;
}

/** A note to the transaction, below the amount. */
export function NewFormMemo({ ref, containerStyle, chainType: _, ...field }: NewFormMemoProps) {
  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => ({ focus: () => input.current?.focus() }));
  return (
    <View style={[styles.box, containerStyle]}>
      <TextField
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        {...field}
        ref={input}
        placeholder={t('memo')}
        style={styles.input}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    height: 50,
    paddingHorizontal: 20,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    borderBottomLeftRadius: 8,
    borderBottomRightRadius: 8,
    backgroundColor: color.white,
  },
  input: {
    flex: 1,
    padding: 0,
    color: color.t2,
    fontSize: 14,
  },
});
