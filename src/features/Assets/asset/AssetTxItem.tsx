import { memo } from 'react';
import { Text, View } from 'react-native';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { isBitcoinCash, isBitcoinLike, isCosmos, isSubstrate } from '@/base/chainTypes';
import { dateLib } from '@/base/date';
import { formatAssetBalance } from '@/base/format/numbers';
import { ellipsisAddress } from '@/base/format/text';
import { toBN } from '@/base/math';
import { formatMsgType } from '@/chains/cosmos/format';
import { TxActions, useResubmission } from '@/features/TxHistory/list/TxActions';
import { t } from '@/i18n/translate';
import type { ChainRecord } from '@/store/models/types';
import { isFailed, txStatus } from '@/store/transactions/statuses';
import { getTxVisible } from '@/store/transactions/transactions';
import { Image, Progress } from '@/ui';
import { Spin } from '@/ui/buttons/Spin';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { goToSpeedPreview } from '@/wallet/transfer/speedUp/navigation';
import { isChainSpeedAble } from '@/wallet/transfer/speedUp/rules';
import { AssetTxFrame, getStatusText, type TxItemProps } from './AssetTxFrame';
import { getProgress, isOnItsWay } from './txProgress';
import { useTxStatusCheck } from './useTxStatusCheck';

interface Props extends TxItemProps {
  block?: NonNullable<ChainRecord['block']>[string];
}

const CHECK_PAUSE = 6000;

function getAmountText({ tx, hideUnit }: Props): string {
  const { amount, chainType, decimal, direction, status, unit } = tx;
  const isNothing = toBN(amount).isZero() || isFailed(status);
  const sign = isNothing ? '' : direction === 'SEND' ? '-' : '+';
  const places = isBitcoinLike(chainType) ? 8 : 4;
  const text = isNothing ? '0' : formatAssetBalance(amount, Number(decimal ?? 18), places);
  return `${sign}${text}${hideUnit ? '' : ` ${unit ?? ''}`}`;
}

const Resending = () => (
  <View style={styles.resending}>
    <Spin>
      <Image source={icon.loading} style={styles.spinner} />
    </Spin>
    <Text style={styles.status}>{t('sending')}</Text>
  </View>
);

/** A movement of a token, on any chain but EOS. */
export const AssetTxItem = memo(function AssetTxItem(props: Props) {
  const { tx, nonce, block = {}, filterKey } = props;
  const { chainType, counterparty = '' } = tx;
  // Trackers of their own follow the payments of these chains.
  const isTracked = isChainSpeedAble(chainType);
  const told = useTxStatusCheck(tx, block.latest, { pause: CHECK_PAUSE, isFollowed: !isTracked });
  const resubmission = useResubmission(tx);
  const party = isBitcoinCash(chainType) ? cashPrefix(counterparty) : counterparty;

  return (
    <AssetTxFrame
      {...props}
      isVisible={getTxVisible(tx, filterKey)}
      party={ellipsisAddress(party, 6)}
      amount={getAmountText(props)}
      date={dateLib(Number(tx.timestamp) * 1000).format('MM/DD/YYYY HH:mm:ss')}
      note={isCosmos(chainType) && tx.msgType ? formatMsgType(String(tx.msgType)) : undefined}
      status={resubmission.isRetrying ? <Resending /> : getStatusText(tx)}
      onPress={() =>
        NavigationService.navigate({ screen: 'TxDetailScreen', passProps: { tx, from: 'TxList', nonce } })
      }
    >
      {isOnItsWay(tx) && !isSubstrate(chainType) ? (
        <Progress progress={getProgress(tx, block, told)} style={styles.bar} />
      ) : null}
      {resubmission.isRetrying && tx.status === txStatus.unsubmit ? (
        <View style={styles.noActions} />
      ) : (
        <TxActions tx={tx} nonce={nonce} openAction={goToSpeedPreview} {...resubmission} />
      )}
    </AssetTxFrame>
  );
});

const styles = StyleSheet.create({
  bar: { marginTop: 8 },
  noActions: { height: 32 },
  resending: { flexDirection: 'row', alignItems: 'center' },
  spinner: { width: 10, height: 10, marginRight: 4 },
  status: { color: color.t4, fontSize: 12, lineHeight: 18 },
});
