import { useEffect, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { doNothing } from '@/base/errorReporter';
import { formatNumHelper } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { ShareImageModal } from '@/features/Common/ShareImageView';
import { formatQuandrelFee, TOKEN_AMOUNT_PRECISION } from '@/features/Exchange/rules/orderMath';
import { getStatusContent } from '@/features/Exchange/rules/orderStatus';
import { AmountRow, DetailCard, DetailContent, TxLinkCard } from '@/features/TxHistory/detail/cards';
import { toBrowserView } from '@/features/TxHistory/detail/explorer';
import {
  AddressDetail,
  Row,
  RowValue,
  Separator,
  TxStatusDate,
  TxStatusText,
} from '@/features/TxHistory/detail/parts';
import { useShareHeader } from '@/features/TxHistory/detail/shareHeader';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import type { Amount } from '@/services/exchange/types';
import { toQuandrelHelpCenter } from '@/services/support/pages';
import { useCurrentNetwork } from '@/store/storeHooks';
import { Image } from '@/ui';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { EXCHANGE_STATUS, formatRecordRate, splitCharge, type TradeRecord } from './recordFees';

const REWARD_ARTICLE = '360050228331';
const RECEIVED_PLACES = 12;

/** What the order has earned its user, in dollars and as a share in the exchange's programme. */
interface Earnings {
  netFee: Amount;
  power: Amount;
}

interface ContentProps {
  record: TradeRecord;
  earnings: Earnings;
  /** In the picture that a user shares, nothing can be pressed. */
  isShare?: boolean;
}

const getPayee = ({ from, to }: TradeRecord) => (!to || isUpperCaseEqual(to, ADDRESS_ETH) ? from : to);

const orDash = (figure: Amount, sign = '') => (toBN(figure).isGreaterThan(0) ? `${sign}${figure}` : '-');

function Status({ record: { status, timestamp }, isShare }: Omit<ContentProps, 'earnings'>) {
  const { text, addedStyle, source } = getStatusContent(status);
  return (
    <View style={styles.status}>
      <Image source={source} style={styles.statusIcon} />
      <TxStatusText text={text} textStyle={[styles.statusText, addedStyle]} />
      <TxStatusDate timestamp={timestamp} textStyle={isShare && styles.small} />
    </View>
  );
}

const Figure = ({ text, isShare }: { text: string; isShare?: boolean }) => (
  <Text style={[styles.value, isShare && styles.small]}>{text}</Text>
);

function Fees({ record, earnings, isShare }: ContentProps) {
  const { charge, tradeFee, minerFee } = splitCharge(record);
  const fees: { label: TextKey; fee: BigNumber; isShown: boolean }[] = [
    { label: 'charge', fee: charge, isShown: true },
    { label: 'trade_fee', fee: tradeFee, isShown: record.feeDetail?.gasFee !== undefined },
    { label: 'miner_fee', fee: minerFee, isShown: !minerFee.isZero() },
  ];
  return (
    <>
      <Separator />
      {fees.map(({ label, fee, isShown }) =>
        isShown ? (
          <Row
            key={label}
            label={label}
            isShare={isShare}
            textComponent={
              <Figure text={`${formatQuandrelFee(fee)} ${record.takerToken.symbol}`} isShare={isShare} />
            }
          />
        ) : null,
      )}
      <Row
        label="net_contribute"
        isShare={isShare}
        textComponent={<Figure text={orDash(earnings.netFee, '$')} isShare={isShare} />}
      />
      <Row
        label="computing_power_reward"
        isShare={isShare}
        textComponent={<Figure text={orDash(earnings.power)} isShare={isShare} />}
      >
        {!isShare && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('help_center')}
            testID="rewardHelp"
            hitSlop={12}
            onPress={() => toQuandrelHelpCenter('', REWARD_ARTICLE)}
            style={styles.help}
          >
            <Image source={icon.questionMark} style={size.iconMini} />
          </Pressable>
        )}
      </Row>
    </>
  );
}

function Transaction({ txHash, isShare }: { txHash?: string; isShare?: boolean }) {
  const network = useCurrentNetwork();
  const open = txHash ? () => toBrowserView({ network, txHash }) : undefined;
  return <TxLinkCard txHash={txHash} isShare={isShare} open={open} />;
}

function Content({ record, earnings, isShare = false }: ContentProps) {
  const { makerToken, takerToken, status, txHash, from, actualTokenSymbol } = record;
  const paid = `${formatNumHelper(TOKEN_AMOUNT_PRECISION)(record.makerTokenAmountUnit)} ${makerToken.symbol}`;
  const received = `${formatNumHelper(RECEIVED_PLACES)(record.actualTokenUnit)} ${actualTokenSymbol}`;
  const rate = `1 ${makerToken.symbol} = ${formatRecordRate(record)} ${takerToken.symbol}`;
  const hasFees = !Object.values<string>(EXCHANGE_STATUS).includes(status);
  return (
    <DetailContent isShare={isShare}>
      <Status record={record} isShare={isShare} />
      <DetailCard>
        <AmountRow label="payment_amount" value={paid} isShare={isShare} />
        <AmountRow label="return_amount" value={received} isShare={isShare} />
      </DetailCard>
      <DetailCard>
        <Row label="rate" isShare={isShare} textComponent={<RowValue value={rate} isShare={isShare} />} />
        {hasFees && <Fees record={record} earnings={earnings} isShare={isShare} />}
        <Separator />
        <AddressDetail from={from} to={getPayee(record)} isShare={isShare} />
      </DetailCard>
      <Transaction txHash={txHash} isShare={isShare} />
    </DetailContent>
  );
}

function useEarnings(record: TradeRecord): Earnings {
  const [earnings, setEarnings] = useState<Earnings>({ netFee: 0, power: 0 });
  const { txHash } = record;
  const payee = getPayee(record);
  useEffect(() => {
    if (txHash) quandrelApi.getTxPower(payee, txHash).then(setEarnings, doNothing);
  }, [payee, txHash]);
  return earnings;
}

function Details({ navigation, route, record }: ScreenProps & { record: TradeRecord }) {
  const earnings = useEarnings(record);
  const [isSharing, setIsSharing] = useState(false);
  useShareHeader({ navigation, route, title: t('trade_detail'), canShare: true });
  useScreenHandlers({ handleShare: () => setIsSharing(true) });
  const { makerToken, takerToken, txHash = '' } = record;
  useEffect(() => {
    track('transfer_detail', {
      maker_token_symbol: makerToken.symbol,
      taker_token_symbol: takerToken.symbol,
      from: 'QuandrelExRecords',
    });
  }, [makerToken.symbol, takerToken.symbol]);
  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.content}>
        <Content record={record} earnings={earnings} />
      </ScrollView>
      <ShareImageModal
        visible={isSharing}
        title={t('share_$tx_hash', { txHash })}
        Content={<Content record={record} earnings={earnings} isShare />}
        onCancel={() => setIsSharing(false)}
      />
    </View>
  );
}

/** One order of the exchange's history. */
export const QuandrelExRecord = withScreenComponent<{ record: TradeRecord }>(
  Object.assign(
    (props: ScreenProps & { record?: TradeRecord }) =>
      props.record ? <Details {...props} record={props.record} /> : null,
    {
      displayName: 'QuandrelExRecord',
      navigationOptions: () => ({ title: t('trade_detail') }),
    },
  ),
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingBottom: 20 },
  status: { alignItems: 'center', paddingTop: 20, paddingBottom: 16 },
  statusIcon: { width: 45, height: 45 },
  statusText: { marginTop: 8 },
  small: { fontSize: 13 },
  value: { color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  help: { marginLeft: -8, marginRight: 'auto', paddingVertical: 2 },
});
