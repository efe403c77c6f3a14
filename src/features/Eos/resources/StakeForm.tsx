/*
 * Collects a stake: the amount, its split between CPU and NET, the receiver, and whether the stake
 * is lent or given away. Typing updates local state that feeds the estimate and the choice of
 * transfer. On submitting, the check settles the receiver, validates name and amount, and freezes
 * everything into a NewStake, from which build makes the payload. The choice to give away is
 * tested against the name both while typing and again at the check.
 */
import Slider from '@react-native-community/slider';
import { type Ref, useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { formatAssetBalance } from '@/base/format/numbers';
import type { ReceiverInputHandle } from '@/features/Exchange/parts/ReceiverAddressInput';
import { t } from '@/i18n/translate';
import { Toast } from '@/ui';
import { color, StyleSheet } from '@/ui/style';
import { EOS_PRECISION, isValidAccountName, isValidAmount, readAmount } from './amounts';
import { EosAccountField, StakeTransfer } from './EosAccountField';
import { fieldStyles } from './fieldStyles';
import { ResourceAmountInput } from './ResourceAmountInput';
import { type ResourceFormHandle, useResourceForm } from './resourceForm';
import { getStakePayload, type NewStake, type StakePrices } from './staking';
import { formatCpu, formatNet } from './units';
import type { EosHolder } from './useEosAccount';

interface Props {
  ref?: Ref<ResourceFormHandle>;
  account: EosHolder;
  prices: StakePrices;
  /** The share of CPU at first. */
  rate: number;
}

/**
 * Milliseconds for which the slider must rest before its value is taken over.
 */
const SLIDER_PAUSE = 20;
/**
 * Giving a stake away is offered only for names of exactly this length, so a name that is still
 * being typed doesn't qualify.
 */
const NAME_LENGTH = 12;

/** Stakes EOS for the account itself, or for another one. */
export function StakeForm({ ref, account, prices, rate: firstRate }: Props) {
  const { wallet, token, network } = account;
  const own = wallet.address;
  const [amount, setAmount] = useState('');
  // Follows the typed text for the transfer option alone; the receiver of the stake is the settled
  // name from the field.
  const [receiver, setReceiver] = useState(own);
  // The prop is merely the starting value: a later change of it doesn't move a slider that the
  // user may have set.
  const [rate, setRate] = useState(firstRate);
  const [transfer, setTransfer] = useState<StakeTransfer>(StakeTransfer.rent);
  const field = useRef<ReceiverInputHandle>(null);
  const sliderTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops a pending slider update from setting state after the form is gone, as happens on a
  // change of tab.
  useEffect(() => () => clearTimeout(sliderTimer.current), []);

  const isTransferable = (name: string) => name.trim().length === NAME_LENGTH && name.trim() !== own;

  const changeReceiver = (name: string) => {
    setReceiver(name);
    // Nothing is given away that the user can't see being given away.
    if (!isTransferable(name)) setTransfer(StakeTransfer.rent);
  };
  // Giving to oneself is refused with a message. Other unsuitable names are not stopped here, but
  // the check turns their transfer back into a rent.
  const onChangeTransferType = (value: StakeTransfer) => {
    if (value === transfer) return;
    if (value === StakeTransfer.transfer && receiver.trim() === own) {
      Toast.info(t('you_cant_transfer_to_self'));
    } else setTransfer(value);
  };
  // Each move cancels the one before, so a quick drag causes one render with the last value
  // instead of one for each step.
  const changeRate = (value: number) => {
    clearTimeout(sliderTimer.current);
    sliderTimer.current = setTimeout(() => setRate(value), SLIDER_PAUSE);
  };

  useResourceForm<NewStake>(ref, {
    async check() {
      // Settling comes first because the name test and the transfer test below both have to see
      // the final name, which may differ from the typed one.
      const settled = (await field.current?.settle()) ?? '';
      await isValidAccountName(settled);
      isValidAmount(amount, token.balance, EOS_PRECISION);
      return {
        amount: readAmount(amount),
        rate,
        receiver: settled,
        transfer: isTransferable(settled) ? transfer : StakeTransfer.rent,
      };
    },
    build: (stake) => getStakePayload(account, stake),
  });

  // An empty or unreadable amount is NaN and counts as 0, so the estimate shows no NaN. The prices
  // act as resource per EOS: 10 EOS at a rate of 0.75 puts 7.5 EOS into CPU and 2.5 into NET, each
  // multiplied by its own price. The slider's filled part starts at the CPU end, so its length is
  // the CPU share.
  const typed = readAmount(amount);
  const staked = typed.isNaN() ? 0 : typed.toNumber();
  return (
    <View>
      <EosAccountField
        ref={field}
        testID="eosReceiver"
        action="stake"
        chainId={network.chainId}
        account={own}
        transfer={transfer}
        transferable={isTransferable(receiver)}
        onChange={changeReceiver}
        onChangeTransferType={onChangeTransferType}
      />
      <ResourceAmountInput
        testID="stakeAmount"
        label={t('stake_amount')}
        placeholder={t('input_$symbol_amount', { symbol: 'EOS' })}
        balance={`${t('balance')}: ${formatAssetBalance(token.balance, token.decimal, 4)} ${token.symbol}`}
        amount={amount}
        onChange={setAmount}
      />
      <View style={styles.share}>
        <View style={fieldStyles.header}>
          <Text style={[fieldStyles.label, styles.label]}>{t('stake_rate')}</Text>
          <Text testID="stakeEstimate" style={fieldStyles.aside}>
            {`${t('cpu')} ≈ ${formatCpu(staked * rate * prices.cpu)}\n`}
            {`${t('net')} ≈ ${formatNet(staked * (1 - rate) * prices.net)}`}
          </Text>
        </View>
        <View style={styles.slider}>
          <Text style={fieldStyles.note}>{t('cpu')}</Text>
          <Slider
            testID="stakeRate"
            accessibilityLabel={t('stake_rate')}
            minimumValue={0}
            maximumValue={1}
            value={rate}
            onValueChange={changeRate}
            tapToSeek
            minimumTrackTintColor={color.main}
            maximumTrackTintColor={color.t7}
            thumbTintColor={color.main}
            style={styles.track}
          />
          <Text style={fieldStyles.note}>{t('net')}</Text>
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  share: { paddingVertical: 12 },
  label: { flexShrink: 1 },
  slider: { flexDirection: 'row', alignItems: 'center', gap: 10, marginTop: 8 },
  track: { flex: 1, height: 40 },
});
