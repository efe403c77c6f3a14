import { Text, View } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import type { V1WalletRow, V1WalletState } from './useV1Migration';

const GREEN = '#1dc479';

const looks = {
  existed: { mark: icon.checkGray, text: 'v1_migration_existed', tint: color.t5, isDone: true },
  imported: { mark: icon.checkGreen, text: 'v1_migration_imported', tint: GREEN, isDone: true },
  selected: { mark: icon.checkedBlue, text: 'v1_migration_unimported', tint: color.main, isDone: false },
  unselected: { mark: icon.uncheck, text: 'v1_migration_unimported', tint: color.main, isDone: false },
} as const satisfies Record<V1WalletState, object>;

interface Props extends V1WalletRow {
  onPress: (address: string) => void;
}

/** A wallet of the previous major version; those that are still to come can be chosen. */
export function V1MigrationWalletItem({ address, name, balance, state, onPress }: Props) {
  const { mark, text, tint, isDone } = looks[state];
  return (
    <PlatformTouchable
      testID="v1Wallet"
      accessibilityRole="checkbox"
      aria-checked={state !== 'unselected'}
      aria-disabled={isDone}
      disabled={isDone}
      underlayColor={color.t9}
      onPress={() => onPress(address)}
      style={styles.ground}
    >
      <View style={[styles.row, isDone && styles.done]}>
        <View style={styles.marks}>
          <Image source={mark} style={isDone ? styles.smallMark : styles.mark} />
        </View>
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <Text style={[styles.state, { color: tint }]}>{t(text)}</Text>
          </View>
          <Text numberOfLines={1} ellipsizeMode="middle" style={styles.address}>
            {address}
          </Text>
          <Text style={[styles.balance, isDone && styles.pale]}>
            {t('transfer_balance', { balance: balance ?? '~' })} ETH
          </Text>
        </View>
      </View>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  ground: { backgroundColor: color.white },
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, paddingVertical: 14 },
  done: { backgroundColor: color.t10 },
  marks: { width: 24, marginRight: 14, alignItems: 'center' },
  mark: { width: 24, height: 24 },
  smallMark: { width: 16, height: 16 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center' },
  name: { flex: 1, marginRight: 10, color: color.t2, fontSize: 15, lineHeight: 22, fontWeight: '500' },
  state: { fontSize: 12 },
  address: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 18 },
  balance: { marginTop: 2, color: color.t2, fontSize: 13, lineHeight: 19 },
  pale: { color: color.t5 },
});
