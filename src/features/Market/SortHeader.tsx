import { Pressable, Text, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { Sorting, SortKey } from './marketLists';

const icons = { down: icon.sortDown, up: icon.sortUp, normal: icon.sortNeutral };

/** A column by which a list sorts, with the key of its title. */
export interface SortColumn {
  title: TextKey;
  sortKey: SortKey;
}

interface Props {
  columns: readonly SortColumn[];
  sorting: Sorting;
  onPress: (sortKey: SortKey) => void;
}

/** The titles above a market list, of which each sorts it. */
export const SortHeader = ({ columns, sorting, onPress }: Props) => (
  <View style={styles.header}>
    {columns.map(({ title, sortKey }, index) => {
      const sortType = sortKey === sorting.sortKey ? sorting.sortType : 'normal';
      return (
        <Pressable
          key={sortKey}
          accessibilityRole="button"
          testID={`sort-${sortKey}`}
          aria-pressed={sortType !== 'normal'}
          hitSlop={8}
          onPress={() => onPress(sortKey)}
          style={[styles.button, index === 0 && styles.first]}
        >
          <Text numberOfLines={1} style={styles.title}>
            {t(title)}
          </Text>
          <Image testID={`sorted-${sortType}`} source={icons[sortType]} style={styles.icon} />
        </Pressable>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  header: {
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  button: { flexShrink: 1, height: 36, flexDirection: 'row', alignItems: 'center', marginLeft: 16 },
  first: { marginLeft: 0, marginRight: 'auto' },
  title: { flexShrink: 1, color: color.t4, fontSize: 12, lineHeight: 17 },
  icon: { width: 12, height: 12, marginLeft: 2 },
});
