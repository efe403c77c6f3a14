/*
 * Turns the store's list of moved networks into one line of text per destination, with a button
 * that dismisses them all. The moved networks stay in the store until that button empties the
 * list, while the flag for a new migration is cleared on the first mount. So the tip can come back
 * on later visits, but it switches testnets on at most once per migration.
 */
import { useEffect } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { joinNames } from '@/i18n/joinNames';
import { t, tt } from '@/i18n/translate';
import { updateIsNewMigrate, updateMigratedData } from '@/store/networks/networkStore';
import { updateTestnetEnabled } from '@/store/networks/selectNetwork';
import { Network, NetworkCategory } from '@/store/networks/types';
import type { MigratedNetwork } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { useIsNewMigrate, useMigratedData } from '@/store/storeHooks';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

/**
 * Collects names by destination, in order of first appearance, and drops moves to Layer1. For
 * example, A to Layer2, B to EVM and C to Layer2 give [Layer2, [A, C]] and [EVM, [B]].
 */
function groupNames(migrated: MigratedNetwork[]): [dest: string, names: string[]][] {
  const groups = new Map<string, string[]>();
  for (const { dest, name } of migrated) {
    if (dest !== NetworkCategory.Layer1) groups.set(dest, [...(groups.get(dest) ?? []), name]);
  }
  return [...groups];
}

/** Tells which networks are found in another section since the list has changed. */
export function NetworkMigrationTip({ chainType }: { chainType: ChainType }) {
  const migrated = useMigratedData();
  const isNew = useIsNewMigrate();

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the tip is first seen
  useEffect(() => {
    // NodeDetailScreen leaves testnets out while they are disabled, so networks that moved there
    // would seem to be gone.
    if (isNew && migrated.some(({ dest }) => dest === Network.testnet)) {
      updateTestnetEnabled({ chainType, testnetEnabled: true });
    }
    // Cleared even when no testnet is among the moves; otherwise a later mount could turn testnets
    // on again after the user had switched them off.
    dispatch(updateIsNewMigrate(false));
  }, []);

  const groups = groupNames(migrated);
  // Also covers a list that holds moves to Layer1 alone. The return stands after the hooks, so the
  // effect runs even when nothing is drawn.
  if (groups.length === 0) return null;
  return (
    <View style={styles.tip}>
      <View style={styles.lines}>
        {groups.map(([dest, names]) => (
          <View key={dest} style={styles.line}>
            <View style={styles.dot} />
            <Text style={styles.text}>
              {t('networks_migrate_tip', {
                networks: joinNames(names),
                category: tt(`${dest.toLowerCase()}_network`),
              })}
            </Text>
          </View>
        ))}
      </View>
      <Pressable
        testID="closeMigrationTip"
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        hitSlop={12}
        onPress={() => dispatch(updateMigratedData([]))}
      >
        <Image source={icon.closePopupBlue} style={styles.close} />
      </Pressable>
    </View>
  );
}

/**
 * The dot has its middle at 7 + 2.5 = 9.5, half the text's line height of 19, which keeps it level
 * with the first line when the text wraps.
 */
const styles = StyleSheet.create({
  tip: {
    flexDirection: 'row',
    marginTop: 10,
    padding: 14,
    borderRadius: 12,
    backgroundColor: color.shallowBlue,
  },
  lines: { flex: 1, gap: 6, marginRight: 10 },
  line: { flexDirection: 'row' },
  dot: { width: 5, height: 5, marginTop: 7, marginRight: 8, borderRadius: 2.5, backgroundColor: color.main },
  text: { flex: 1, color: color.main, fontSize: 13, lineHeight: 19 },
  close: { width: 16, height: 16 },
});
