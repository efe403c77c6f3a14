/*
 * Draws one transaction in the history of a single token or NFT, with the signed total that moved
 * for it. The first line holds type and amount, the last one time and counterparty. Between them a
 * fee line appears when the token is ETH and this wallet sent the transaction, because the fee
 * then comes out of the same balance.
 */
import { memo } from 'react';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { formatListAmount } from '@/base/format/numbers';
import { TxType } from '@/store/transactions/historyTx';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { getNftTotalAmount, getTotalAmount } from '../detail/tokenFlows';
import { formatPaidFee, translateTxType } from '../detail/txTexts';
import { getCounterparty } from './counterparty';
import type { ListedTx } from './historyRecords';
import { toTransactionDetail } from './openTransaction';
import { TxLine, TxRowFrame } from './TxRowFrame';

interface Props {
  rawTx: ListedTx;
  /** Whose movements the row sums. */
  tokenAddress: string;
  /** Of an NFT. */
  tokenId?: string;
}

function getAmountText({ rawTx, tokenAddress, tokenId }: Props): string {
  // A tokenId takes precedence over the address.
  const amount = tokenId ? getNftTotalAmount(rawTx, tokenId) : getTotalAmount(rawTx, tokenAddress);
  // An approval moves nothing, so a blank stands in place of a zero.
  if (amount.isZero() && rawTx.txType === TxType.APPROVAL) return ' ';
  // The sign is set here and the number is formatted without it: -1.5 gives '-' before the
  // formatted 1.5, and zero gets no sign.
  const sign = amount.isZero() ? '' : amount.isNegative() ? '-' : '+';
  return `${sign}${formatListAmount(amount.abs())}`;
}

/** A row of a token's history. */
export const TokenTxItem = memo(function TokenTxItem(props: Props) {
  const { rawTx: tx, tokenAddress } = props;
  // Such a record is the fee itself: it takes the amount's place and the extra fee line is left
  // out.
  const isFeeOnly = tx.txType === TxType.ETHER_GAS_USED;
  const fee = formatPaidFee(tx.fee?.total);
  const paysFee =
    isUpperCaseEqual(tokenAddress, ADDRESS_ETH) && isUpperCaseEqual(tx.txFrom, tx.walletAddress);
  return (
    <TxRowFrame tx={tx} onPress={() => NavigationService.push(toTransactionDetail(tx))}>
      <TxLine left={translateTxType(tx.txType)} right={isFeeOnly ? fee : getAmountText(props)} />
      {paysFee && !isFeeOnly && <TxLine isMinor left={translateTxType(TxType.ETHER_GAS_USED)} right={fee} />}
      <TxLine isMinor left={tx.dateTime} right={getCounterparty(tx).name} />
    </TxRowFrame>
  );
});
