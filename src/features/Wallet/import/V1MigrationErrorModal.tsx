import { useEffect, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { t, tt } from '@/i18n/translate';
import { AlertModal } from '@/ui/dialog/AlertModal';
import { color, StyleSheet } from '@/ui/style';
import type { V1Failures } from './useV1Migration';

const MOST_WITHOUT_SCROLLING = 2;

/** Tells which addresses of the last run were not imported, and why. */
export function V1MigrationErrorModal({ failures }: { failures: V1Failures }) {
  const [visible, setVisible] = useState(false);
  const reasons = Object.entries(failures);
  useEffect(() => setVisible(Object.keys(failures).length > 0), [failures]);

  const content = reasons.map(([key, addresses]) => (
    <View key={key} style={styles.reason}>
      <Text style={styles.message}>{t('the_following_address_$errormsg', { errormsg: tt(key) })}</Text>
      {addresses.map((address) => (
        <View key={address} style={styles.item}>
          <Text style={styles.address}>•</Text>
          <Text style={[styles.address, styles.text]}>{address}</Text>
        </View>
      ))}
    </View>
  ));
  const isLong = Object.values(failures).flat().length > MOST_WITHOUT_SCROLLING;

  return (
    <AlertModal
      visible={visible}
      coverScreen
      single
      title={t('import_failed')}
      message={isLong ? <ScrollView style={styles.list}>{content}</ScrollView> : <View>{content}</View>}
      confirmText={t('understood')}
      onConfirm={() => setVisible(false)}
    />
  );
}

const styles = StyleSheet.create({
  list: { maxHeight: 150 },
  reason: { marginTop: 8 },
  message: { color: color.t4, fontSize: 14, lineHeight: 20 },
  item: { flexDirection: 'row', marginTop: 4 },
  address: { color: color.t2, fontSize: 10.5, lineHeight: 17 },
  text: { flex: 1, minWidth: 0, marginLeft: 5 },
});
