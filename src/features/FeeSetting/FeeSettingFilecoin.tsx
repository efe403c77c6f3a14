/*
 * Lets the user choose what a Filecoin message pays per unit of gas. The form holds a single
 * value, the rate in FIL; levels arrive in attoFIL and the input shows NanoFIL, so values are
 * converted on the way in and out. Gas has no field, but it is needed for the shown fee and for
 * checking a typed rate against the maximum.
 */
import { useEffect, useState } from 'react';
import { formatGas } from '@/base/format/fees';
import { type Numeric, toBN } from '@/base/math';
import { getConfiguration } from '@/chains/filecoin/client';
import { FilecoinUnit } from '@/chains/filecoin/fees';
import type { FilecoinSettingParams } from '@/features/Transfer/fee/types';
import { useFeeTexts } from '@/features/Transfer/fee/useFeeTexts';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import type { FeeGear } from '@/store/models/types';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { getFeeSettingHeader, trackFee } from './FeeSettingBase';
import { validateFeeRate } from './feeRules';
import { GearFeeSetting } from './GearFeeSetting';
import { HelpLink } from './types';

const FEE_UNIT = 'NanoFIL';
const LABEL_GAS = 'Gas';
const LABEL_PER_GAS = 'GasPrice';

/** The most that a message may cost, in attoFIL; unknown until the wallet server has told. */
function useMaxFee(): Numeric {
  const [maxFee, setMaxFee] = useState<Numeric>();
  // Asked once per mount. The screen can be used meanwhile, and the typed rate is checked again
  // when the answer causes a render.
  useEffect(() => {
    getConfiguration().then(
      (configuration) => setMaxFee(configuration?.maxFee),
      // Without an answer there is no maximum.
      () => {},
    );
  }, []);
  return maxFee;
}

const toNanoFIL = (fil: Numeric) => FilecoinUnit.FIL(fil).toNanoFIL().toFixed();

function FeeSettingFilecoinScreen({
  originGas,
  gas,
  gasPrice,
  gasFeeRate: openingRate,
  onChangeFee,
  ...opener
}: FilecoinSettingParams) {
  const { feeGears, mainAssetToken, selectedAssetToken } = opener;
  const format = useFeeTexts(mainAssetToken, 'FILECOIN');
  const maxFee = useMaxFee();
  // A missing base fee counts as 0. It is added to a level's own price: 100,000 and 1,000,000,000
  // attoFIL make 0.0000000010001 FIL, shown as 1.0001 NanoFIL.
  const baseFee = feeGears.baseFee || 0;
  /** What a level pays for a unit of gas, in FIL. */
  const readRate = (gear: FeeGear) =>
    FilecoinUnit.AttoFIL(toBN(gear.gasPrice || 0).plus(toBN(baseFee)))
      .toFIL()
      .toFixed();
  // On confirming, a custom rate keeps the gas that the screen was opened with, and a level goes
  // back to `originGas`. `currentGasPrice` is the opener's price unchanged; the new rate travels
  // in `choice`.
  return (
    <GearFeeSetting
      {...opener}
      opening={{ gasFeeRate: openingRate }}
      readGear={(gear) => ({ gasFeeRate: readRate(gear) })}
      describeGear={(gear) => `${toNanoFIL(readRate(gear))} ${FEE_UNIT}`}
      describeFee={({ gasFeeRate }) => ({
        ...format({ gas, feePerGas: FilecoinUnit.FIL(gasFeeRate).toAttoFIL() }),
        formula: `${LABEL_PER_GAS} (${toNanoFIL(gasFeeRate)} ${FEE_UNIT}) * ${LABEL_GAS} (${formatGas(gas)})`,
      })}
      getFields={() => [
        [
          {
            name: 'gasFeeRate',
            label: t('fee_price'),
            unit: FEE_UNIT,
            toText: toNanoFIL,
            // A typed 1.5 NanoFIL is stored as 0.0000000015 FIL, the unit that readRate gives for
            // levels too.
            toValue: (typed) => FilecoinUnit.NanoFIL(typed).toFIL().toFixed(),
            // The units differ: `value` is the typed NanoFIL, while `maxFee` and `baseFee` are in
            // attoFIL. `maxFee` is undefined until the configuration has arrived.
            validate: (value) => validateFeeRate({ value, maxFee, baseFee, gas }),
          },
        ],
      ]}
      onHelp={() => toHelpCenter('', HelpLink.FILECOIN)}
      onChangeFee={(choice) =>
        onChangeFee({
          ...choice,
          currentGas: choice.customized ? gas : originGas,
          currentGasPrice: gasPrice,
        })
      }
      track={(speed) => trackFee(speed, mainAssetToken, selectedAssetToken)}
    />
  );
}

FeeSettingFilecoinScreen.navigationOptions = getFeeSettingHeader;

/** The most that a Filecoin message pays for a unit of gas. */
export const FeeSettingFilecoin = withScreenComponent(FeeSettingFilecoinScreen);
