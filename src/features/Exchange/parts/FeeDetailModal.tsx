/*
 * Breaks an order's fee down for the user in a centred card. The exported modal first checks that
 * there is an order, a bought token and a numeric rate, then hands the order and token to the
 * inner component. That one computes the parts once per render through a helper and shows just the
 * rows that have something to tell. All amounts are in the bought token, so a single decimal count
 * and a single symbol serve the whole card.
 */
import { memo } from 'react';
import { Text, View } from 'react-native';
import { formatNumHelper, fromDecimalToUnit } from '@/base/format/numbers';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import {
  calcFeeInTakerToken,
  calcMinerFeeInTakerToken,
  calcStdFeeInTakerToken,
  formatQuandrelFee,
} from '@/features/Exchange/rules/orderMath';
import type { MakerOrder } from '@/features/Exchange/rules/types';
import { Row } from '@/features/TxHistory/detail/parts';
import { t } from '@/i18n/translate';
import type { TradableToken } from '@/services/exchange/types';
import { color, StyleSheet, size } from '@/ui/style';
import { CenteredCard, isStillHidden } from './CenteredCard';

interface Props {
  modalVisible: boolean;
  /** Hides the card. */
  handleModalVisible: () => void;
  order?: MakerOrder | null;
  /**
   * Not displayed here; it serves to tell whether there is a quote at all.
   */
  rate: Numeric;
  takerToken?: TradableToken;
}

const formatPercent = formatNumHelper(2);

/** What the order's fee is made of, in whole units of the bought token. */
function splitFee(order: MakerOrder, decimal: number) {
  // The three results are wrapped in toBN so that the sums below stay in decimal arithmetic,
  // without the rounding of plain numbers.
  const charge = toBN(calcFeeInTakerToken(order, decimal));
  const minerFee = toBN(calcMinerFeeInTakerToken(order, decimal));
  const standardFee = toBN(calcStdFeeInTakerToken(order, decimal));
  // What remains of the charge after the miner fee, but not less than 0. A charge of 1.5 with a
  // miner fee of 0.5 leaves 1; with a miner fee of 2 it gives 0 instead of -0.5, and the trade fee
  // row disappears.
  const tradeFee = BigNumber.max(charge.minus(minerFee), 0);
  // The maker asset of the order is what the user buys, hence the decimals of the bought token.
  const bought = fromDecimalToUnit(order.makerAssetAmount, decimal);
  // The discount may be zero or negative here; the component tests its sign before it shows it.
  // With a standard fee of 0.3 and a trade fee of 0.2 on 100 bought, the discount is 0.1 and the
  // discounted rate 0.2 / 100 * 100 = 0.2 percent. The standard rate comes from the order itself:
  // a stdFee of 30 becomes 0.3 percent.
  return {
    charge,
    minerFee,
    standardFee,
    tradeFee,
    discount: standardFee.minus(tradeFee),
    standardRate: toBN(order.feeDetail?.stdFee).div(100),
    discountedRate: tradeFee.div(bought).times(100),
  };
}

function FeeDetail({ order, token }: { order: MakerOrder; token: TradableToken }) {
  const fee = splitFee(order, token.decimal);
  const renderAmount = (amount: BigNumber) => (
    <Text style={styles.amount}>{`${formatQuandrelFee(amount)} ${token.symbol}`}</Text>
  );
  // Also decides about the discount block, which explains the trade fee and makes no sense without
  // it, and about the extra margin that sets the miner fee apart when it directly follows the
  // header.
  const hasTradeFee = fee.tradeFee.isGreaterThan(0);
  return (
    <>
      <Text accessibilityRole="header" style={styles.title}>
        {t('charge_detail')}
      </Text>
      <View style={styles.header}>
        <Row label="charge" textComponent={renderAmount(fee.charge)} />
      </View>
      {hasTradeFee ? <Row label="trade_fee" textComponent={renderAmount(fee.tradeFee)} /> : null}
      {hasTradeFee && fee.discount.isGreaterThan(0) ? (
        <View style={styles.indented}>
          <Row label="stand_fee" textComponent={renderAmount(fee.standardFee)} />
          <View style={styles.discount}>
            <Text style={styles.discountLabel}>
              {`${t('discount')} (`}
              <Text style={styles.struck}>{`${fee.standardRate.toFixed()}%`}</Text>
              {` ${formatPercent(fee.discountedRate)}%)`}
            </Text>
            <Text style={[styles.amount, styles.highlighted]}>
              {`-${formatQuandrelFee(fee.discount)} ${token.symbol}`}
            </Text>
          </View>
        </View>
      ) : null}
      {fee.minerFee.isZero() ? null : (
        <View style={!hasTradeFee && styles.apart}>
          <Row label="miner_fee" textComponent={renderAmount(fee.minerFee)} />
        </View>
      )}
      <Text style={styles.note}>{t('quandrel_fee_modal_notation_of_amm')}</Text>
    </>
  );
}

/** Splits the fee of the offered order. */
export const FeeDetailModal = memo(function FeeDetailModal(props: Props) {
  // The function given to memo as its second argument replaces the usual comparison of props:
  // where it returns true, new props don't cause a render.
  const { modalVisible, handleModalVisible, order, rate, takerToken } = props;
  // A rate such as "~" is not a number and means that there is no quote, so even an order that is
  // still around isn't explained.
  if (!order || !takerToken || toBN(rate).isNaN()) return null;
  return (
    <CenteredCard isVisible={modalVisible} label={t('charge_detail')} onClose={handleModalVisible}>
      <FeeDetail order={order} token={takerToken} />
    </CenteredCard>
  );
}, isStillHidden);

const styles = StyleSheet.create({
  title: { marginRight: 32, color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '600' },
  header: { marginTop: 8, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  amount: { color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  indented: { paddingLeft: 12 },
  discount: { flexDirection: 'row', justifyContent: 'space-between', paddingVertical: 10 },
  discountLabel: { flexShrink: 1, marginRight: 12, color: color.t4, fontSize: 14, lineHeight: 20 },
  struck: { textDecorationLine: 'line-through' },
  highlighted: { color: '#F5A623' },
  apart: { marginTop: 12 },
  note: {
    marginTop: 8,
    paddingTop: 12,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    color: color.t4,
    fontSize: 12,
    lineHeight: 17,
  },
});
