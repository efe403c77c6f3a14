import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { openOverlayDialog } from '@/ui/dialog/overlayDialog';
import { Image } from '@/ui/icon/Image';
import { Modal } from '@/ui/modal/Modal';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Options {
  title?: string;
  message?: string;
  onDismiss?: () => void;
}

/** Tells that the device takes requests on its home page alone. */
export function BackToHomeModal({
  title = t('torvi_cannot_receive_command'),
  message = t('please_make_torvi_back_to_home_page'),
  onDismiss,
}: Options = {}): void {
  openOverlayDialog({
    render: ({ answer }) => (
      <Modal
        isVisible
        coverScreen={false}
        swipeToClose={false}
        onDecline={() => answer(onDismiss)}
        animationInTiming={300}
        animationOutTiming={300}
        accessibilityLabel={title}
      >
        <View style={styles.content}>
          <View style={styles.card}>
            <Image source={icon.torviHome} style={styles.picture} />
            <Text accessibilityRole="header" style={styles.title}>
              {title}
            </Text>
            <Text style={styles.message}>{message}</Text>
          </View>
          <Pressable
            testID="closeBackToHome"
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            hitSlop={12}
            onPress={() => answer(onDismiss)}
            style={styles.close}
          >
            <Image source={icon.listClose} style={size.icon} />
          </Pressable>
        </View>
      </Modal>
    ),
  });
}

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  card: {
    width: 290,
    alignItems: 'center',
    paddingHorizontal: 24,
    paddingVertical: 30,
    borderRadius: 14,
    backgroundColor: color.white,
  },
  picture: { width: 96, height: 96, marginBottom: 20 },
  title: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '500', textAlign: 'center' },
  message: { marginTop: 8, color: color.t4, fontSize: 14, lineHeight: 21, textAlign: 'center' },
  close: { marginTop: 24 },
});
