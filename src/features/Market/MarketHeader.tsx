/*
 * Draws the bar above the market tab: the two sub-tabs in the middle, with a button slot on either
 * side. The index comes from the parent and a press only reports a position, so the bar never
 * disagrees with the page in front. Trading has feedback on the left and more actions on the
 * right, while the lists have only search on the right. The buttons stand behind feature gates,
 * and the slots keep their width when one is empty. Positions in the list of sub-tabs are the
 * indexes used here and by the parent, so changing their order changes what an index means.
 */
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { eventBus } from '@/base/eventBus';
import { GrayScalesGate } from '@/features/Common/grayScale/GrayScalesGate';
import { useFirstPress } from '@/features/Common/useFirstPress';
import { MODAL_ANIMATION_DURATION } from '@/features/Exchange/rules/marketRules';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toFeedback } from '@/services/support/pages';
import { selectQuandrelGuideVisited } from '@/store/localData/globalSelectors';
import { updateQuandrelGuideVisible } from '@/store/localData/globalSetters';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Image, type ImageSource } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * Adds the event to the bus's types only, with an empty payload; nothing here listens to it.
 */
declare module '@/base/eventBus' {
  interface AppEvents {
    'Quandrel/showMoreAction': [];
  }
}

/** The halves of the market tab, each with the key of its title. */
export const subTabs = ['trade', 'markets'] as const;

interface SubTabBarProps {
  index: number;
  onSelect: (index: number) => void;
}

/**
 * The key of a sub-tab also serves as its translation key and as part of its test id, such as
 * 'subTab-trade'.
 */
const MarketSubTabBar = ({ index, onSelect }: SubTabBarProps) => (
  <View accessibilityRole="tablist" style={styles.tabs}>
    {subTabs.map((key, position) => (
      <Pressable
        key={key}
        role="tab"
        aria-selected={position === index}
        testID={`subTab-${key}`}
        onPress={() => onSelect(position)}
        style={[styles.tab, position === index && styles.activeTab]}
      >
        <Text numberOfLines={1} style={[styles.tabText, position === index && styles.activeText]}>
          {t(key)}
        </Text>
      </Pressable>
    ))}
  </View>
);

interface HeaderButtonProps {
  testID: string;
  label: string;
  source: ImageSource;
  onPress: () => void;
  /**
   * Drawn after the icon and so on top of it, as the dot of the more button is.
   */
  children?: ReactNode;
}

const HeaderButton = ({ testID, label, source, onPress, children }: HeaderButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    testID={testID}
    hitSlop={20}
    onPress={onPress}
    style={({ pressed }) => [styles.button, pressed && styles.pressed]}
  >
    <Image source={source} style={size.icon} />
    {children}
  </Pressable>
);

function FeedbackButton() {
  // The press is tracked at once, but the feedback page opens after the length of a modal's
  // animation. The wallet is read when that delay ends, not at the press; without a wallet the
  // address is undefined. The same duration goes to the press hook.
  const ask = useFirstPress(() => {
    track('quandrel_iex_more$feedback');
    setTimeout(
      () => toFeedback({ isQuandrel: true, currentAddress: selectCurrentWallet()?.address }),
      MODAL_ANIMATION_DURATION,
    );
  }, MODAL_ANIMATION_DURATION);
  return <HeaderButton testID="marketFeedback" label={t('feedback')} source={icon.headphone} onPress={ask} />;
}

/** Shows new traders the guide, and the others more actions. */
function MoreButton() {
  // Subscribed to the store, so once the guide counts as visited the dot goes away and the next
  // press asks for the actions instead. The button itself only makes the guide visible and doesn't
  // mark it as visited.
  const hasSeenGuide = useSelector(selectQuandrelGuideVisited);
  const press = () => {
    if (hasSeenGuide) eventBus.emit('Quandrel/showMoreAction');
    else updateQuandrelGuideVisible(true);
  };
  return (
    <HeaderButton testID="marketMore" label={t('more')} source={icon.moreActionBlack} onPress={press}>
      {!hasSeenGuide && <View style={styles.dot} />}
    </HeaderButton>
  );
}

function openSearch(): void {
  NavigationService.navigate({ screen: 'PairsAdd' });
  track('market_quotation$search', { to: 'market_quotation_search' });
}

const SearchButton = () => (
  <HeaderButton testID="marketSearch" label={t('search')} source={icon.searchBlack} onPress={openSearch} />
);

/**
 * Stands in for a gated button, so a closed gate leaves an empty place in the bar.
 */
const emptySlot = <View />;

/**
 * Trading and the lists have gates of their own, so the buttons of one can be withheld without
 * touching the other. It has to be defined before the two constants below, which call it while the
 * module loads.
 */
const gate = (path: string, button: ReactNode) => (
  <GrayScalesGate path={path} replacement={emptySlot}>
    {button}
  </GrayScalesGate>
);

/**
 * A ready element and not a component: it is created once and placed with braces. Elements are
 * immutable, so it can be used in more than one place, and each place gets its own state.
 */
export const feedbackButton = gate('MarketTab.Trade', <FeedbackButton />);
export const moreButton = gate('MarketTab.Trade', <MoreButton />);

/** Switches between trading and the market's lists, with the buttons of each. */
export function MarketHeader(props: SubTabBarProps) {
  const { top } = useSafeAreaInsets();
  // Decides both slots. On the lists the left one renders empty but keeps its 54 points, which
  // holds the tabs in the middle.
  const isTrading = subTabs[props.index] === 'trade';
  return (
    <View style={[styles.header, { paddingTop: top }]}>
      <View style={styles.bar}>
        <View style={styles.slot}>{isTrading && feedbackButton}</View>
        <MarketSubTabBar {...props} />
        <View style={styles.slot}>
          {isTrading ? moreButton : gate('MarketTab.Quotation', <SearchButton />)}
        </View>
      </View>
    </View>
  );
}

/**
 * The sizes depend on each other: the tab strip is 32 high with a padding of 2 on each side, which
 * leaves the 28 of a tab. Each radius is half its height, 16 and 14, so the ends stay round;
 * change them together. The dot is positioned absolutely and so doesn't push the icon aside.
 */
const styles = StyleSheet.create({
  header: { backgroundColor: color.white, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  bar: { height: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  slot: { width: 54, height: 44, alignItems: 'center', justifyContent: 'center' },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
  dot: {
    position: 'absolute',
    top: 9,
    right: 8,
    width: 7,
    height: 7,
    borderRadius: 4,
    backgroundColor: color.red,
  },
  tabs: {
    flexShrink: 1,
    height: 32,
    flexDirection: 'row',
    padding: 2,
    borderRadius: 16,
    backgroundColor: color.t9,
  },
  tab: {
    flexShrink: 1,
    minWidth: 84,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 14,
  },
  activeTab: { backgroundColor: color.white },
  tabText: { color: color.t4, fontSize: 14, lineHeight: 20 },
  activeText: { color: color.t2, fontWeight: '600' },
});
