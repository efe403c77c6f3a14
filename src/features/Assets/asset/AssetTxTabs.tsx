import { memo, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { color, StyleSheet, size } from '@/ui/style';

interface Props {
  /** Told apart by their titles. */
  tabs: readonly { title: string }[];
  selectedIndex?: number;
  onChange: (index: number) => void;
}

export const AssetTxTabs = memo(
  function AssetTxTabs({ tabs, selectedIndex = 0, onChange }: Props) {
    const [width, setWidth] = useState(size.windowWidth);
    return (
      <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)} style={styles.strip}>
        <ScrollView horizontal showsHorizontalScrollIndicator={false} accessibilityRole="tablist">
          {tabs.map(({ title }, index) => {
            const isSelected = index === selectedIndex;
            return (
              <Pressable
                key={title}
                accessibilityRole="tab"
                aria-selected={isSelected}
                onPress={() => onChange(index)}
                style={[styles.tab, { minWidth: width / tabs.length - 5 }]}
              >
                <Text numberOfLines={1} style={[styles.title, isSelected && styles.selected]}>
                  {title}
                </Text>
                {isSelected && <View style={styles.underline} />}
              </Pressable>
            );
          })}
        </ScrollView>
      </View>
    );
  },
  (before, after) => before.selectedIndex === after.selectedIndex,
);

const styles = StyleSheet.create({
  strip: {
    height: 42,
    borderTopWidth: size.pixel,
    borderBottomWidth: size.pixel,
    borderColor: color.t8,
    backgroundColor: color.white,
  },
  tab: { height: '100%', alignItems: 'center', justifyContent: 'center' },
  title: { color: color.t4, fontSize: 13, lineHeight: 18, fontWeight: '500' },
  selected: { color: color.t2 },
  underline: {
    position: 'absolute',
    left: 8,
    right: 8,
    bottom: 1,
    height: 1.5,
    backgroundColor: color.main,
  },
});
