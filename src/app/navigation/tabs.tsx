import type { BottomTabNavigationOptions } from '@react-navigation/bottom-tabs';
import { isAndroidVersionLessThan } from '@/base/validators';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import { color, icon } from '@/ui/style';

const { AssetsTab, MarketTab, DiscoveryTab, ProfileTab } = TAB_NAMES;

export const tabConfig = {
  [AssetsTab]: { name: AssetsTab, title: 'wallet', icon: 'tabAssetThin', testID: 'TabAssets' },
  [MarketTab]: { name: MarketTab, title: 'market', icon: 'tabMarket', testID: 'TabMarket' },
  [DiscoveryTab]: { name: DiscoveryTab, title: 'browse', icon: 'tabDiscover', testID: 'TabBrowser' },
  [ProfileTab]: { name: ProfileTab, title: 'profile', icon: 'tabMe', testID: 'TabProfile' },
} as const;

export type TabName = keyof typeof tabConfig;

/** The tab's options; the profile shows the number of unread notifications. */
export function getTabOptions(name: TabName, unreadCount = 0): BottomTabNavigationOptions {
  const tab = tabConfig[name];
  return {
    title: t(tab.title),
    // The screen may change its title, not its tab's.
    tabBarLabel: t(tab.title),
    tabBarIcon: (place) => <Image source={icon[tab.icon]} tintColor={place.color} />,
    tabBarButtonTestID: tab.testID,
    tabBarBadge: name === ProfileTab && unreadCount > 0 ? unreadCount : undefined,
    tabBarBadgeStyle: { backgroundColor: color.red, color: color.white },
  };
}

/** Older systems lift the tab bar above the keyboard. */
export const getConfigItemOfTabbarKeyboardHide = (): boolean => isAndroidVersionLessThan('6.0.0');
