/*
 * Shows one resource as a bar: its title with a level of seven cells, an optional staked amount,
 * and what is left out of the quota. The texts come in ready to show; status alone is compared as
 * a number, and it sets both the number of filled cells and their colour.
 */
import { Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';

/**
 * Each number is the level from which its cell is filled, and serves as its key. A level of 3.5
 * fills three cells, and 7 or more fills them all.
 */
const CELLS = [1, 2, 3, 4, 5, 6, 7];
const SUFFICIENT = 2;

/** How much is left, in seven cells. */
export function ResourceLevel({ num }: { num: number }) {
  // One test rules both colour and warning, so they can't disagree: 1.5 gives one red cell with
  // the warning, 2 gives two green cells without it.
  const isSufficient = num >= SUFFICIENT;
  const fill = isSufficient ? color.green : color.red;
  return (
    <View style={styles.level}>
      {!isSufficient && <Text style={styles.insufficient}>{t('insufficient')}</Text>}
      {CELLS.map((cell) => (
        <View key={cell} style={[styles.cell, num >= cell && { backgroundColor: fill }]} />
      ))}
    </View>
  );
}

interface Props {
  title: string;
  /** What is left, and how much there is in all. */
  remain: string;
  quota: string;
  /** In units of which two are enough. */
  status: number;
  staked?: string | number;
  testID?: string;
}

/**
 * An absent, empty or zero staked value leaves its line out. The explicit null matters there: with
 * a plain && the 0 or empty text itself would be rendered inside a View, where React Native
 * accepts no bare text.
 */
export const ResourceBar = ({ title, remain, quota, status, staked, testID }: Props) => (
  <View style={styles.bar}>
    <View style={styles.line}>
      <Text style={styles.title}>{title}</Text>
      <ResourceLevel num={status} />
    </View>
    {staked ? (
      <View style={styles.line}>
        <Text style={styles.label}>{t('staked')}</Text>
        <Text style={styles.value}>{staked}</Text>
      </View>
    ) : null}
    <View style={styles.line}>
      <Text style={styles.label}>{t('available')}</Text>
      <Text testID={testID} numberOfLines={1} style={styles.value}>
        {remain}
        <Text style={styles.quota}>{`/${quota}`}</Text>
      </Text>
    </View>
  </View>
);

const styles = StyleSheet.create({
  bar: { paddingVertical: 10, gap: 6 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  title: { flexShrink: 1, color: color.t2, fontSize: 15, fontWeight: '500' },
  label: { color: color.t4, fontSize: 13, lineHeight: 19 },
  value: { flexShrink: 1, color: color.t2, fontSize: 13, lineHeight: 19 },
  quota: { color: color.t4 },
  level: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  cell: { width: 8, height: 12, borderRadius: 2, backgroundColor: color.t8 },
  insufficient: { marginRight: 5, color: color.red, fontSize: 12 },
});
