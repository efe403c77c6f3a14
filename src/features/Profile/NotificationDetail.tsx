/*
 * Shows one notification in full: title, time and a selectable text whose web links can be tapped.
 * The notice arrives whole as a prop, and a tapped link goes to toPostView under the notice's
 * title.
 */
import { ScrollView, Text } from 'react-native';
import { dateLib } from '@/base/date';
import { t } from '@/i18n/translate';
import type { NotificationRecord } from '@/services/notifications/records';
import { toPostView } from '@/services/support/pages';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';

/** Ends before the punctuation that follows a link in a sentence. */
const LINK = /(https?:\/\/[^\s，。；、）》]*[^\s，。；、）》.,;:!?)\]'"])/gi;

/**
 * Splitting by a pattern with one capture group keeps the links in the result, so text has even
 * places and links have odd ones. Text with one link gives three parts, the link at 1; text that
 * starts with a link gets an empty part at 0, so the rule still holds. A second capture group in
 * LINK would break it.
 */
function NotificationDetailScreen({ noti }: { noti: NotificationRecord }) {
  const title = noti.title ?? '';
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.info}>
        {`${dateLib(noti.timestamp * 1000).format('YYYY-MM-DD HH:mm')}  ${t('admin')}`}
      </Text>
      <Text selectable style={styles.text}>
        {(noti.content ?? '').split(LINK).map((part, index) =>
          index % 2 === 0 ? (
            part
          ) : (
            <Text
              // biome-ignore lint/suspicious/noArrayIndexKey: the text doesn't change
              key={index}
              accessibilityRole="link"
              style={styles.link}
              onPress={() => toPostView(part, title)}
            >
              {part}
            </Text>
          ),
        )}
      </Text>
    </ScrollView>
  );
}

NotificationDetailScreen.displayName = 'NotificationDetail';
// A function, so the title is translated when the options are asked for and not at import.
NotificationDetailScreen.navigationOptions = () => ({ title: t('detail') });

export const NotificationDetail = withScreenComponent(NotificationDetailScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  content: { padding: 20 },
  title: { color: color.t2, fontSize: 22, lineHeight: 30, fontWeight: '500' },
  info: { marginTop: 8, marginBottom: 20, color: color.t4, fontSize: 12, lineHeight: 18 },
  text: { color: color.t2, fontSize: 15, lineHeight: 24 },
  link: { color: color.main },
});
