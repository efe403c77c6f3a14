/*
 * Puts trading and the market lists side by side in a pager and keeps header, swipes and
 * navigation parameters in step on one index. Each change of sub-tab goes through the same hook,
 * which also remembers the pages seen so far, so a page is mounted on its first showing and stays
 * mounted. A second hook turns the screen's focus and blur into bus events and into the visibility
 * that the exchange view gets. Swiping is off while a modal is open.
 */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, View } from 'react-native';
import { eventBus } from '@/base/eventBus';
import { GrayScalesGate } from '@/features/Common/grayScale/GrayScalesGate';
import { Pager } from '@/features/Common/Pager';
import { WCEntry } from '@/features/Common/walletConnect/WCEntry';
import { ExchangeView } from '@/features/Exchange/ExchangeView';
import { track } from '@/services/analytics/analytics';
import { Modal } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, size } from '@/ui/style';
import { MarketHeader, subTabs } from './MarketHeader';
import { QuotationView } from './QuotationView';
import { useNetworkWarning } from './useNetworkWarning';

declare module '@/base/eventBus' {
  interface AppEvents {
    'MarketTab/focus': [];
    'MarketTab/blur': [];
  }
}

interface Props extends ScreenProps {
  /** 0 trades, 1 shows the lists. */
  tabIndex?: number | string;
}

const FOCUS_EVENT_DELAY = 50;

const isFocused = () => NavigationService.getCurrentScreenName() === TAB_NAMES.MarketTab;

/**
 * Compares as text, so 1 and '1' both give 1; undefined or an unknown value gives -1.
 */
const toIndex = (tabIndex: Props['tabIndex']) =>
  subTabs.findIndex((_, index) => String(index) === String(tabIndex));

/** The sub-tab in front, those that have been looked at, and the change from one to another. */
function useSubTabs({ tabIndex, route }: Props) {
  const [selection, setSelection] = useState(() => {
    // A missing or unknown tab gives -1, which becomes 0, the trading page.
    const index = Math.max(toIndex(tabIndex), 0);
    return { index, seen: [index] };
  });
  // The set keeps each position once: from [0], showing 1 gives [0, 1], and going back to 0 leaves
  // that list as it is.
  const show = (index: number) =>
    setSelection(({ seen }) => ({ index, seen: [...new Set([...seen, index])] }));

  // Only a new navigation chooses a sub-tab: its parameters stay with the route.
  const params = route?.params;
  const [shownParams, setShownParams] = useState(params);
  // Setting state while rendering makes React render again before the children do, so the old
  // sub-tab doesn't flash. Storing the new params first ends the loop. An index of -1 leaves the
  // sub-tab as it was.
  if (params !== shownParams) {
    setShownParams(params);
    const index = toIndex(tabIndex);
    if (index >= 0) show(index);
  }

  const select = (index: number) => {
    // A report of the index already in front must neither close the keyboard nor be tracked.
    if (index === selection.index) return;
    Keyboard.dismiss();
    track(`market_${subTabs[index]}`, { from: 'slide' });
    show(index);
  };
  return { ...selection, select };
}

/** Tells the exchange when the user comes to the tab and leaves it for another one. */
function useAppearance(onFocus: () => void) {
  const [isVisible, setIsVisible] = useState(false);
  const waitingEvent = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Without this, a pending focus event could still go out after the unmount.
  useEffect(() => () => clearTimeout(waitingEvent.current), []);

  // An empty ref tells the blur handler that the focus event has gone out, so it is cleared here.
  const announce = () => {
    waitingEvent.current = undefined;
    eventBus.emit('MarketTab/focus');
  };
  useScreenHandlers({
    onDidFocus: () => {
      // Returning from a page above the tab finds it still visible, so no second event is planned;
      // the callback below runs on each focus all the same.
      if (!isVisible) waitingEvent.current = setTimeout(announce, FOCUS_EVENT_DELAY);
      setIsVisible(true);
      onFocus();
    },
    onDidBlur: () => {
      const screen = NavigationService.getCurrentScreenName() ?? '';
      // Only a change to another tab counts as leaving. If the user leaves after 30 ms, the 50 ms
      // timer is still waiting and is cancelled, and the exchange hears of neither focus nor blur.
      if (!Object.hasOwn(TAB_NAMES, screen) || isFocused()) return;
      setIsVisible(false);
      // Who wasn't told of a short visit isn't told of its end.
      if (waitingEvent.current) clearTimeout(waitingEvent.current);
      else eventBus.emit('MarketTab/blur');
      waitingEvent.current = undefined;
    },
  });
  return isVisible;
}

/** While a modal is open, a swipe belongs to it. */
function useSwiping(): boolean {
  const [isEnabled, setIsEnabled] = useState(true);
  useEffect(() => {
    const handleModal = (isOpen: boolean) => setIsEnabled(!isOpen);
    eventBus.on(Modal.MODAL_VISIBLE_CHANGED_EVENT, handleModal);
    return () => void eventBus.off(Modal.MODAL_VISIBLE_CHANGED_EVENT, handleModal);
  }, []);
  return isEnabled;
}

/** Whatever else can be pressed knows for itself whether the keyboard stays. */
const dismissKeyboard = () => {
  Keyboard.dismiss();
  return false;
};

function MarketScreen(props: Props) {
  const { index, seen, select } = useSubTabs(props);
  const [width, setWidth] = useState(size.windowWidth);
  const swipeEnabled = useSwiping();
  const warnOfNetwork = useNetworkWarning(subTabs[index] === 'trade', isFocused);
  const isVisible = useAppearance(() => {
    if (subTabs[index] === 'markets') track('market_quotation', { from: 'switch' });
    warnOfNetwork();
  });

  const press = (next: number) => {
    select(next);
    track(`market_${subTabs[next]}`, { from: 'click' });
  };
  // Both elements are created on each render, but one mounts only once its position is among those
  // seen.
  const pages = {
    trade: <ExchangeView screenIsVisible={isVisible} />,
    markets: (
      <GrayScalesGate path="MarketTab.Quotation">
        <QuotationView />
      </GrayScalesGate>
    ),
  };
  return (
    <View onStartShouldSetResponder={dismissKeyboard} style={styles.page}>
      <MarketHeader index={index} onSelect={press} />
      <Pager
        index={index}
        onIndexChange={select}
        width={width}
        pageWidth={width}
        swipeEnabled={swipeEnabled}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)}
        style={styles.page}
      >
        {subTabs.map((key, position) => (
          <View key={key} style={styles.page}>
            {seen.includes(position) && pages[key]}
          </View>
        ))}
      </Pager>
      <WCEntry />
    </View>
  );
}

/** Where the user trades, and sees what the market does. */
export const Market = withScreenComponent(MarketScreen);

const styles = { page: { flex: 1, backgroundColor: color.white } } as const;
