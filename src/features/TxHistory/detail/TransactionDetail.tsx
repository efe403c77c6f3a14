/*
 * Shows one transaction, either from the device's own record or from a fresh answer of the
 * service. The record handed over decides the source: if it is local, unconfirmed or replaced, the
 * store is followed and nothing is requested; otherwise the service is asked by account, network
 * and hash. Until a record is there the page shows a loader, or a retry after a failure. Then the
 * content, the speed-up bar and the share dialog all work from that same record.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ShareImageModal } from '@/features/Common/ShareImageView';
import { t } from '@/i18n/translate';
import { getTxByAccount } from '@/services/api/walletApi';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import type { RootState } from '@/store/state';
import { useCurrentNetwork } from '@/store/storeHooks';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { isNotConfirmed, txStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';
import { Placeholder } from '@/ui';
import { renderCommonLottieLoading } from '@/ui/buttons/LottieLoading';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import type { SpeedAction } from '@/wallet/transfer/speedUp/navigation';
import { withKnownStatus } from '../list/historyRecords';
import { SpeedUpActionBar } from '../speedUp/SpeedUpActionBar';
import { useAccountNonce } from '../speedUp/useAccountNonce';
import { useShareHeader } from './shareHeader';
import { TransactionContent } from './TransactionContent';

interface Props extends ScreenProps {
  /** The record as the opener knows it. */
  tx?: HistoryTx | Tx;
  /** What the service is asked for. */
  txParams: { caip2: string; account: string; txHash: string };
  nonce?: number;
  autoRunAction?: SpeedAction;
}

/** Of a transaction that is not final, the device knows more than the service. */
const isKnownBest = ({ status, isLocal }: HistoryTx | Tx) =>
  Boolean(isLocal) || isNotConfirmed(status) || status === txStatus.replaced;

/** The service's record; without an answer `hasFailed` tells so until `load` is called again. */
function useServiceRecord({ caip2, account, txHash }: Props['txParams'], isWanted: boolean) {
  const [state, setState] = useState<{ tx?: HistoryTx; hasFailed: boolean }>({ hasFailed: false });
  // Number of the latest run. It is a ref because a change must not render anything, and a waiting
  // `load` has to see the current value.
  const run = useRef(0);

  const load = useCallback(async () => {
    run.current += 1;
    const number = run.current;
    // Drops the former record and failure, so that a retry shows the loader again.
    setState({ hasFailed: false });
    const tx = await getTxByAccount([{ caip2, account, txHash }]).catch(() => undefined);
    // Only the latest run may write the state. If run 1 still waits when the hash changes, the
    // cleanup counts to 2 and the new load to 3, so the answer of run 1 ends here.
    if (number !== run.current) return;
    // An answer for another hash is treated like no answer. A rejected request has become
    // undefined above and takes the same way.
    const isKnown = tx && isUpperCaseEqual(tx.txHash, txHash);
    setState(isKnown ? { tx: withKnownStatus(tx), hasFailed: false } : { hasFailed: true });
  }, [caip2, account, txHash]);

  // The cleanup raises the number too, so an answer that arrives after unmounting is dropped.
  useEffect(() => {
    if (isWanted) void load();
    return () => {
      run.current += 1;
    };
  }, [load, isWanted]);

  return { ...state, load };
}

function Screen({ navigation, route, tx: handed, txParams, nonce: knownNonce, autoRunAction }: Props) {
  // The payment may go on while its page is open.
  const stored = useSelector((state: RootState) => selectTxById(state, handed?.id));
  // Judged by the record that was handed over, not by the stored one. A payment that becomes final
  // while the page is open therefore stays with the device's record and does not start a request.
  const isKnown = Boolean(handed && isKnownBest(handed));
  const service = useServiceRecord(txParams, !isKnown);
  // The stored copy goes first because it follows changes; the handed one stands in where the
  // store has none.
  const tx = (isKnown ? (stored ?? handed) : service.tx) as HistoryTx | undefined;
  const record: Tx | undefined = tx;

  const network = useSelector((state: RootState) =>
    selectNetworksByCaip2(state, tx?.caip2 ?? txParams.caip2),
  );
  const currentNetwork = useCurrentNetwork();
  // The account comes from `address`, or from `walletAddress` on a record without that field.
  const address = record?.address ?? tx?.walletAddress;
  const nonce = useAccountNonce(
    { address, chainType: record?.chainType, network: currentNetwork },
    knownNonce,
  );

  const [isSharing, setIsSharing] = useState(false);
  const [isExpanded, setIsExpanded] = useState(false);
  // Sharing is offered only once the service's record has arrived, and not while the share dialog
  // is open. A record shown from the device is not offered for sharing.
  useShareHeader({
    navigation,
    route,
    title: t(isSharing ? 'tx_detail_share_title' : 'tx_detail_title'),
    canShare: Boolean(service.tx) && !isSharing,
  });
  useScreenHandlers({ handleShare: () => setIsSharing(true) });

  // Must come before the test for a missing record: a failed load has no record either, and would
  // show the loader for good.
  if (service.hasFailed) {
    return (
      <Placeholder
        type="NoConnection"
        titles={[t('tx_detail_fetch_data_fail')]}
        linkTitle={t('tx_detail_retry')}
        onPress={() => void service.load()}
      />
    );
  }
  if (!tx) return renderCommonLottieLoading();
  // Both the page and the shared picture are built from this object, so movements that the user
  // opened are open in the picture as well.
  const content = { tx, network, isExpanded, expand: () => setIsExpanded(true) };
  return (
    <View style={styles.page}>
      {!isSharing && (
        <ScrollView contentContainerStyle={styles.content}>
          <TransactionContent {...content} />
        </ScrollView>
      )}
      <SpeedUpActionBar tx={record} nonce={nonce} autoRunAction={autoRunAction} />
      <ShareImageModal
        visible={isSharing}
        isLayer2Style
        title={t('share_$tx_hash', { txHash: tx.txHash })}
        Content={<TransactionContent {...content} isShare />}
        onCancel={() => setIsSharing(false)}
      />
    </View>
  );
}

/** A transaction on a network whose history the wallet server keeps. */
export const TransactionDetail = withScreenComponent(
  Object.assign(Screen, {
    displayName: 'TransactionDetail',
    navigationOptions: () => ({ title: t('tx_detail_title') }),
  }),
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingBottom: 20 },
});
