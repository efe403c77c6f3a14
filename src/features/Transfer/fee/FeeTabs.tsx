import { type ReactNode, useRef } from 'react';
import { PanResponder, View } from 'react-native';
import { FeeTabBar } from '@/features/Common/FeeTabBar';
import { t } from '@/i18n/translate';
import { StyleSheet } from '@/ui/style';
import { TabKey } from './types';

const TAB_KEYS = [TabKey.gears, TabKey.custom];

/** Points that a finger must move sideways for the next page. */
const SWIPE_MARGIN = 30;

interface Props {
  tabKey: TabKey;
  renderGears: () => ReactNode;
  renderCustom: () => ReactNode;
  onChangeTab: (key: TabKey) => void;
}

/** The two pages of a fee-setting screen: levels to choose from, and fields to type a fee. */
export function FeeTabs({ tabKey, renderGears, renderCustom, onChangeTab }: Props) {
  const activeIdx = TAB_KEYS.indexOf(tabKey);
  const change = (index: number) => {
    const key = TAB_KEYS[index];
    if (key && key !== tabKey) onChangeTab(key);
  };

  const swipe = useRef((_step: number) => {});
  swipe.current = (step) => change(activeIdx + step);
  const responder = useRef(
    PanResponder.create({
      onMoveShouldSetPanResponder: (_, { dx, dy }) =>
        Math.abs(dx) > SWIPE_MARGIN && Math.abs(dx) > 2 * Math.abs(dy),
      onPanResponderRelease: (_, { dx }) => swipe.current(dx < 0 ? 1 : -1),
    }),
  ).current;

  return (
    <View style={styles.tabs}>
      <FeeTabBar
        tabs={[
          { key: TabKey.gears, title: t('gear_select') },
          { key: TabKey.custom, title: t('custom') },
        ]}
        activeIdx={activeIdx}
        onChange={change}
      />
      <View style={styles.page} {...responder.panHandlers}>
        {tabKey === TabKey.gears ? renderGears() : renderCustom()}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  tabs: { flex: 1 },
  page: { flex: 1 },
});
