import { type Ref, useImperativeHandle, useState } from 'react';
import { Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { Modal } from '@/ui/modal/Modal';
import { color, StyleSheet } from '@/ui/style';

export interface FeeAlertHandle {
  show: () => void;
}

interface Props {
  ref?: Ref<FeeAlertHandle>;
  onCancel?: () => void;
  onConfirm?: () => void;
}

/** Asks what to do with a fee that was typed and not confirmed. */
export function FeeAlert({ ref, onCancel, onConfirm }: Props) {
  const [isVisible, setIsVisible] = useState(false);
  useImperativeHandle(ref, () => ({ show: () => setIsVisible(true) }));

  const answer = (callback?: () => void) => () => {
    setIsVisible(false);
    callback?.();
  };

  return (
    <Modal
      isVisible={isVisible}
      swipeToClose={false}
      backButtonClose={false}
      onDecline={answer(onCancel)}
      accessibilityLabel={t('miner_fee')}
    >
      <View style={styles.dialog}>
        <Text style={styles.message}>{t('confirm_fee_setting_before_leave')}</Text>
        <View style={styles.buttons}>
          <Button
            type="ghost"
            hasFirstFocus
            title={t('cancel')}
            containerStyle={styles.button}
            style={styles.cancel}
            textStyle={styles.cancelText}
            onPress={answer(onCancel)}
          />
          <Button
            title={t('confirm')}
            containerStyle={styles.button}
            style={styles.wide}
            onPress={answer(onConfirm)}
          />
        </View>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  dialog: { width: 280, padding: 20, borderRadius: 12, backgroundColor: color.white },
  message: {
    marginTop: 4,
    marginBottom: 20,
    color: color.t2,
    fontSize: 16,
    lineHeight: 23,
    textAlign: 'center',
  },
  buttons: { flexDirection: 'row', marginHorizontal: -5 },
  button: { flex: 1, marginHorizontal: 5 },
  wide: { alignSelf: 'stretch', paddingHorizontal: 4 },
  cancel: { alignSelf: 'stretch', paddingHorizontal: 4, backgroundColor: color.t9 },
  cancelText: { color: color.t4 },
});
