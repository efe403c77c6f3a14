/*
 * Shows a public key under its label, with a button that copies it and confirms with a message. An
 * empty key leaves the row in place but drops the button, so there is never an empty text to copy.
 */
import { Pressable, Text, View } from 'react-native';
import { copyText } from '@/features/Common/copyText';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

/** The key of an account that is being registered. */
export const PublicKeyRow = ({ publicKey }: { publicKey: string }) => (
  <View>
    <Text style={styles.label}>{t('public_key')}</Text>
    <View style={styles.row}>
      <Text testID="publicKey" style={styles.key}>
        {publicKey}
      </Text>
      {publicKey ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('copy')}
          testID="copyPublicKey"
          hitSlop={12}
          onPress={() => void copyText(publicKey, t('copy_success'))}
          style={({ pressed }) => pressed && styles.pressed}
        >
          <Image source={icon.duplicate} style={styles.icon} />
        </Pressable>
      ) : null}
    </View>
  </View>
);

/**
 * In the key's style, flex: 1 with minWidth: 0 lets a long key shrink to the space left and wrap,
 * so that it doesn't push the copy button out of the row.
 */
const styles = StyleSheet.create({
  label: { color: color.t4, fontSize: 13, lineHeight: 19 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 4 },
  key: { flex: 1, minWidth: 0, color: color.t2, fontSize: 14, lineHeight: 20 },
  pressed: { opacity: 0.5 },
  icon: { width: 18, height: 18 },
});
