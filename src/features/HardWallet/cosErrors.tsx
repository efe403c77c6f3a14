/*
 * Recognises two refusals of the device by their message and explains them in a dialog. The
 * message serves three ends: it identifies the error, is the key of the translated text, and
 * selects the help that is offered. An outdated system leads to a help article, the other case to
 * the shop.
 */
import { Text, View } from 'react-native';
import { messageOf } from '@/base/text';
import { type TextKey, t, tt } from '@/i18n/translate';
import { toDappView, toTorviHelpCenter } from '@/services/support/pages';
import { Button, Modal } from '@/ui';
import { openOverlayDialog } from '@/ui/dialog/overlayDialog';
import { color, StyleSheet } from '@/ui/style';
import { getShopUrl } from './shop';

/** What the device refuses an applet with. */
export const COS_ERRORS = {
  /** Its system is too old. */
  TORVI_COS_NEED_TO_UPDATE: 'torvi_tsm_cos_version_unsupport_applet',
  /** The model can't hold it. */
  TORVI_VERSION_UNSUPPORT_APPLET: 'torvi_tsm_device_unsupport_applet',
} as const satisfies Record<string, TextKey>;

const UPDATE_ARTICLE = '1500002120502';

/**
 * The whole message must match; a longer text that merely contains one of the keys does not count.
 */
export const isCosError = (error: unknown): boolean =>
  Object.values(COS_ERRORS).some((message) => message === messageOf(error));

/** Tells what keeps the applet away, and leads to the way out. */
export function showCosErrorDialog({ message }: { message: string }): void {
  // Whatever is not the message about the old system gets the shop button, so callers should check
  // with isCosError first.
  const isOld = message === COS_ERRORS.TORVI_COS_NEED_TO_UPDATE;
  // Both targets are wrapped in functions, so the shop address is not worked out until its page is
  // opened.
  const help = isOld
    ? { text: t('view_tutorial'), open: () => toTorviHelpCenter('', UPDATE_ARTICLE) }
    : { text: t('torvi_pro_buy_now'), open: () => toDappView(getShopUrl(), '') };
  // The help button passes its function to answer instead of calling it, whereas confirming or
  // declining passes nothing.
  openOverlayDialog({
    render: ({ answer }) => (
      <Modal
        isVisible
        coverScreen={false}
        swipeToClose={false}
        onDecline={() => answer()}
        accessibilityLabel={tt(message)}
      >
        <View style={styles.card}>
          <Text style={styles.message}>{tt(message)}</Text>
          <Button size="large" testID="cosHelp" title={help.text} onPress={() => answer(help.open)} />
          <Button
            type="ghost"
            testID="cosConfirm"
            title={t('confirm')}
            color={color.white}
            textStyle={styles.confirmText}
            onPress={() => answer()}
          />
        </View>
      </Modal>
    ),
  });
}

const styles = StyleSheet.create({
  card: { width: 310, gap: 8, padding: 20, borderRadius: 14, backgroundColor: color.white },
  message: {
    marginTop: 6,
    marginBottom: 14,
    color: color.t2,
    fontSize: 15,
    lineHeight: 23,
    textAlign: 'center',
  },
  confirmText: { color: color.t4 },
});
