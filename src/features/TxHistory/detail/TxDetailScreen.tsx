/*
 * Shows one transaction of any chain, given as a record or as parameters to load it with. On
 * opening, the visit is tracked, and only without a handed record is the loader called; its answer
 * lands in local state. The version in the store goes before both, so a pending payment changes on
 * the page as it proceeds. The content, the speed-up bar and the share dialog then work from the
 * record that was chosen.
 */
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ShareImageModal } from '@/features/Common/ShareImageView';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { RootState } from '@/store/state';
import { useCurrentNetwork } from '@/store/storeHooks';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';
import { Loading } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import type { SpeedAction } from '@/wallet/transfer/speedUp/navigation';
import { SpeedUpActionBar } from '../speedUp/SpeedUpActionBar';
import { useAccountNonce } from '../speedUp/useAccountNonce';
import { loadTx, type TxParams } from './loadTx';
import { useShareHeader } from './shareHeader';
import { TxContent } from './TxContent';

/** The stored record, or what the transaction is loaded with. */
type Source = { tx: Tx; txParams?: object } | { tx?: undefined; txParams: TxParams };

interface Params {
  nonce?: number;
  /** Where the screen was opened, for analytics. */
  from?: string;
  autoRunAction?: SpeedAction;
}

/**
 * `Source` is a union, so the compiler demands complete loading parameters where no record is
 * handed over. With a record they may be missing.
 */
type Props = Source & Params & ScreenProps;

function Screen({ navigation, route, tx: handed, txParams, nonce: knownNonce, from, autoRunAction }: Props) {
  // The payment may go on while its page is open.
  const stored = useSelector((state: RootState) => selectTxById(state, handed?.id));
  const [loaded, setLoaded] = useState<Tx>();
  // From the freshest to the last resort. `loaded` can be set only if nothing was handed over, so
  // the two never compete.
  const tx = stored ?? handed ?? loaded;

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => {
    // The event is sent before anything is loaded, so its symbol and chain type come from what the
    // opener passed, not from the final record.
    const { symbol, chainType } = handed ?? txParams ?? {};
    track('transfer_detail', { symbol: String(symbol ?? ''), chainType, from });
    // A handed record is shown as it is and never requested again.
    if (handed || !txParams) return;
    // Set on unmounting. It keeps a late answer from writing state, and a late error from raising
    // an alert over another screen.
    let isGone = false;
    loadTx(txParams).then(
      (answer) => !isGone && setLoaded(answer),
      (error) => !isGone && showAlert('', tt((error as Error).message)),
    );
    return () => {
      isGone = true;
    };
  }, []);

  const network = useCurrentNetwork();
  // Runs before the early return for a missing record, since React needs the same hooks in each
  // render. Until the record arrives, address and chain type are undefined.
  const nonce = useAccountNonce({ address: tx?.address, chainType: tx?.chainType, network }, knownNonce);

  const [isSharing, setIsSharing] = useState(false);
  useShareHeader({ navigation, route, title: t('detail'), canShare: true });
  useScreenHandlers({ handleShare: () => setIsSharing(true) });

  if (!tx) {
    return (
      <View style={styles.loading}>
        <Loading />
      </View>
    );
  }
  // The record is laid out a second time for the picture, with `isShare` set, while the page
  // itself stays mounted behind the dialog.
  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.content}>
        <TxContent tx={tx} />
      </ScrollView>
      <SpeedUpActionBar tx={tx} nonce={nonce} autoRunAction={autoRunAction} />
      <ShareImageModal
        visible={isSharing}
        title={t('share_$tx_hash', { txHash: tx.txHash })}
        Content={<TxContent tx={tx} isShare />}
        onCancel={() => setIsSharing(false)}
      />
    </View>
  );
}

/** A transaction of any chain, from the device or from its chain's own source. */
export const TxDetailScreen = withScreenComponent(
  Object.assign(Screen, { displayName: 'TxDetailScreen', navigationOptions: () => ({ title: t('detail') }) }),
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingBottom: 20 },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: color.t9 },
});
