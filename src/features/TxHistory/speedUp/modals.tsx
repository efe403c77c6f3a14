/*
 * Draws two bottom dialogs, one to confirm speeding up a transaction and one to confirm cancelling
 * it. They keep no state: the caller decides with visible when one shows, hears of the choice
 * through onConfirm and onClose, and passes in fees and the coin's symbol as finished text.
 * Nothing is calculated or sent from here.
 */
import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { BottomDialog } from '@/ui/dialog/BottomDialog';
import { color, icon, StyleSheet } from '@/ui/style';

/**
 * What both dialogs share. The caller owns visible, so it has to set it to false itself after
 * either callback.
 */
interface SheetProps {
  visible: boolean;
  onConfirm: () => void;
  onClose: () => void;
}

/**
 * One column of the fee comparison. With flex 1 on both columns the arrow between them stays in
 * the middle, even when one amount is longer than the other.
 */
const Fee = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.fee}>
    <Text style={styles.label}>{label}</Text>
    <Text style={styles.value}>{value}</Text>
  </View>
);

interface SpeedProps extends SheetProps {
  /** Both as text. */
  fee: string;
  /**
   * Shown to the right of the arrow, as the fee after the change.
   */
  newFee: string;
}

export const SpeedModal = ({ visible, onConfirm, onClose, fee, newFee }: SpeedProps) => (
  <BottomDialog
    visible={visible}
    position="bottom"
    icon={icon.speed}
    title={t('accelerate_tx')}
    description={t('use_network_optimal_fee_rate')}
    onClose={onClose}
    innerAddon={
      <View style={styles.fees}>
        <Fee label={t('before_accelerate')} value={fee} />
        <Image source={icon.exchangeRight} />
        <Fee label={t('after_accelerate')} value={newFee} />
      </View>
    }
    rightButton={{ testID: 'confirmSpeedUp', title: t('confirm'), onPress: onConfirm }}
  />
);

interface CancelProps extends SheetProps {
  /** Of the network's coin. */
  symbol: string;
  /**
   * Called by a press on any part of the warning line, text or icon. The dialog is not closed here
   * first.
   */
  toHelp: () => void;
}

/**
 * The symbol is handed to the translation, so the description can name the network's own coin
 * although its key speaks of eth.
 */
export const CancelModal = ({ visible, onConfirm, onClose, symbol, toHelp }: CancelProps) => (
  <BottomDialog
    visible={visible}
    position="bottom"
    icon={icon.cancel}
    title={t('cancel_tx')}
    description={t('send_0_eth_to_yourself', { symbol })}
    onClose={onClose}
    innerAddon={
      <Pressable accessibilityRole="button" hitSlop={8} onPress={toHelp} style={styles.help}>
        <Text style={styles.helpText}>{t('cancel_tx_might_not_successful')}</Text>
        <Image source={icon.helpGray} style={styles.helpIcon} />
      </Pressable>
    }
    rightButton={{ testID: 'confirmCancel', title: t('confirm'), onPress: onConfirm }}
  />
);

const styles = StyleSheet.create({
  fees: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 20,
    paddingVertical: 12,
    borderRadius: 8,
    backgroundColor: color.t9,
  },
  fee: { flex: 1, alignItems: 'center', paddingHorizontal: 6 },
  label: { color: color.t4, fontSize: 12, lineHeight: 18, textAlign: 'center' },
  value: {
    marginTop: 2,
    color: color.t2,
    fontSize: 15,
    lineHeight: 21,
    fontWeight: '500',
    textAlign: 'center',
  },
  help: { flexDirection: 'row', alignItems: 'center', marginTop: 16 },
  helpText: { flexShrink: 1, color: color.t4, fontSize: 13, lineHeight: 19 },
  helpIcon: { width: 14, height: 14, marginLeft: 4 },
});
