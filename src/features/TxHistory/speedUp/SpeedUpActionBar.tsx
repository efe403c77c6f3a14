import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { delay } from '@/services/tasks/tasks';
import { useCurrentNetwork } from '@/store/storeHooks';
import { getLatestSpeedup } from '@/store/transactions/nonce';
import type { Tx } from '@/store/transactions/txRecord';
import { Button } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { usePage } from '@/ui/navigation/usePage';
import { color, StyleSheet, size } from '@/ui/style';
import { formatFee, getHigherFee, getTxFee, type SpeedFee } from '@/wallet/transfer/speedUp/fees';
import type { SpeedAction } from '@/wallet/transfer/speedUp/navigation';
import { cancelTx, speedTx } from '@/wallet/transfer/speedUp/requests';
import { isTxCancelAble, isTxSpeedAble } from '@/wallet/transfer/speedUp/rules';
import { CancelModal, SpeedModal } from './modals';
import { toReplaceable } from './replaceable';

const DEBOUNCE = 500;
/** A closing sheet hands over to the next one. */
const SHEET_PAUSE = 500;
const HELP_ARTICLE = '900003248846';

interface Props {
  tx?: Tx;
  /** The account's next one. */
  nonce: number;
  autoRunAction?: SpeedAction;
}

/** Speeds up a payment that waits, or cancels it. */
export function SpeedUpActionBar({ tx: record, nonce, autoRunAction }: Props) {
  const network = useCurrentNetwork();
  const bottomInset = useBottomInset();
  const page = usePage();
  const [shown, setShown] = useState<SpeedAction>();
  const [newFee, setNewFee] = useState<SpeedFee>();
  const isBusy = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The opened payment says what can be done; a payment that was sped up or cancelled has left its place to another.
  const opened = toReplaceable(record, network);
  const tx = toReplaceable(useSelector(() => record && getLatestSpeedup(record)) ?? undefined, network);
  const latestTx = useRef(tx);
  latestTx.current = tx;

  const openSoon = useRef((action: SpeedAction) => {
    const open = async () => {
      const replaced = latestTx.current;
      if (isBusy.current || !replaced) return;
      isBusy.current = true;
      const fee = await getHigherFee(replaced).catch(() => undefined);
      isBusy.current = Boolean(fee);
      if (!fee) return;
      setNewFee(fee);
      setShown(action);
    };
    clearTimeout(timer.current);
    timer.current = setTimeout(() => void open(), DEBOUNCE);
  }).current;

  useEffect(() => {
    if (autoRunAction) openSoon(autoRunAction);
    return () => clearTimeout(timer.current);
  }, [autoRunAction, openSoon]);

  if (!opened || !tx) return null;

  /** Closes the sheet, and lets the buttons work again when the step has ended. */
  const finish = async (step?: () => unknown) => {
    // A second press meets the sheet on its way out.
    if (!shown) return;
    setShown(undefined);
    try {
      if (!step) return;
      await delay(SHEET_PAUSE);
      if (page.isOpen()) await step();
    } catch {
      // The signing flow has told the user why it failed.
    } finally {
      isBusy.current = false;
    }
  };

  const fee = newFee ?? getTxFee(tx) ?? {};
  const canSpeed = isTxSpeedAble(opened, nonce);
  const canCancel = isTxCancelAble(opened, nonce);
  const width = canSpeed && canCancel ? styles.half : styles.whole;
  return (
    <>
      {canSpeed || canCancel ? (
        <View style={[styles.bar, { paddingBottom: bottomInset + MARGIN }]}>
          {canCancel && (
            <Button
              type="ghost"
              testID="cancelTx"
              title={t('cancel_tx')}
              onPressIn={() => openSoon('CANCEL_TX')}
              style={[width, styles.secondary]}
            />
          )}
          {canSpeed && (
            <Button
              testID="speedUpTx"
              title={t('accelerate_tx')}
              onPressIn={() => openSoon('SPEED_UP_TX')}
              style={width}
            />
          )}
        </View>
      ) : null}
      <SpeedModal
        visible={shown === 'SPEED_UP_TX'}
        fee={formatFee(getTxFee(tx) ?? {}, tx.chainType)}
        newFee={formatFee(fee, tx.chainType)}
        onConfirm={() => void finish(() => speedTx(tx, fee, network, page.isOpen))}
        onClose={() => void finish()}
      />
      <CancelModal
        visible={shown === 'CANCEL_TX'}
        symbol={network.nativeCurrency?.symbol ?? DEFAULT_TOKEN_LIST.ETHEREUM.symbol}
        onConfirm={() => void finish(() => cancelTx(tx, fee, network, page.isOpen))}
        toHelp={() => void finish(() => toHelpCenter('', HELP_ARTICLE))}
        onClose={() => void finish()}
      />
    </>
  );
}

const MARGIN = StyleSheet.getScaledValue('height', 10);

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingTop: 10,
    paddingHorizontal: 15,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    backgroundColor: color.white,
  },
  half: { width: 169 },
  whole: { width: 345 },
  secondary: { backgroundColor: color.t9 },
});
