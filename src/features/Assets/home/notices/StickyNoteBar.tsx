import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { readNotification } from '@/services/notifications/notifications';
import type { NotificationRecord } from '@/services/notifications/records';
import { toPostView } from '@/services/support/pages';
import { dispatch } from '@/store/storeAccessor';
import { color, StyleSheet } from '@/ui/style';
import { ImageBanner } from './ImageBanner';
import { reportPopup } from './reportPopup';

type Props =
  | { type: 'notification'; note: NotificationRecord }
  /** Without an action it only tells. */
  | { type: 'note'; title: string; onPress?: () => void };

function NotificationBanner({ note }: { note: NotificationRecord }) {
  const { id, title, url, image } = note;
  const answer = (result: 0 | 1) => {
    reportPopup(note, result);
    dispatch(readNotification(id, true));
  };
  return (
    <ImageBanner
      source={{ uri: image ?? undefined }}
      resizeMode="cover"
      label={title ?? ''}
      bannerStyle={styles.banner}
      onPress={() => {
        if (url) toPostView(url, title ?? '');
        answer(1);
      }}
      onClose={() => answer(0)}
    />
  );
}

/** The one notice at the lower edge of the home page. */
export function StickyNoteBar(props: Props) {
  if (props.type === 'notification') return <NotificationBanner note={props.note} />;
  if (props.type !== 'note') return null;

  const { title, onPress } = props;
  const view = () => {
    reportPopup({ type: 'stickyNote', category: 'note', title }, 1);
    onPress?.();
  };
  return (
    <View style={styles.bar}>
      <Text style={styles.title}>{title}</Text>
      {onPress && (
        <Pressable
          accessibilityRole="button"
          hitSlop={12}
          onPress={view}
          style={({ pressed }) => [styles.button, pressed && styles.pressed]}
        >
          <Text style={styles.buttonText}>{t('view')}</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  banner: { height: 70 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 10,
    backgroundColor: color.main,
  },
  title: { flex: 1, fontSize: 12, lineHeight: 17, color: color.white },
  button: { paddingHorizontal: 12, paddingVertical: 5, borderRadius: 12, backgroundColor: color.white },
  pressed: { opacity: 0.7 },
  buttonText: { fontSize: 12, lineHeight: 16, fontWeight: '500', color: color.main },
});
