/*
 * Draws the bottom tabs, each with its page, options and press listeners. The store decides two
 * things: whether the market tab is registered at all, and the unread count passed to the profile
 * tab. Every page is wrapped in TabPage, which compares its own route with the selected one and
 * makes it inert when another tab shows. Going back doesn't return to a tab visited earlier,
 * because backBehavior is none.
 */
import { type BottomTabNavigationOptions, createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { useNavigationState } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { Platform, View } from 'react-native';
import { useSelector } from 'react-redux';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { useInert } from '@/platform/inert';
import { track } from '@/services/analytics/analytics';
import { selectUnreadNotifications } from '@/services/notifications/selectors';
import { selectIsInReview } from '@/store/reviewFlag';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import { color, StyleSheet, size } from '@/ui/style';
import type { RouteComponent } from './lazyScreen';
import { ROUTES } from './routes';
import { getConfigItemOfTabbarKeyboardHide, getTabOptions, type TabName } from './tabs';

const Tab = createBottomTabNavigator();

const { AssetsTab, MarketTab, DiscoveryTab, ProfileTab } = TAB_NAMES;

/** The screen of each tab. */
export const tabScreens = {
  AssetsTab: ROUTES.Assets,
  MarketTab: ROUTES.Market,
  DiscoveryTab: ROUTES.Discovery,
  ProfileTab: ROUTES.Profile,
} satisfies Record<TabName, RouteComponent>;

/**
 * A function, so that the keyboard setting is read at each render of the navigator and not once at
 * load.
 */
const getOptions = (): BottomTabNavigationOptions => ({
  headerShown: false,
  tabBarInactiveTintColor: color.t4,
  tabBarActiveTintColor: color.main,
  tabBarAllowFontScaling: false,
  // What the icon leaves of the bar: enough for the descenders and accents of every language.
  tabBarIconStyle: { height: 24 },
  tabBarLabelStyle: { fontSize: 10, lineHeight: 15, ...Platform.select({ web: { fontFamily: 'System' } }) },
  tabBarStyle: { backgroundColor: color.t10, borderTopWidth: size.pixel, borderTopColor: color.t8 },
  tabBarHideOnKeyboard: getConfigItemOfTabbarKeyboardHide(),
});

interface TabPageProps {
  /**
   * The key of this page's route in the tab navigator, which identifies it even if the market tab
   * is missing and the positions shift.
   */
  routeKey: string;
  children: ReactNode;
}

/** The pages of the other tabs stay drawn beneath. */
function TabPage({ routeKey, children }: TabPageProps) {
  // The selector yields a boolean, so a page renders again for a tab switch only if it was
  // selected or becomes so.
  const isSelected = useNavigationState(({ routes, index }) => routes[index]?.key === routeKey);
  // Without inertness, the pages beneath could still take focus although they aren't the selected
  // one.
  return (
    <View ref={useInert(!isSelected)} style={styles.page}>
      {children}
    </View>
  );
}

/**
 * Builds a listeners object for one tab. It only reports the press and doesn't prevent the
 * default, so the tab still switches.
 */
const reportPress = (event: string) => ({ tabPress: () => track(event) });

/** The four tabs of the main screen; the market is missing while the version is in review. */
export function TabNavigator() {
  // When this is true the screen isn't registered, which leaves three tabs and also makes a call
  // to open MarketTab lead nowhere.
  const isInReview = useSelector(selectIsInReview);
  // Only the number is needed, and only the profile tab gets it; with three unread notifications
  // getTabOptions receives 3.
  const unreadCount = useSelector(selectUnreadNotifications).length;

  return (
    <Tab.Navigator
      initialRouteName={AssetsTab}
      backBehavior="none"
      screenOptions={getOptions()}
      screenLayout={({ route, children }) => <TabPage routeKey={route.key}>{children}</TabPage>}
    >
      <Tab.Screen
        name={AssetsTab}
        component={tabScreens.AssetsTab}
        options={getTabOptions(AssetsTab)}
        listeners={{ tabLongPress: () => void showWalletSwitcher() }}
      />
      {!isInReview && (
        <Tab.Screen
          name={MarketTab}
          component={tabScreens.MarketTab}
          options={getTabOptions(MarketTab)}
          listeners={reportPress('home_switch$market')}
        />
      )}
      <Tab.Screen
        name={DiscoveryTab}
        component={tabScreens.DiscoveryTab}
        options={getTabOptions(DiscoveryTab)}
        listeners={reportPress('home_switch$browser')}
      />
      <Tab.Screen
        name={ProfileTab}
        component={tabScreens.ProfileTab}
        options={getTabOptions(ProfileTab, unreadCount)}
        listeners={reportPress('home_switch$profile')}
      />
    </Tab.Navigator>
  );
}

/**
 * The page fills the space above the bar, since the wrapping view would otherwise shrink to its
 * content.
 */
const styles = StyleSheet.create({ page: { flex: 1 } });
