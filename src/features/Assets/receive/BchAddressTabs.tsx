import { useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import { type BchAddressType, getAddressText } from './receiveCode';

const TABS: { key: BchAddressType; title: string }[] = [
  { key: 'cash', title: 'CashAddr' },
  { key: 'legacy', title: 'Legacy' },
];

interface Props {
  address: string;
  selected: BchAddressType;
  onSelect: (type: BchAddressType) => void;
  onCopy: (text: string) => void;
}

/** A Bitcoin Cash address in both of its forms, one a page; the code shows the form in view. */
export function BchAddressTabs({ address, selected, onSelect, onCopy }: Props) {
  const pages = useRef<ScrollView>(null);
  const [width, setWidth] = useState(0);

  return (
    <View style={styles.tabs}>
      <View role="tablist" style={styles.titles}>
        {TABS.map(({ key, title }, index) => (
          <Pressable
            key={key}
            role="tab"
            aria-selected={key === selected}
            onPress={() => pages.current?.scrollTo({ x: index * width, animated: true })}
            style={[styles.tab, key === selected && styles.selected]}
          >
            <Text style={[styles.title, key === selected && styles.selectedTitle]}>{title}</Text>
          </Pressable>
        ))}
      </View>
      <ScrollView
        ref={pages}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={32}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onScroll={({ nativeEvent }) => {
          const { contentOffset, layoutMeasurement } = nativeEvent;
          const inView = TABS[Math.round(contentOffset.x / layoutMeasurement.width)];
          if (inView) onSelect(inView.key);
        }}
      >
        {TABS.map(({ key }) => {
          const text = getAddressText({ chainType: 'BITCOINCASH', address, bchAddressType: key });
          return (
            <Pressable
              key={key}
              accessibilityRole="button"
              accessibilityHint={t('copy')}
              onPress={() => onCopy(text)}
              style={[styles.page, { width }]}
            >
              <Text style={styles.address}>{text}</Text>
            </Pressable>
          );
        })}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  tabs: { alignSelf: 'stretch' },
  titles: {
    flexDirection: 'row',
    alignSelf: 'center',
    padding: 2,
    borderRadius: 8,
    backgroundColor: color.t9,
  },
  tab: { minWidth: 96, alignItems: 'center', paddingVertical: 6, borderRadius: 6 },
  selected: { backgroundColor: color.white, boxShadow: '0 1px 3px rgba(25, 28, 30, 0.12)' },
  title: { color: color.t4, fontSize: 13, lineHeight: 18 },
  selectedTitle: { color: color.t2, fontWeight: '500' },
  page: { paddingTop: 12 },
  address: {
    alignSelf: 'center',
    maxWidth: 220,
    color: color.t2,
    fontSize: 14,
    lineHeight: 21,
    textAlign: 'center',
  },
});
