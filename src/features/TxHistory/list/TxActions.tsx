/*
 * Offers the buttons for a payment that hangs: cancel, speed up or broadcast again. The rules
 * about chain, nonce and transaction decide which of them appear, and nothing is drawn when none
 * applies. Cancel and speed up are handed to openAction, while broadcasting again runs in
 * useResubmission, which the parent calls and whose result it spreads into TxActions.
 */
import { useRecyclingState } from '@shopify/flash-list';
import { Pressable, Text, View } from 'react-native';
import { t, tt } from '@/i18n/translate';
import { isTxRetryAble } from '@/store/transactions/nonce';
import type { Tx } from '@/store/transactions/txRecord';
import { showAlert } from '@/ui/dialog/showAlert';
import { color, StyleSheet, size } from '@/ui/style';
import { sendRawTxAsync } from '@/wallet/trackers/blockTracker';
import type { SpeedAction } from '@/wallet/transfer/speedUp/navigation';
import { isChainSpeedAble, isTxCancelAble, isTxSpeedAble } from '@/wallet/transfer/speedUp/rules';

/**
 * The id is required because the retry state is bound to it.
 */
export type StoredTx = Tx & { id: string };

const SmallButton = ({
  title,
  disabled,
  onPress,
}: {
  title: string;
  /**
   * Blocks the press as well as dimming the button, and tells screen readers.
   */
  disabled?: boolean;
  onPress: () => void;
}) => (
  <Pressable
    accessibilityRole="button"
    aria-disabled={disabled}
    disabled={disabled}
    hitSlop={6}
    onPress={onPress}
    style={[styles.button, disabled && styles.off]}
  >
    <Text style={styles.buttonText}>{title}</Text>
  </Pressable>
);

/** Broadcasts a kept transaction again. */
export function useResubmission(tx: StoredTx) {
  // Starts again at false when a recycled row shows another transaction, so its button is not
  // disabled by the former one.
  const [isRetrying, setIsRetrying] = useRecyclingState(false, [tx.id]);
  // A failed broadcast ends in an alert and not in a rejection, so the button can call this
  // without waiting. The flag is cleared after success and failure alike.
  const resubmit = async () => {
    setIsRetrying(true);
    try {
      await sendRawTxAsync(tx);
    } catch (error) {
      showAlert('', tt((error as Error).message));
    }
    setIsRetrying(false);
  };
  return { isRetrying, resubmit };
}

interface Props extends ReturnType<typeof useResubmission> {
  tx: StoredTx;
  /** The account's next one. */
  nonce?: number;
  openAction: (tx: Tx, action: SpeedAction) => void;
}

/** What the user can do for a payment that hangs. */
export function TxActions({ tx, nonce, openAction, isRetrying, resubmit }: Props) {
  const canSpeed = isTxSpeedAble(tx, nonce);
  const canCancel = isTxCancelAble(tx, nonce);
  const isRetryable = isTxRetryAble(tx);
  // The chain has to support speeding up for any button to appear, the resubmit button included.
  if (!isChainSpeedAble(tx.chainType) || !(canSpeed || canCancel || isRetryable)) return null;
  // Cancel and speed up can stand side by side. Resubmitting is the last resort: a transaction
  // that is retryable and can also be cancelled gets just the cancel button.
  return (
    <View style={styles.buttons}>
      {canCancel && <SmallButton title={t('cancel')} onPress={() => openAction(tx, 'CANCEL_TX')} />}
      {canSpeed && <SmallButton title={t('accelerate')} onPress={() => openAction(tx, 'SPEED_UP_TX')} />}
      {isRetryable && !canSpeed && !canCancel && (
        <SmallButton title={t('resubmit_tx')} disabled={isRetrying} onPress={() => void resubmit()} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', marginTop: 6, marginBottom: 4 },
  button: {
    minWidth: 72,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    marginLeft: 10,
    paddingHorizontal: 12,
    borderWidth: size.pixel,
    borderRadius: 14,
    borderColor: color.main,
  },
  off: { opacity: 0.4 },
  buttonText: { color: color.main, fontSize: 13 },
});
