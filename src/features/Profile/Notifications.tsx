/*
 * Shows the notifications in two tabs, one list for each group, which can be swiped, pulled to
 * refresh and marked as read together. The selected index lives in NotificationsScreen and is set
 * by both the tabs and the pager, so they stay in step. The lists read their notices from the
 * store; a refresh only starts the update and reports failure, and new rows arrive through the
 * selectors.
 */
import { useEffect, useRef, useState } from 'react';
import { FlatList, Pressable, RefreshControl, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { doNothing } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { Pager } from '@/features/Common/Pager';
import { type TextKey, t, tt } from '@/i18n/translate';
import { notificationCenter, readAllNotifications } from '@/services/notifications/notifications';
import type { NotificationGroup } from '@/services/notifications/records';
import {
  selectAllNotifications,
  selectNotificationsByDisplayGroup,
  selectUnreadNotifications,
} from '@/services/notifications/selectors';
import { firebaseMessage } from '@/services/push/push';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { Placeholder } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet, size } from '@/ui/style';
import { NoticeItem } from './NoticeItems';

/**
 * The order counts: a tab's place in this array is also the index of its page, as both are drawn
 * from it.
 */
const TABS: { group: NotificationGroup; title: TextKey }[] = [
  { group: 'wallet', title: 'transaction_notice' },
  { group: 'system', title: 'system_message' },
];

const FIRST_ROWS = 25;

interface TabProps {
  group: NotificationGroup;
  title: TextKey;
  isSelected: boolean;
  onPress: () => void;
}

function Tab({ group, title, isSelected, onPress }: TabProps) {
  // Selects a boolean, so a tab is drawn again when its dot comes or goes and not for each further
  // unread notice.
  const hasUnread = useSelector((state: RootState) => selectUnreadNotifications(state, group).length > 0);
  return (
    <Pressable
      role="tab"
      aria-selected={isSelected}
      testID={`notices-${group}`}
      onPress={onPress}
      style={styles.tab}
    >
      <Text style={[styles.tabTitle, isSelected && styles.selectedTitle]}>{t(title)}</Text>
      {hasUnread && <View testID={`unread-${group}`} style={styles.dot} />}
      {isSelected && <View style={styles.mark} />}
    </Pressable>
  );
}

interface ListProps {
  group: NotificationGroup;
  refreshing: NotificationGroup | undefined;
  refresh: (group: NotificationGroup) => void;
}

function NoticeList({ group, refreshing, refresh }: ListProps) {
  const notices = useSelector((state: RootState) => selectNotificationsByDisplayGroup(state, group));
  const onRefresh = () => refresh(group);
  // The placeholder sits in a ScrollView of its own, so that an empty list can still be pulled to
  // refresh.
  if (notices.length === 0) {
    return (
      <ScrollView
        contentContainerStyle={styles.empty}
        refreshControl={<RefreshControl refreshing={refreshing !== undefined} onRefresh={onRefresh} />}
      >
        <Placeholder type="NoResult" titles={[t('no_notifications')]} />
      </ScrollView>
    );
  }
  return (
    <FlatList
      data={notices}
      initialNumToRender={FIRST_ROWS}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <NoticeItem notice={item} />}
      refreshControl={<RefreshControl refreshing={refreshing === group} onRefresh={onRefresh} />}
    />
  );
}

function useRefresh() {
  const [refreshing, setRefreshing] = useState<NotificationGroup>();
  // A ref changes at once, while the state shows only in the next render. Two quick pulls could
  // both pass a check of the state; here the second is dropped, even when it is for the other
  // group.
  const isBusy = useRef(false);
  const refresh = async (group: NotificationGroup) => {
    if (isBusy.current) return;
    isBusy.current = true;
    setRefreshing(group);
    // The catch turns a failed update into an alert, so the lines that end the busy state are
    // still reached.
    await notificationCenter
      .updateNotifications(group)
      .catch((error) => showAlert(null, tt(messageOf(error))));
    isBusy.current = false;
    setRefreshing(undefined);
  };
  return { refreshing, refresh };
}

/** The badge of the app goes with the last notification. */
function useBadgeReset() {
  const count = useSelector(selectAllNotifications).length;
  // Starts with the present count, so opening the screen with no notifications resets nothing.
  // Going from 3 to 0 does reset the badge; staying at 0 does not.
  const lastCount = useRef(count);
  useEffect(() => {
    if (lastCount.current > 0 && count === 0) firebaseMessage.resetBadge();
    lastCount.current = count;
  }, [count]);
}

function NotificationsScreen() {
  const [index, setIndex] = useState(0);
  // The window's width serves until the first layout. A layout that reports 0 is ignored, as the
  // pages would otherwise collapse.
  const [width, setWidth] = useState(size.windowWidth);
  const list = useRefresh();
  useBadgeReset();

  // Updates without naming a group, and silently, because the user didn't ask for it; a pulled
  // refresh shows its error. The cleanup runs when the screen is unmounted, not when the user
  // switches tabs.
  useEffect(() => {
    notificationCenter.updateNotifications().catch(doNothing);
    return () => void notificationCenter.deleteNotifications();
  }, []);
  // The key must match the id of the header button in navigationOptions, which has no access to
  // the component itself.
  useScreenHandlers({ readAll: () => dispatch(readAllNotifications()) });

  return (
    <View style={styles.page}>
      <View role="tablist" style={styles.tabs}>
        {TABS.map((tab, place) => (
          <Tab key={tab.group} {...tab} isSelected={place === index} onPress={() => setIndex(place)} />
        ))}
      </View>
      <Pager
        index={index}
        onIndexChange={setIndex}
        pageWidth={width}
        width={width}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)}
        style={styles.pager}
      >
        {TABS.map(({ group }) => (
          <NoticeList key={group} group={group} {...list} />
        ))}
      </Pager>
    </View>
  );
}

NotificationsScreen.displayName = 'Notifications';
NotificationsScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('notifications'),
  headerRight: () =>
    renderHeaderButtons(route, {
      id: 'readAll',
      testID: 'readAll',
      title: t('make_all_read'),
      fontSize: 14,
      tintColor: color.t2,
    }),
});

export const Notifications = withScreenComponent(NotificationsScreen);

/**
 * The mark is positioned absolutely, so selecting a tab doesn't shift its title. The dot's bottom
 * margin of 8 lifts it 4 above the middle of the row.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  tabs: { flexDirection: 'row', borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  tab: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', height: 44 },
  tabTitle: { color: color.t4, fontSize: 15 },
  selectedTitle: { color: color.main, fontWeight: '500' },
  mark: { position: 'absolute', bottom: 0, width: 32, height: 2, backgroundColor: color.main },
  dot: { width: 6, height: 6, marginLeft: 4, marginBottom: 8, borderRadius: 3, backgroundColor: color.red },
  pager: { flex: 1 },
  empty: { flexGrow: 1 },
});
