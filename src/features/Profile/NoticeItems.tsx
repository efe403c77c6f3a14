/*
 * Draws one notification as a row of a list and reacts to a tap on it. NoticeItem picks the kind
 * of row: a wallet's notice shows the transaction's outcome, counterpart and network, while
 * another shows its own title and content. Both hand their title, body and way of opening to
 * NoticeRow, which adds the time and the unread look, and on a tap opens the target, marks the
 * notice as read and tracks the tap.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { isBitcoinCash } from '@/base/chainTypes';
import { dateLib } from '@/base/date';
import { ellipsisAddress } from '@/base/format/text';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { readNotification } from '@/services/notifications/notifications';
import { isWalletNotification, type NotificationRecord } from '@/services/notifications/records';
import { dispatch } from '@/store/storeAccessor';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { getNoticeTitle } from './noticeTitle';
import { findNoticeNetwork, isOutgoing, openNoticeTx } from './openNoticeTx';

interface Props {
  notice: NotificationRecord;
}

interface RowProps extends Props {
  title: string;
  thumb?: ReactNode;
  children: ReactNode;
  onPress: () => void;
}

function NoticeRow({ notice, title, thumb, children, onPress }: RowProps) {
  const press = () => {
    // Taken before the dispatch below marks the notice as read, so the tracked is_red tells how
    // the row looked when it was tapped.
    const isUnread = !notice.isRead;
    onPress();
    dispatch(readNotification(notice.id));
    const type = isWalletNotification(notice) ? 'transfer' : 'system';
    track('profile_notification$read', { type, title, is_red: isUnread });
  };
  return (
    <PlatformTouchable testID="notice" onPress={press} style={[styles.row, !notice.isRead && styles.unread]}>
      {thumb}
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[styles.title, !notice.isRead && styles.unreadTitle]}>
            {title}
          </Text>
          <Text style={styles.time}>{dateLib(notice.timestamp * 1000).format('MM-DD HH:mm')}</Text>
        </View>
        {children}
      </View>
    </PlatformTouchable>
  );
}

/**
 * Passes the whole notice along, so the detail screen needs no lookup by id.
 */
function SystemNoticeItem({ notice }: Props) {
  const open = () =>
    NavigationService.navigate({ screen: 'NotificationDetail', passProps: { noti: notice } });
  return (
    <NoticeRow notice={notice} title={notice.title ?? ''} onPress={open}>
      <Text numberOfLines={1} style={styles.detail}>
        {notice.content}
      </Text>
    </NoticeRow>
  );
}

function TransferNoticeItem({ notice }: Props) {
  const meta = notice.metaInfo ?? {};
  const { mode, chainType } = meta;
  // Matches 'send_success' as well as any mode that begins with 'approve'. A missing mode becomes
  // an empty string, matches neither and gets the icon for failure.
  const isDone = /success|^approve/.test(mode ?? '');
  // The other side of the transfer: the receiver when the wallet sent, else the sender. The label
  // in the row asks isOutgoing too, so the two must change together.
  const counterpart = (isOutgoing(meta) ? meta.receiver : meta.sender) ?? '';
  const address = isBitcoinCash(chainType) ? cashPrefix(counterpart) : counterpart;
  return (
    <NoticeRow
      notice={notice}
      title={getNoticeTitle(meta)}
      thumb={<Image source={isDone ? icon.txDone : icon.txFail} style={styles.thumb} />}
      onPress={() => openNoticeTx(notice)}
    >
      <View style={styles.line}>
        <Text numberOfLines={1} style={styles.detail}>
          {`${t(isOutgoing(meta) ? 'receiver' : 'sender')}：${ellipsisAddress(address, 10, 6)}`}
        </Text>
        <Text style={styles.time}>{findNoticeNetwork(meta)?.chainName}</Text>
      </View>
    </NoticeRow>
  );
}

/** A notification in its list: about a wallet's transaction or from the makers of the app. */
export const NoticeItem = ({ notice }: Props) =>
  isWalletNotification(notice) ? (
    <TransferNoticeItem notice={notice} />
  ) : (
    <SystemNoticeItem notice={notice} />
  );

/**
 * Two lines of text with their padding take 12 + 22 + 18 + 12 = 64, so minHeight sets the row to
 * 66. Title and detail have flex 1 and are cut to one line, which leaves the time and the
 * network's name their room at the right.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 66,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    paddingVertical: 12,
    backgroundColor: color.white,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  unread: { backgroundColor: '#F0F8FE' },
  thumb: { width: 28, height: 28, marginRight: 12 },
  texts: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, color: color.t2, fontSize: 15, lineHeight: 22 },
  unreadTitle: { fontWeight: '500' },
  time: { marginLeft: 10, color: color.t4, fontSize: 12, lineHeight: 18 },
  detail: { flex: 1, color: color.t4, fontSize: 12, lineHeight: 18 },
});
