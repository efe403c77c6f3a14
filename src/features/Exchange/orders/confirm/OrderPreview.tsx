import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { toDisplayText } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { calcFeeInTakerToken } from '@/features/Exchange/rules/orderMath';
import { type SendOrderMode, SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import type { OfferedToken } from './askForOrder';
import { Countdown } from './Countdown';
import { isMinerFeeTooHigh, type MinerFee } from './minerFee';
import { formatFee, getOrderAmounts, type OrderOfPair } from './orderAmounts';
import { ExchangeFee, ExchangeRate, ExchangeToken, Row } from './rows';

interface Props extends OrderOfPair, MinerFee {
  makerToken: OfferedToken;
  takerToken: OfferedToken;
  rate: Numeric;
  /** Who gets what is bought, if that isn't the wallet. */
  receivers: string[];
  sendOrderMode: SendOrderMode;
  /** For the approval that comes before a trade of the exchange's. */
  lacksEther?: boolean;
  cutdownSeconds: number;
  isExpire: boolean;
  onExpired: () => void;
}

const findAddress = ({ hasNamesake, contractAddress }: OfferedToken) =>
  hasNamesake ? contractAddress : undefined;

export function OrderPreview(props: Props) {
  const { order, makerToken, takerToken, slippage, isExpire } = props;
  const amounts = getOrderAmounts(props);
  const fee = formatFee(calcFeeInTakerToken(order, takerToken.decimal), takerToken);
  const isSelfSent = props.sendOrderMode === SendOrderModes.SendOrderBySelf;
  return (
    <View>
      <ExchangeToken
        makerTokenAmount={amounts.sold}
        makerTokenSymbol={makerToken.symbol}
        takerTokenAmount={amounts.received}
        takerTokenSymbol={takerToken.symbol}
        makerTokenAddress={findAddress(makerToken)}
        takerTokenAddress={findAddress(takerToken)}
        minTakerTokenAmount={amounts.minimalReceived}
        orderProtocol={order.protocol}
        slippage={slippage}
      />
      <View style={styles.rate}>
        <View style={styles.rateText}>
          <ExchangeRate
            makerTokenSymbol={makerToken.symbol}
            takerTokenSymbol={takerToken.symbol}
            rate={props.rate}
            isExpire={isExpire}
          />
        </View>
        <Countdown fromNum={props.cutdownSeconds} onFinish={props.onExpired} />
      </View>
      {props.receivers.map((address) => (
        <Row key={address} label={t('payee_address')}>
          <Text testID="orderReceiver" style={styles.receiver}>
            {address}
          </Text>
        </Row>
      ))}
      <ExchangeFee fee={`${fee} ${takerToken.symbol}`} />
      {isSelfSent && <MinerFeeRow {...props} />}
      {isSelfSent && isMinerFeeTooHigh(props) && (
        <Notice source={icon.warningTriangle} text={t('gas_fee_too_high_warning')} />
      )}
      {props.lacksEther && <Notice source={icon.warningTriangle} text={t('first_sale_may_need_eth')} />}
      {makerToken.symbol.toLowerCase() === 'eth' && (
        <Notice source={icon.warningBlue} text={t('minerFee_protect_tips')} isTip />
      )}
    </View>
  );
}

function MinerFeeRow({ gasFee, gasFeeValue }: MinerFee) {
  const { symbol } = useSelector(selectCurrencyWithUnit);
  return (
    <Row label={t('miner_fee')}>
      {gasFee !== undefined && (
        <Text testID="orderMinerFee" style={styles.fee}>
          {`~${toDisplayText(gasFee, 8, false)} ETH `}
          {gasFeeValue !== undefined && (
            <Text style={styles.feeValue}>{`${symbol}${toDisplayText(gasFeeValue, 2, false)}`}</Text>
          )}
        </Text>
      )}
    </Row>
  );
}

interface NoticeProps {
  source: (typeof icon)[keyof typeof icon];
  text: string;
  isTip?: boolean;
}

const Notice = ({ source, text, isTip }: NoticeProps) => (
  <View style={[styles.notice, isTip && styles.tip]}>
    <Image source={source} style={styles.noticeIcon} />
    <Text style={styles.noticeText}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  rate: { flexDirection: 'row', alignItems: 'center' },
  rateText: { flex: 1, marginRight: 10 },
  fee: { color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  // An address has no words: only a width makes it take two lines.
  receiver: { alignSelf: 'stretch', color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  feeValue: { color: color.t4 },
  notice: { flexDirection: 'row', marginTop: 8, padding: 12, borderRadius: 8, backgroundColor: '#FFF8E6' },
  tip: { backgroundColor: '#EEF7FE' },
  noticeIcon: { width: 18, height: 18, marginRight: 8 },
  noticeText: { flex: 1, color: color.t2, fontSize: 13, lineHeight: 19 },
});
