import { useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { toBN } from '@/base/math';
import { toFailureText } from '@/chains/failures/failureText';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import { Button } from '@/ui/buttons/Button';
import { Image } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { describeTime, readWithdrawTimes, type WithdrawTimes } from './withdrawTimes';
import { ZksyncFeeRow } from './zksyncForm';

export interface WithdrawFeeParams extends WithdrawTimes {
  /** In base units, as the fee for a signing key. */
  fee: string;
  pkFeeValue: string;
  onChangeSpeed: (isFast: boolean) => void;
  getFeeFn: (isFast: boolean) => Promise<string>;
  feeToken: ZksyncToken;
  isFast: boolean;
  chainId: number | string;
}

const gears = [
  { title: 'fast', isFast: true },
  { title: 'normal', isFast: false },
] as const;

/** Chooses how fast a withdrawal gets to Ethereum. */
function WithdrawFee(params: WithdrawFeeParams) {
  const { pkFeeValue, onChangeSpeed, getFeeFn, feeToken, chainId } = params;
  const { symbol: currencySymbol } = useSelector(selectCurrencyWithUnit);
  const [quote, setQuote] = useState({ isFast: params.isFast, fee: params.fee });
  /** The speed that is chosen, whose fee may still be on its way. */
  const [isFast, setIsFast] = useState(params.isFast);
  const { normalTimeSecond, fastTimeSecond } = params;
  const [times, setTimes] = useState<WithdrawTimes>({ normalTimeSecond, fastTimeSecond });
  const isUnknown = !normalTimeSecond || !fastTimeSecond;
  useEffect(() => {
    if (isUnknown) readWithdrawTimes(chainId).then(setTimes, () => {});
  }, [isUnknown, chainId]);

  const round = useRef(0);
  useEffect(
    () => () => {
      round.current += 1;
    },
    [],
  );
  const select = async (wanted: boolean) => {
    if (wanted === isFast) return;
    round.current += 1;
    const own = round.current;
    setIsFast(wanted);
    const loading = Toast.loading(t('loading'));
    try {
      const answer = await getFeeFn(wanted);
      loading.hide();
      if (own === round.current) setQuote({ isFast: wanted, fee: answer });
    } catch (error) {
      loading.hide();
      if (own !== round.current) return;
      setIsFast(quote.isFast);
      Toast.warning(toFailureText(error));
    }
  };

  const confirm = () => {
    onChangeSpeed(isFast);
    NavigationService.pop();
  };

  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <BottomBar>
          <Button
            size="large"
            testID="confirmSpeed"
            title={t('confirm')}
            onPressIn={confirm}
            containerStyle={styles.button}
          />
        </BottomBar>
      }
    >
      <ZksyncFeeRow
        fee={toBN(quote.fee).plus(toBN(pkFeeValue)).toFixed(0)}
        isLoading={false}
        token={feeToken}
        currencySymbol={currencySymbol}
      />
      <View style={styles.labels}>
        <Text style={styles.label}>{t('fee_velocity')}</Text>
        <Text style={styles.label}>{t('estimated_time')}</Text>
      </View>
      <View style={styles.gears}>
        {gears.map((gear) => (
          <Pressable
            key={gear.title}
            accessibilityRole="radio"
            aria-checked={gear.isFast === isFast}
            testID={`speed-${gear.title}`}
            onPress={() => void select(gear.isFast)}
            style={({ pressed }) => [styles.gear, pressed && styles.pressed]}
          >
            <View style={styles.mark}>
              {gear.isFast === isFast ? <Image source={icon.checkBlue} style={styles.check} /> : null}
            </View>
            <Text style={styles.title}>{t(gear.title)}</Text>
            <Text style={styles.time}>
              {describeTime(gear.isFast ? times.fastTimeSecond : times.normalTimeSecond)}
            </Text>
          </Pressable>
        ))}
      </View>
    </FormPage>
  );
}

WithdrawFee.navigationOptions = () => ({ title: t('set_fee'), headerTitleAlign: 'center' });

export const ZkWithdrawFee = withScreenComponent(WithdrawFee);

const styles = StyleSheet.create({
  content: { paddingHorizontal: 20, paddingTop: 20, paddingBottom: 24 },
  labels: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 24, marginBottom: 10 },
  label: { paddingHorizontal: 10, color: color.label, fontSize: 13, fontWeight: '500' },
  gears: { borderRadius: 8, overflow: 'hidden', backgroundColor: color.white },
  gear: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 54,
    paddingHorizontal: 16,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  pressed: { backgroundColor: color.t10 },
  mark: { width: 28 },
  check: { width: 18, height: 18 },
  title: { flex: 1, color: color.t2, fontSize: 15 },
  time: { color: color.t4, fontSize: 13 },
  button: { paddingHorizontal: 20, paddingVertical: 12 },
});
