import { useRecyclingState } from '@shopify/flash-list';
import { Pressable, Text, View } from 'react-native';
import { findByChain } from '@/base/chainTypes';
import { t, tt } from '@/i18n/translate';
import type { ChainRecord } from '@/store/models/types';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { isTxRetryAble } from '@/store/transactions/nonce';
import {
  CONFIRM_NUMBER_MAP,
  SAFE_BLOCK_CONFIRM_NUMBER,
  type Tx,
  txStatus,
} from '@/store/transactions/transactions';
import { Progress } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { color, StyleSheet, size } from '@/ui/style';
import { sendRawTxAsync } from '@/wallet/trackers/blockTracker';
import {
  goToSpeedPreviewForEthereum,
  isChainSpeedAble,
  isTxCancelAble,
  isTxSpeedAble,
} from '@/wallet/transfer/speedUp';

type Block = NonNullable<ChainRecord['block']>[string];

/** The share of the blocks that the transaction needs on top of its own. */
export function getProgress(tx: Tx, { latest = 0, safe }: Block = {}): number {
  const needed = safe
    ? SAFE_BLOCK_CONFIRM_NUMBER
    : (findByChain(CONFIRM_NUMBER_MAP, tx.chainType ?? 'ETHEREUM') ?? 1);
  const blockNumber = Number(tx.blockNumber ?? 0);
  if (blockNumber <= 0 || isTxRetryAble(tx)) return 0;
  return Math.max(Math.min(latest - blockNumber, needed - 1), 0) / needed;
}

const SmallButton = ({
  title,
  disabled,
  onPress,
}: {
  title: string;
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

interface Props {
  tx: HistoryTx & { id: string };
  nonce: number;
  chain?: ChainRecord;
}

/** How far an open payment is, and what the user can do for one that hangs. */
export function TxProgress({ tx: record, nonce, chain }: Props) {
  const tx = record as Tx & { id: string };
  const [isRetrying, setIsRetrying] = useRecyclingState(false, [tx.id]);
  const isRetryable = isTxRetryAble(tx);
  if (!isRetryable && tx.status !== txStatus.pending && tx.status !== txStatus.confirming) return null;

  const resubmit = async () => {
    setIsRetrying(true);
    try {
      await sendRawTxAsync(tx);
    } catch (error) {
      showAlert('', tt((error as Error).message));
    }
    setIsRetrying(false);
  };

  const canSpeed = isTxSpeedAble(tx, nonce);
  const canCancel = isTxCancelAble(tx, nonce);
  return (
    <>
      <Progress progress={getProgress(tx, chain?.block?.[record.caip2])} style={styles.bar} />
      {isChainSpeedAble(tx.chainType) && (canSpeed || canCancel || isRetryable) ? (
        <View style={styles.buttons}>
          {canCancel && (
            <SmallButton title={t('cancel')} onPress={() => goToSpeedPreviewForEthereum(tx, 'CANCEL_TX')} />
          )}
          {canSpeed && (
            <SmallButton
              title={t('accelerate')}
              onPress={() => goToSpeedPreviewForEthereum(tx, 'SPEED_UP_TX')}
            />
          )}
          {isRetryable && !canSpeed && !canCancel && (
            <SmallButton title={t('resubmit_tx')} disabled={isRetrying} onPress={() => void resubmit()} />
          )}
        </View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  bar: { marginTop: 4, marginBottom: 4 },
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
