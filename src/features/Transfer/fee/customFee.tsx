import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { getDecimalKeyboard, readTyped } from '@/features/Transfer/inputs/decimalKeyboard';
import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { TextField } from '@/ui/form/TextField';
import { LiveText } from '@/ui/LiveText';
import { color, StyleSheet, size } from '@/ui/style';
import { MsgType } from './types';

interface FeeInputProps {
  label: string;
  value: string;
  feeUnit?: string;
  msg?: { type: MsgType; text: string } | null;
  onChangeText: (text: string) => void;
}

/** A field for one part of a typed fee. */
export function FeeInput({ label, value, feeUnit, msg, onChangeText }: FeeInputProps) {
  return (
    <View>
      <Text style={styles.label}>{label}</Text>
      <View style={styles.field}>
        <TextField
          accessibilityLabel={label}
          testID={label}
          autoCapitalize="none"
          autoComplete="off"
          autoCorrect={false}
          value={value}
          keyboardType={getDecimalKeyboard()}
          placeholder="0"
          onChangeText={(text) => onChangeText(readTyped(text))}
          style={styles.input}
        />
        {feeUnit ? <Text style={styles.unit}>{feeUnit}</Text> : null}
      </View>
      {msg ? (
        <LiveText style={[styles.message, msg.type === MsgType.WARNING && styles.warning]}>
          {msg.text}
        </LiveText>
      ) : null}
    </View>
  );
}

export const ConfirmBtn = ({ disabled, onConfirm }: { disabled?: boolean; onConfirm: () => void }) => (
  <Button size="large" testID="confirm" title={t('confirm')} disabled={disabled} onPressIn={onConfirm} />
);

export const FormContainer = ({ children }: { children?: ReactNode }) => (
  <View style={styles.container}>{children}</View>
);

export const FormSection = ({ children }: { children?: ReactNode }) => (
  <View style={styles.section}>{children}</View>
);

export const Divider = () => <View style={styles.divider} />;

const styles = StyleSheet.create({
  label: { color: color.t13, fontSize: 13, lineHeight: 19 },
  field: { flexDirection: 'row', alignItems: 'center', height: 40 },
  input: {
    flex: 1,
    minWidth: 0,
    height: 40,
    padding: 0,
    color: color.t2,
    fontSize: 18,
    fontWeight: '500',
  },
  unit: { marginLeft: 10, color: color.t13, fontSize: 13 },
  message: { marginTop: 2, color: color.main, fontSize: 12, lineHeight: 17 },
  warning: { color: color.red },
  container: { borderRadius: 8, backgroundColor: color.white },
  section: { gap: 14, paddingHorizontal: 20, paddingVertical: 14 },
  divider: { height: size.pixel, marginLeft: 20, backgroundColor: color.t8 },
});
