/*
 * Lets the user choose the maximum and priority fee per gas and the gas limit on EIP-1559
 * networks. The levels come from the store by chain, and a countdown under them fetches new ones;
 * until there are some, only a loading frame is shown. Levels, texts and validation rules are
 * handed to GearFeeSetting, and its choice is translated for the opener, where a `gearIndex` of -1
 * stands for a custom fee. The first time that levels are there, the introduction sheet may open
 * on top.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { formatGasPrice as formatFeePerGas, formatGas } from '@/base/format/fees';
import { FEE_SYMLINK, formatFeeRange, TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { FeeCountdown } from '@/features/Transfer/fee/FeeCountdown';
import type { EIP1559SettingParams } from '@/features/Transfer/fee/types';
import { fetchFeeGears } from '@/features/Transfer/feeOperations';
import { getGearFees } from '@/features/Transfer/transactionData';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { AssetTokenRecord, FeeGear, FeeGears } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { useCurrentWallet, useNativeToken } from '@/store/storeHooks';
import { Loading } from '@/ui/buttons/Loading';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { StyleSheet } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { getCoin } from '@/wallet/signRequest/coin';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { onboard } from './EIP1559OnboardModal';
import { FEE_UNIT, gweiField, LABEL_GAS, makeGasField } from './ethereumFields';
import { FeeSettingBase, getFeeSettingHeader, trackFee } from './FeeSettingBase';
import { validateMaxFee, validateMaxPriorityFee } from './feeRules';
import { GearFeeSetting } from './GearFeeSetting';
import type { FeeField, FeeValues } from './types';

const LABEL_MAX_FEE = 'MaxFee';
const LABEL_PRIORITY_FEE = 'MaxPriorityFee';
const CHAIN_TYPE = 'ETHEREUM';
const REFRESH_SECONDS = 7;
const NOTICE_TIME = 1000;

/**
 * getGearFees picks a level out of a list, so the single level is wrapped in a list of one and
 * picked by index 0.
 */
const readGearFees = (gear: FeeGear) => getGearFees({ gears: [gear], defaultGear: 0 }, 0, true);

/** The fees of the level that is confirmed soonest. */
function readFastest({ gears }: FeeGears) {
  // A level without a waiting time counts as the slowest, so it wins only if no other level has a
  // time.
  const getWait = ({ wait }: FeeGear) => wait ?? Number.POSITIVE_INFINITY;
  const [first, ...others] = gears;
  // The strict comparison keeps the earlier level on a tie: with waits of 60, 15 and 15 the second
  // level is taken. Without levels the result is undefined.
  const fastest = others.reduce((best, gear) => (best && getWait(gear) < getWait(best) ? gear : best), first);
  return fastest && readGearFees(fastest);
}

/**
 * Built anew from the current values, because the limits of each of the two fees depend on the
 * other. `partner` makes typing in one field check the other one as well.
 */
const getFields = (feeGears: FeeGears, { maxFeePerGas, maxPriorityFeePerGas }: FeeValues): FeeField[][] => {
  const { baseFeePerGas } = feeGears;
  const fastest = readFastest(feeGears);
  return [
    [
      {
        ...gweiField,
        name: 'maxFeePerGas',
        label: LABEL_MAX_FEE,
        partner: 'maxPriorityFeePerGas',
        // `maxFee` is the text of the input, which has not gone through the field's toValue, while
        // the priority fee beside it is the form's stored value.
        validate: (maxFee) =>
          validateMaxFee({
            maxFee,
            baseFeePerGas,
            maxPriorityFeePerGas,
            fastestFeePerGas: fastest?.maxFeePerGas,
          }),
      },
      {
        ...gweiField,
        name: 'maxPriorityFeePerGas',
        label: LABEL_PRIORITY_FEE,
        partner: 'maxFeePerGas',
        // The mirror image of the rule above: the typed priority fee is checked against the stored
        // maximum fee.
        validate: (maxPriorityFee) =>
          validateMaxPriorityFee({
            maxPriorityFee,
            baseFeePerGas,
            maxFeePerGas,
            fastestPriorityFeePerGas: fastest?.maxPriorityFeePerGas,
          }),
      },
    ],
    [makeGasField('gas')],
  ];
};

/** Who pays and where: a token that no wallet holds names neither. */
function useSender({ walletId, chainId }: Partial<AssetTokenRecord>) {
  const current = useCurrentWallet();
  // Read even when the token names its own chain, since hooks must run on every render; it is used
  // only as the fallback.
  const currentChainId = useSelector(() => selectNetworkByWallet(current).chainId);
  return { wallet: { id: walletId ?? current?.id ?? '' }, chainId: chainId ?? currentChainId };
}

function FeeSettingEIP1559Screen({
  estimateGas,
  gas,
  maxFeePerGas,
  maxPriorityFeePerGas,
  gearIndex,
  selectedAssetToken,
  onChangeFee,
  navigation,
}: EIP1559SettingParams & ScreenProps) {
  const { wallet, chainId } = useSender(selectedAssetToken);
  const feeGears = useSelector((state: RootState) => selectFeeGearsByChain(state, CHAIN_TYPE, chainId));
  const feeToken = useNativeToken(wallet, { chainId });
  const coin = getCoin({ currentNetwork: findEthereumNetwork(chainId), feeToken });
  const fiatSymbol = useSelector(selectCurrencyWithUnit).symbol;

  // A boolean and not the levels themselves, so the effect below does not run again each time the
  // countdown brings new ones.
  const isReady = Boolean(feeGears?.gears.length);
  useEffect(() => {
    // The introduction waits for the levels, so it does not cover a screen that is still loading.
    // shouldEmit catches its own storage errors, so no catch is needed. This effect has to stay
    // above the early return, or the number of hooks would change between renders.
    if (isReady) onboard.shouldEmit().then((isNew) => isNew && onboard.show());
  }, [isReady]);

  // Nothing can have been set yet, so leaving does not ask.
  if (!feeGears?.gears.length) {
    return (
      <FeeSettingBase hasUnsaved={false}>
        <Loading accessibilityLabel={t('loading')} style={styles.loading} />
      </FeeSettingBase>
    );
  }

  const describeFee = (values: FeeValues) => {
    const { baseFeePerGas } = feeGears;
    const texts = formatFeeRange({ ...values, baseFeePerGas, ...coin, price: feeToken?.price, fiatSymbol });
    // `tokenFee` can be a range, and the formula explains only its upper end. If the sign between
    // were "~", "0.001 ~ 0.003 ETH" would give "0.003 ETH"; a text without the sign stays whole.
    const most = texts.tokenFee.split(` ${FEE_SYMLINK} `).at(-1);
    const maxFee = formatFeePerGas(values.maxFeePerGas);
    return {
      ...texts,
      formula: `${most} = ${LABEL_MAX_FEE}(${maxFee}) * ${LABEL_GAS}(${formatGas(values.gas)})`,
    };
  };

  const leave = () => {
    const message = t('custom_fee_saved');
    Toast.show({ type: 'info', message, align: 'top', model: 'banner', duration: NOTICE_TIME });
    // The screen stays for as long as the notice lasts. The user may go back himself within that
    // second, and without the focus check the late pop would then close another screen.
    setTimeout(() => {
      if (navigation?.isFocused()) NavigationService.pop();
    }, NOTICE_TIME);
  };

  // The -1 goes both ways: it is handed back with a custom fee, and on the next opening it marks
  // the form as customized. Only a custom choice carries a gas limit to the opener. For a level,
  // the gas is removed before the choice is passed on.
  return (
    <GearFeeSetting
      feeGears={feeGears}
      opening={{ gas, maxFeePerGas, maxPriorityFeePerGas }}
      customized={gearIndex === -1}
      gearIndex={gearIndex}
      readGear={(gear) => ({ ...readGearFees(gear), gas: estimateGas })}
      describeGear={(gear) =>
        `${LABEL_MAX_FEE}: ${formatFeePerGas(readGearFees(gear)?.maxFeePerGas)} ${FEE_UNIT}`
      }
      describeFee={describeFee}
      getFields={(values) => getFields(feeGears, values)}
      gearsFooter={
        <View style={styles.countdown}>
          <FeeCountdown seconds={REFRESH_SECONDS} onRefresh={() => fetchFeeGears(CHAIN_TYPE, chainId)} />
        </View>
      }
      onHelp={onboard.show}
      // Without gas of the user's own the opener's estimate holds.
      onChangeFee={({ customized, gas: limit, ...choice }) =>
        onChangeFee(customized ? { ...choice, gas: limit, gearIndex: -1 } : choice)
      }
      track={(speed) =>
        trackFee(speed, { ...coin, chainType: CHAIN_TYPE }, selectedAssetToken, TX_ENVELOPE_TYPES.EIP1559)
      }
      leave={leave}
    />
  );
}

FeeSettingEIP1559Screen.navigationOptions = getFeeSettingHeader;

/** The fee of EVM networks with priority fees. */
export const FeeSettingEIP1559 = withScreenComponent(FeeSettingEIP1559Screen);

const styles = StyleSheet.create({
  loading: { marginTop: 40 },
  countdown: { alignItems: 'center', marginTop: 6 },
});
