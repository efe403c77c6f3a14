/*
 * Shows two notes of advice and below them a square that is either a cover with a button or the QR
 * code itself. One boolean switches between the two: the button reveals the code, and a press on
 * the code hides it again.
 */
import { useMemo, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { drawQRCode, QRCode } from '@/features/Common/QRCode';
import { t } from '@/i18n/translate';
import { Button, Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { SafetyNote } from './SafetyNote';

/**
 * Against the 260 of styles.square this leaves (260 - 220) / 2 = 20 on each side.
 */
const CODE_SIZE = 220;

const Code = ({ text }: { text: string }) => {
  // Worked out anew only for another text. Code is mounted only while it is shown, so nothing is
  // drawn from a hidden secret.
  const drawing = useMemo(() => drawQRCode(text), [text]);
  return <QRCode drawing={drawing} size={CODE_SIZE} />;
};

/** A secret as a QR code that stays hidden until its user feels safe. */
export function ShelteredQRCode({ backupText }: { backupText: string }) {
  // Starts as false on each mount, so a reopened screen is covered again.
  const [isShown, setIsShown] = useState(false);
  return (
    <ScrollView contentContainerStyle={styles.content}>
      <SafetyNote title={t('title_direct_scanning')} text={t('desc_direct_scanning')} />
      <SafetyNote title={t('title_security_environment')} text={t('desc_security_environment')} />
      {isShown ? (
        <Pressable
          accessibilityRole="button"
          testID="hideQRCode"
          onPress={() => setIsShown(false)}
          style={styles.square}
        >
          <Code text={backupText} />
        </Pressable>
      ) : (
        <View style={[styles.square, styles.shelter]}>
          <Image source={icon.anonymous} />
          <Text style={styles.text}>{t('confirm_safety')}</Text>
          <Button
            size="small"
            testID="showQRCode"
            title={t('show_qrcode')}
            onPress={() => setIsShown(true)}
          />
        </View>
      )}
    </ScrollView>
  );
}

/**
 * Both states share the square, so switching doesn't move the layout.
 */
const styles = StyleSheet.create({
  content: { padding: 20 },
  square: {
    width: 260,
    height: 260,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 12,
    borderRadius: 12,
    backgroundColor: color.white,
  },
  shelter: { padding: 20, backgroundColor: color.t9 },
  text: { marginVertical: 14, color: color.t4, fontSize: 13, lineHeight: 19, textAlign: 'center' },
});
