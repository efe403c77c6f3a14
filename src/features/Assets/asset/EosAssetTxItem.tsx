/*
 * Draws one row of an EOS token's history: the amount, the other party, the time and, while the
 * transaction is on its way, a bar of its confirmations. The count comes from the block heights
 * when both are known, and otherwise from the status check. AssetTxFrame lays out the row from the
 * incoming props and the texts worked out here.
 */
import { memo } from 'react';
import { dateLib } from '@/base/date';
import { getAmountSign } from '@/features/TxHistory/detail/txTexts';
import { CONFIRM_NUMBER_MAP, isFailed } from '@/store/transactions/statuses';
import { getTxVisible } from '@/store/transactions/transactions';
import { Progress } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { StyleSheet } from '@/ui/style';
import { AssetTxFrame, getStatusText, type TxItemProps } from './AssetTxFrame';
import { isOnItsWay } from './txProgress';
import { useTxStatusCheck } from './useTxStatusCheck';

interface Props extends TxItemProps {
  /** The latest height. */
  blockHeight?: number;
}

const CHECK_PAUSE = 1000;
const NEEDED = Number(CONFIRM_NUMBER_MAP.EOS);

function getAmountText({ tx }: Props): string {
  const { amount, status, contractAddress = '' } = tx;
  // Without a unit, the part of the contract address before the "@" stands in; a symbol inside the
  // amount itself goes before both.
  const { unit = contractAddress.split('@')[0] } = tx;
  // Some records hold an asset, such as "1.0000 EOS".
  const [value, symbol = unit] = String(amount ?? 0).split(' ');
  // Failed transactions show a plain zero without a sign, whatever amount they carry.
  if (isFailed(status)) return `0 ${symbol}`;
  return `${getAmountSign(tx, value ?? 0)}${value} ${symbol}`;
}

/** A movement of an EOS token. */
export const EosAssetTxItem = memo(function EosAssetTxItem(props: Props) {
  const { tx, blockHeight, filterKey } = props;
  const told = useTxStatusCheck(tx, blockHeight, { pause: CHECK_PAUSE });
  const blockNumber = Number(tx.blockNumber ?? 0);
  // Block 100 at height 103 gives 3. A height that lags behind the block would give a negative
  // count, so it stops at 0. The bar stays up to and including NEEDED, where it is full.
  const confirmations = Math.max(blockNumber > 0 && blockHeight ? blockHeight - blockNumber : told, 0);
  return (
    <AssetTxFrame
      {...props}
      isVisible={getTxVisible(tx, filterKey)}
      party={tx.counterparty ?? ''}
      amount={getAmountText(props)}
      date={dateLib(Number(tx.timestamp) * 1000).format('MM/DD/YYYY HH:mm:ss')}
      note={typeof tx.actionName === 'string' ? tx.actionName : undefined}
      status={getStatusText(tx)}
      onPress={() =>
        NavigationService.navigate({ screen: 'TxDetailScreen', passProps: { tx, from: 'TxList' } })
      }
    >
      {isOnItsWay(tx) && confirmations <= NEEDED ? (
        <Progress progress={confirmations / NEEDED} style={styles.bar} />
      ) : null}
    </AssetTxFrame>
  );
});

const styles = StyleSheet.create({ bar: { marginTop: 8 } });
