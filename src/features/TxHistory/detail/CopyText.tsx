/*
 * Draws a text, by default with a small icon, as one pressable row that puts `value` on the
 * clipboard. What is shown comes from `children`, so a caller can display a formatted text and
 * still copy the raw one.
 */
import type { ReactNode } from 'react';
import {
  type ImageStyle,
  Pressable,
  type StyleProp,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { t } from '@/i18n/translate';
import { setString } from '@/platform/clipboard';
import { Image, Toast } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  /** What is copied; the text shown may be another. */
  value: string;
  children: ReactNode;
  style?: StyleProp<TextStyle>;
  iconStyle?: StyleProp<ImageStyle>;
  iconSmall?: boolean;
  hasIcon?: boolean;
  /**
   * Called after the toast, once the value is on the clipboard.
   */
  cb?: () => void;
  testID?: string;
  containerStyle?: StyleProp<ViewStyle>;
  /**
   * Takes away the press, the button role and the hint; the text and the icon are drawn as before.
   */
  disabledCopy?: boolean;
}

/** A text that a touch copies. */
export function CopyText({
  value,
  children,
  style,
  iconStyle,
  iconSmall = true,
  hasIcon = true,
  cb,
  testID,
  containerStyle,
  disabledCopy = false,
}: Props) {
  // The order matters: the toast and the callback wait for the write, so a write that rejects is
  // not announced as a success.
  const copy = async () => {
    await setString(value);
    Toast.info(t('copy_success'));
    cb?.();
  };
  return (
    <Pressable
      testID={testID}
      accessibilityRole={disabledCopy ? undefined : 'button'}
      accessibilityHint={disabledCopy ? undefined : t('copy')}
      disabled={disabledCopy}
      onPress={() => void copy()}
      style={[styles.row, containerStyle]}
    >
      <Text style={[styles.text, style]}>{children}</Text>
      {hasIcon && (
        <Image source={iconSmall ? icon.duplicateSmall : icon.duplicate} style={[styles.icon, iconStyle]} />
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  // Without the least width, a browser keeps long addresses on one line.
  text: { flexShrink: 1, minWidth: 0, color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  icon: { width: 14, height: 14, marginLeft: 4 },
});
