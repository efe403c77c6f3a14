/*
 * Provides two presentational pieces for identity screens: a notice about a missing backup and a
 * pressable row ending in an arrow. Neither holds state; the row leaves its content and its action
 * to the caller.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

/** Says that the identity's phrase isn't backed up yet. */
export const MissingBackup = () => (
  <View style={styles.missing}>
    <Image source={icon.warning} style={styles.missingIcon} />
    <Text style={styles.missingText}>{t('no_backup')}</Text>
  </View>
);

interface LinkRowProps {
  testID: string;
  /**
   * Stands left of the texts, outside the part that stretches.
   */
  before?: ReactNode;
  onPress: () => void;
  children: ReactNode;
}

/** A row of any content that leads somewhere. */
export const LinkRow = ({ testID, before, onPress, children }: LinkRowProps) => (
  <PlatformTouchable
    testID={testID}
    accessibilityRole="button"
    underlayColor={color.t9}
    onPress={onPress}
    style={styles.ground}
  >
    <View style={styles.row}>
      {before}
      <View style={styles.texts}>{children}</View>
      <Image source={icon.arrowRightGray} style={styles.arrow} />
    </View>
  </PlatformTouchable>
);

/**
 * `texts` takes all the free width, which keeps the arrow at the right edge. A row is at least 64
 * high; less twice 12 of padding, that leaves 40 for content before the row grows.
 */
const styles = StyleSheet.create({
  ground: { backgroundColor: color.white },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    paddingVertical: 12,
  },
  texts: { flex: 1 },
  arrow: { width: 16, height: 16, marginLeft: 10 },
  missing: { flexDirection: 'row', alignItems: 'center' },
  missingIcon: { width: 16, height: 16, marginRight: 5 },
  missingText: { color: color.t4, fontSize: 14 },
});
