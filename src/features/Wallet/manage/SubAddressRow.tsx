/*
 * Draws an address as the first of two pages in a pager, the second being the export label. A tap
 * on the first selects the address; reaching the second asks for the export, and a timer then
 * slides the row back. Both callbacks receive the record, which lets a parent give the same two
 * functions to all its rows and so keeps memo useful.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Pager } from '@/features/Common/Pager';
import { t } from '@/i18n/translate';
import type { SubAddress } from '@/store/models/types';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  record: SubAddress;
  isSelected: boolean;
  /** Of the list, in device points. */
  width: number;
  onSelect: (record: SubAddress) => void;
  onExport: (record: SubAddress) => void;
}

/**
 * Milliseconds between reaching the export page and the return to the address.
 */
const CLOSE_DELAY = 50;

/** One address of a Bitcoin wallet; swiped to the left, it exports its private key. */
export const SubAddressRow = memo(function SubAddressRow(props: Props) {
  const { record, isSelected, width, onSelect, onExport } = props;
  const [page, setPage] = useState(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // A row that leaves the list must not have its timer fire afterwards.
  useEffect(() => () => clearTimeout(timer.current), []);

  const swipe = (next: number) => {
    // The index has to follow the swipe first: were page still 0, the later setPage(0) would
    // change nothing and no render would bring the pager back.
    setPage(next);
    // Index 0 is the address itself, so coming back to it exports nothing.
    if (next === 0) return;
    onExport(record);
    // Another swipe within the 50 ms replaces the pending return. The ref thus holds the only
    // timer, and the cleanup on unmount can reach it.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setPage(0), CLOSE_DELAY);
  };

  // A swipe is hard to make with a screen reader, so the same export is also offered as an
  // accessibility action, which leaves the pager where it is.
  return (
    <Pager index={page} onIndexChange={swipe} width={width} pageWidth={width} style={styles.row}>
      <Pressable
        testID="subAddress"
        role="radio"
        aria-checked={isSelected}
        accessibilityActions={[{ name: 'export', label: t('export_private_key') }]}
        onAccessibilityAction={() => onExport(record)}
        onPress={() => onSelect(record)}
        style={({ pressed }) => [styles.content, pressed && styles.pressed]}
      >
        <View style={styles.mark}>{record.used ? null : <View style={styles.dot} />}</View>
        <View style={styles.texts}>
          <Text numberOfLines={1} ellipsizeMode="middle" style={styles.address}>
            {record.address}
          </Text>
          <Text style={styles.path}>{`xpub ${record.derivedPath}`}</Text>
        </View>
        {isSelected ? <Image source={icon.checkBlue} style={size.icon} /> : null}
      </Pressable>
      <View style={styles.action}>
        <Text style={styles.actionText}>{t('export_private_key')}</Text>
      </View>
    </Pager>
  );
});

/** Marks an address that nothing was sent to yet. */
export const UnusedDot = () => <View style={styles.dot} />;

/**
 * A used address keeps an empty mark of the same width, so that the texts of all rows start at one
 * edge.
 */
const styles = StyleSheet.create({
  row: { flexGrow: 0, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  content: { minHeight: 64, flexDirection: 'row', alignItems: 'center', paddingRight: 20 },
  pressed: { backgroundColor: color.t9 },
  mark: { width: 20, alignItems: 'center' },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: color.red },
  texts: { flex: 1, marginRight: 10 },
  address: { color: color.t2, fontSize: 14, lineHeight: 20 },
  path: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
  action: {
    flex: 1,
    alignItems: 'flex-end',
    justifyContent: 'center',
    paddingHorizontal: 20,
    backgroundColor: color.main,
  },
  actionText: { color: color.white, fontSize: 15 },
});
