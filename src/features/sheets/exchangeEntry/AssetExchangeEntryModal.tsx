/*
 * Shows a bottom sheet with up to two ways to trade an asset, each present only if its own check
 * accepts the token. A press goes through GrayScalesGate under the name of that entry's gate. When
 * the gate runs the callback, the sheet is closed first and the destination opens after
 * LEAVE_DELAY. The caller owns the visible state, so the sheet can close itself only by calling
 * handleClose.
 */
import { Pressable, Text, View } from 'react-native';
import { GrayScalesGate } from '@/features/Common/grayScale/GrayScalesGate';
import { t } from '@/i18n/translate';
import { needDisplayAssetOtcEntry, needDisplayAssetQuandrelEntry } from '@/services/exchange/tokens';
import type { AssetTokenRecord } from '@/store/models/types';
import { useCurrentWallet } from '@/store/storeHooks';
import { Image, type ImageSource, Modal } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { EXCHANGE_GATE, OTC_GATE, openOtc, openQuandrel } from './exchangeEntries';

interface Props {
  visible: boolean;
  assetToken: AssetTokenRecord;
  /**
   * Serves the cancel button, the gate and the modal's own hide event, so one closing can call it
   * more than once; it has to bear being repeated.
   */
  handleClose: () => void;
  /** "asset_tx" or "transfer". */
  source: string;
  /** Buys the token in place of selling it. */
  exchangeReversed?: boolean;
}

/** The sheet has gone by then. */
const LEAVE_DELAY = 300;

interface EntryProps {
  picture: ImageSource;
  title: string;
  text: string;
  onPress: () => void;
}

/**
 * One row of the panel. The texts take the width left between the picture and the arrow, and the
 * row changes its background while it is held down.
 */
const Entry = ({ picture, title, text, onPress }: EntryProps) => (
  <Pressable
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [styles.entry, pressed && styles.pressed]}
  >
    <Image source={picture} style={styles.picture} />
    <View style={styles.texts}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.text}>{text}</Text>
    </View>
    <Image source={icon.arrowRightGray} style={styles.arrow} />
  </Pressable>
);

/** The ways to trade a token. */
export function AssetExchangeEntryModal({
  visible,
  assetToken,
  handleClose,
  source,
  exchangeReversed,
}: Props) {
  // Only the OTC entry uses the wallet: its address goes along as the receiver. It is read while
  // rendering, so a press uses the wallet of the latest render.
  const wallet = useCurrentWallet();
  const bottomInset = useBottomInset();
  const token = assetToken.symbol;

  // Takes the opening as a function, so that nothing of the destination, its analytics event
  // included, runs before the gate has called back. If the gate shows a toast instead, handleClose
  // is what it gets to run before that.
  const enter = (gate: string, open: () => void) =>
    GrayScalesGate.InterceptAction(gate, {
      onToastRenderBefore: handleClose,
      // The order matters: closing starts at once and the destination follows 300 milliseconds
      // later, so the two do not overlap.
      callback: () => {
        handleClose();
        // The timer does not depend on this component staying mounted. The function keeps the
        // token, source and direction of the press, even if the props change in the meantime.
        setTimeout(open, LEAVE_DELAY);
      },
    });

  return (
    <Modal
      isVisible={visible}
      position="bottom"
      coverScreen
      swipeToClose={false}
      backdropOpacity={0.2}
      onModalHide={handleClose}
      accessibilityLabel={t('exchange')}
    >
      <View style={[styles.sheet, { paddingBottom: bottomInset + MARGIN }]}>
        <View style={styles.panel}>
          {needDisplayAssetQuandrelEntry(assetToken) && (
            <Entry
              picture={icon.modalIexEntry}
              title={t('exchange_$token', { token })}
              text={t('use_quandrel_exchange')}
              onPress={() =>
                enter(EXCHANGE_GATE, () => openQuandrel({ assetToken, source, exchangeReversed }))
              }
            />
          )}
          {needDisplayAssetOtcEntry(assetToken) && (
            <Entry
              picture={icon.modalOtcEntry}
              title={t('otc_buy_$token', { token })}
              text={t('use_otc_buy')}
              onPress={() => enter(OTC_GATE, () => openOtc(assetToken, wallet?.address ?? ''))}
            />
          )}
        </View>
        <Pressable accessibilityRole="button" onPress={handleClose} style={styles.cancel}>
          <Text style={styles.title}>{t('cancel')}</Text>
        </Pressable>
      </View>
    </Modal>
  );
}

/**
 * Stands below the component that uses it, which works because it is read only on rendering, when
 * the module has finished loading. It is added to the bottom inset: a margin of 10 and an inset of
 * 34 give 44.
 */
const MARGIN = StyleSheet.getScaledValue('height', 10);

const styles = StyleSheet.create({
  sheet: { width: size.fullScreenWidth, paddingHorizontal: 10 },
  panel: { borderRadius: 14, overflow: 'hidden', backgroundColor: color.white },
  entry: { flexDirection: 'row', alignItems: 'center', padding: 15 },
  pressed: { backgroundColor: color.t9 },
  picture: { width: 40, height: 40 },
  texts: { flex: 1, marginHorizontal: 12 },
  title: { color: color.t2, fontSize: 16, lineHeight: 23 },
  text: { color: color.t4, fontSize: 12, lineHeight: 18 },
  arrow: { width: 14, height: 14 },
  cancel: {
    height: 50,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 10,
    borderRadius: 14,
    backgroundColor: color.white,
  },
});
