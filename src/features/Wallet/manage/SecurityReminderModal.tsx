/*
 * Fixes the texts and the look of an alert with two buttons, and leaves its visibility, the
 * wording of the cancel button and both outcomes to the caller. It holds no state of its own, so
 * the caller has to change visible once a button has been answered.
 */
import { t } from '@/i18n/translate';
import { AlertModal } from '@/ui/dialog/AlertModal';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  visible: boolean;
  /**
   * Shown as given, while the other texts are looked up here.
   */
  cancelText: string;
  onConfirm: () => void;
  onCancel: () => void;
}

/** Reminds the user that the identity's phrase is not backed up yet. */
export const SecurityReminderModal = ({ visible, cancelText, onConfirm, onCancel }: Props) => (
  <AlertModal
    coverScreen
    runAfterInteractionsWhenMount={false}
    visible={visible}
    title={t('security_reminder')}
    messages={[t('security_reminder_notice'), t('security_reminder_desc_1'), t('security_reminder_desc_2')]}
    confirmText={t('backup_now')}
    cancelText={cancelText}
    onConfirm={onConfirm}
    onCancel={onCancel}
    mainStyle={styles.main}
    messageWrapStyle={styles.messages}
    messageStyle={styles.message}
    buttonWrapperStyle={styles.buttons}
    confirmBtnStyle={styles.confirm}
    confirmTextStyle={styles.confirmText}
    cancelBtnStyle={styles.cancel}
  />
);

/**
 * The column-reverse puts the button that is rendered last on top, and the flex values keep both
 * from stretching along that column.
 */
const styles = StyleSheet.create({
  main: { paddingBottom: 12, borderBottomWidth: 0 },
  messages: { maxHeight: 174 },
  message: { marginBottom: 8 },
  buttons: { flexDirection: 'column-reverse', paddingHorizontal: 20, paddingBottom: 12 },
  confirm: { flexGrow: 0, flexShrink: 0, flexBasis: 'auto', borderRadius: 8, backgroundColor: color.main },
  confirmText: { color: color.white },
  cancel: { flexGrow: 0, flexShrink: 0, flexBasis: 'auto', borderRightWidth: 0 },
});
