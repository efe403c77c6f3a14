import { type Ref, useCallback, useImperativeHandle, useRef, useState } from 'react';
import {
  type StyleProp,
  Text,
  type TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '@/i18n/translate';
import { TextField } from '@/ui/form/TextField';
import { useTextHeight } from '@/ui/form/useTextHeight';
import { color, StyleSheet } from '@/ui/style';
import { AddressTips, type AddressTipsProps } from './AddressTips';
import type { ReceiverTips } from './receiverTips';

export interface AddressTipsInputProps
  extends Omit<AddressTipsProps, 'value'>,
    Omit<TextInputProps, 'value' | 'style'> {
  ref?: Ref<TextInput>;
  value?: string;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
}

const LINE_HEIGHT = StyleSheet.getScaledValue('lineHeight', 21);

/** A field for an address or a name, with what is known about it; a name's address stands below in full. */
export function AddressTipsInput({
  ref,
  network,
  chainId,
  chainType,
  value = '',
  onlyENS,
  handleAddressChange,
  editable = true,
  containerStyle,
  inputStyle,
  numberOfLines = 1,
  onFocus,
  onBlur,
  ...field
}: AddressTipsInputProps) {
  const [isTyping, setIsTyping] = useState(false);
  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => input.current as TextInput);
  const [resolved, setResolved] = useState({ text: '', address: '' });
  const takeTips = useCallback(
    (tips: ReceiverTips, text: string) => {
      setResolved({ text, address: tips.nameService?.address ?? '' });
      handleAddressChange?.(tips, text);
    },
    [handleAddressChange],
  );

  const resolvedAddress = resolved.text === value ? resolved.address : '';
  // The address takes the room of the empty lines.
  const leastHeight = (resolvedAddress ? 1 : numberOfLines) * LINE_HEIGHT;
  const [textHeight, setTextHeight] = useState(LINE_HEIGHT);
  const heightProps = useTextHeight(
    input,
    field.multiline ? (height) => setTextHeight(Math.ceil(height)) : undefined,
  );

  return (
    <View style={[styles.container, containerStyle]}>
      <View style={styles.row}>
        <TextField
          accessibilityLabel={field.placeholder ?? t('input_address')}
          autoCapitalize="none"
          autoComplete="off"
          autoCorrect={false}
          placeholder={t('input_address')}
          spellCheck={false}
          {...field}
          {...heightProps}
          ref={input}
          onFocus={(event) => {
            setIsTyping(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setIsTyping(false);
            onBlur?.(event);
          }}
          editable={editable}
          value={value}
          style={[
            styles.input,
            field.multiline && { height: Math.max(leastHeight, textHeight) },
            { color: editable ? color.t2 : color.t5 },
            inputStyle,
          ]}
        />
        <AddressTips
          network={network}
          chainId={chainId}
          value={value}
          chainType={chainType}
          handleAddressChange={takeTips}
          onlyENS={onlyENS}
          isTyping={isTyping}
        />
      </View>
      {resolvedAddress ? (
        <Text selectable testID="resolvedAddress" aria-live="polite" style={styles.resolved}>
          {resolvedAddress}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, minWidth: 0 },
  row: { flexDirection: 'row', alignItems: 'center' },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 21,
    padding: 0,
    fontSize: 15,
    lineHeight: 21,
    textAlignVertical: 'center',
  },
  resolved: { marginTop: 4, color: color.t13, fontSize: 12, lineHeight: 17 },
});
