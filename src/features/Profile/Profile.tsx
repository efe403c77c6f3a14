/*
 * Draws the profile tab: a header with the bell and its unread count, above lists of entries that
 * lead to other screens or web pages. Most of what varies comes from the store: the dots for an
 * unvisited explore page and a newer version, and the entries that depend on the review flag and
 * the language. The first focus also fetches notifications, and the count in the header follows
 * through its selector.
 */
import { useRef } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { getVersion } from '@/base/device';
import { doNothing } from '@/base/errorReporter';
import { compareSemver } from '@/base/validators';
import { WCEntry } from '@/features/Common/walletConnect/WCEntry';
import { t } from '@/i18n/translate';
import { setting } from '@/platform/settings';
import { track } from '@/services/analytics/analytics';
import { notificationCenter } from '@/services/notifications/notifications';
import { selectUnreadNotifications } from '@/services/notifications/selectors';
import { toPostView } from '@/services/support/pages';
import { selectLatest, selectLocale } from '@/store/deviceSelectors';
import { selectExploreVisited } from '@/store/localData/globalSelectors';
import { WEBSITE } from '@/store/remoteConfig/website';
import { selectIsInReview } from '@/store/reviewFlag';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Image, List } from '@/ui';
import { SettingItem } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * Both pages are read once, when the module loads, with an address under the website as the second
 * argument.
 */
const WALLET_MANUAL_PAGE = setting('WALLET_MANUAL_PAGE', `${WEBSITE}/manual`);
const TERMS_PAGE = setting('TERMS_PAGE', `${WEBSITE}/terms`);

/**
 * Returns a handler and doesn't navigate by itself, so it can be called while rendering, as the
 * entries below do.
 */
const open = (target: NavTarget) => () => NavigationService.navigate(target);

function ProfileHeader() {
  // No group is passed here, so the count isn't narrowed to one tab of the notifications screen.
  const count = useSelector(selectUnreadNotifications).length;
  const { top } = useSafeAreaInsets();
  const openNotifications = () => {
    track('profile_notification$click', { unread_count: count });
    NavigationService.navigate({ screen: 'Notifications' });
  };
  // The empty view on the left is as wide as the bell's button on the right, 44 each, which keeps
  // the title in the middle. The top inset is added as padding, so the white background reaches
  // behind the status bar.
  return (
    <View style={[styles.header, { paddingTop: top }]}>
      <View style={styles.side} />
      <Text accessibilityRole="header" style={styles.title}>
        {t('profile')}
      </Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={count > 0 ? `${t('notifications')}, ${count}` : t('notifications')}
        testID="notifications"
        onPress={openNotifications}
        style={styles.side}
      >
        <Image source={icon.bell} style={size.icon} />
        {count > 0 && (
          <View style={styles.badge}>
            <Text testID="unreadCount" style={styles.count}>
              {count}
            </Text>
          </View>
        )}
      </Pressable>
    </View>
  );
}

/**
 * Gives undefined rather than false, so an entry without news simply has nothing after its title.
 */
const dot = (isShown: boolean) => (isShown ? <View testID="newDot" style={styles.dot} /> : undefined);

function useHasNewVersion(): boolean {
  const { version } = useSelector(selectLatest);
  // Without a known latest version the answer is false and nothing is compared. With 1.2.0
  // installed and 1.3.0 as the latest, the comparison gives -1 and the dot shows; equal versions
  // give none.
  return Boolean(version) && compareSemver(getVersion(), String(version)) === -1;
}

function ProfileScreen() {
  const isInReview = useSelector(selectIsInReview);
  // Matches 'zh' anywhere in the locale and in any case, so 'zh-CN' counts; a missing locale
  // counts as not Chinese.
  const isChinese = /zh/i.test(useSelector(selectLocale) ?? '');
  const wasExploreVisited = useSelector(selectExploreVisited);
  const hasNewVersion = useHasNewVersion();

  // Focus returns each time the user comes back to this screen, but one fetch per mount is enough.
  // The flag is set before the request, so a failed one isn't repeated on the next focus, and its
  // error is dropped silently.
  const hasFetched = useRef(false);
  useScreenHandlers({
    onDidFocus: () => {
      if (hasFetched.current) return;
      hasFetched.current = true;
      notificationCenter.updateNotifications().catch(doNothing);
    },
  });

  const openWallets = () => {
    // The wallet is read at the moment of the tap and not through useSelector, as nothing on the
    // screen depends on it.
    track('wallet_manage_homepage', { chainType: selectCurrentWallet()?.chainType, from: 'Profile' });
    NavigationService.navigate({ screen: 'WalletsManage' });
  };

  // Help is hidden while the review flag is set; the manual also needs a Chinese locale. Terms and
  // the about page stay in either case.
  return (
    <View style={styles.page}>
      <ProfileHeader />
      <ScrollView contentContainerStyle={styles.content}>
        <List>
          <SettingItem testID="wallets" title={t('wallet_manage')} onPress={openWallets} />
        </List>
        <List>
          <SettingItem testID="contacts" title={t('contacts')} onPress={open({ screen: 'ContactList' })} />
          <SettingItem testID="settings" title={t('usage_setting')} onPress={open({ screen: 'Setting' })} />
          <SettingItem
            testID="explore"
            title={t('explore')}
            extraAfter={dot(!wasExploreVisited)}
            onPress={open({ screen: 'Explore' })}
          />
        </List>
        <List>
          {!isInReview && (
            <SettingItem
              testID="help"
              title={t('help_and_feedback')}
              onPress={open({ screen: 'HelpCenter' })}
            />
          )}
          {!isInReview && isChinese && (
            <SettingItem
              testID="manual"
              title={t('wallet_manual')}
              onPress={() => toPostView(WALLET_MANUAL_PAGE, t('wallet_manual'))}
            />
          )}
          <SettingItem
            testID="terms"
            title={t('user_agreement')}
            onPress={() => toPostView(TERMS_PAGE, t('user_agreement'))}
          />
          <SettingItem
            testID="about"
            title={t('about_us')}
            extraAfter={dot(hasNewVersion)}
            onPress={open({ screen: 'About' })}
          />
        </List>
      </ScrollView>
      <WCEntry />
    </View>
  );
}

/** The tab of the user's own matters. */
export const Profile = withScreenComponent(ProfileScreen);

/**
 * The badge starts at 22, the middle of the 44 wide button, and grows to the right with longer
 * counts. Its radius of 8 is half its height, which keeps the ends round.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingBottom: 24 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 44,
    paddingHorizontal: 10,
    backgroundColor: color.white,
  },
  side: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, color: color.t2, fontSize: 17, fontWeight: '500', textAlign: 'center' },
  badge: {
    position: 'absolute',
    top: 4,
    left: 22,
    minWidth: 16,
    height: 16,
    paddingHorizontal: 4,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.red,
  },
  count: { color: color.white, fontSize: 10, lineHeight: 14 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: color.red },
});
