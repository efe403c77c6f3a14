/*
 * Renders a row of tabs and reports the index of the one pressed. It keeps no state, so the
 * highlight moves only when the parent passes a new activeIdx.
 */
import { Pressable, Text, View } from 'react-native';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  /**
   * Each key must be unique in the bar, as it identifies the button to React and ends its test id.
   */
  tabs: readonly { key: string; title: string }[];
  activeIdx: number;
  /**
   * Also called when the active tab is pressed again, so the handler must bear a repeated index.
   */
  onChange: (index: number) => void;
}

/** A pill with one button a tab. */
export const FeeTabBar = ({ tabs, activeIdx, onChange }: Props) => (
  <View accessibilityRole="tablist" style={styles.bar}>
    {tabs.map(({ key, title }, index) => {
      // An activeIdx outside the tabs leaves all of them unselected.
      const isActive = index === activeIdx;
      return (
        <Pressable
          key={key}
          accessibilityRole="tab"
          aria-selected={isActive}
          testID={`feeTab${key}`}
          onPress={() => onChange(index)}
          style={[styles.tab, isActive && styles.activeTab]}
        >
          <Text numberOfLines={1} style={[styles.title, isActive && styles.activeTitle]}>
            {title}
          </Text>
        </Pressable>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignSelf: 'center',
    marginVertical: 16,
    padding: 3,
    borderRadius: 18,
    backgroundColor: color.line,
  },
  tab: { minWidth: 104, height: 30, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 14 },
  activeTab: { borderRadius: 15, backgroundColor: color.white },
  title: { color: color.t13, fontSize: 13 },
  activeTitle: { color: color.t2, fontWeight: '500' },
});
