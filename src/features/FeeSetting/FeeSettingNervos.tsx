/*
 * Sets up the shared level-and-field screen for a Nervos transfer by handing it the chain's own
 * conversions, texts and checks. Rates are held as whole shannons, and only the typed field and
 * the shown texts are in CKB, 8 decimals apart. The size can't be typed here: it comes from the
 * opener and goes back beside the rate.
 */
import { formatToUnit, fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { calcFee } from '@/chains/nervos/builder';
import type { FeeRateSettingParams } from '@/features/Transfer/fee/types';
import { useFeeTexts } from '@/features/Transfer/fee/useFeeTexts';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { getFeeSettingHeader, trackFee } from './FeeSettingBase';
import { readTyped, validateFeePrice } from './feeRules';
import { GearFeeSetting } from './GearFeeSetting';
import { HelpLink, readReferences } from './types';

const FEE_PRICE = 'CKB/KB';
const FEE_SIZE = 'KB';
const FEE_PRICE_DECIMAL = 8;
const FEE_SIZE_DECIMAL = 3;

function FeeSettingNervosScreen({ originFeeSize, feeSize, feePrice, ...opener }: FeeRateSettingParams) {
  const { feeGears, mainAssetToken, selectedAssetToken } = opener;
  const format = useFeeTexts(mainAssetToken, 'NERVOS');
  // Takes its bounds from the FAST and SAFE_LOW levels; where one of them is absent, its bound is
  // undefined and the note for it never shows.
  const references = readReferences(feeGears);
  return (
    <GearFeeSetting
      {...opener}
      opening={{ currentFeeSize: feeSize, currentFeePrice: feePrice }}
      readGear={(gear) => ({ currentFeeSize: originFeeSize, currentFeePrice: gear.feePrice })}
      describeGear={(gear) => `${formatToUnit(gear.feePrice, FEE_PRICE_DECIMAL)} ${FEE_PRICE}`}
      describeFee={({ currentFeeSize, currentFeePrice }) => {
        // 250 bytes show as 0.25 KB, and a missing size counts as 0 both here and in the fee.
        const kilobytes = toBN(currentFeeSize || 0).shiftedBy(-FEE_SIZE_DECIMAL);
        return {
          ...format({ gas: 1, feePerGas: calcFee(currentFeeSize || 0, currentFeePrice) }),
          formula: `${formatToUnit(currentFeePrice, FEE_PRICE_DECIMAL)} ${FEE_PRICE} * ${kilobytes.toFixed()} ${FEE_SIZE}`,
        };
      }}
      getFields={() => [
        [
          {
            name: 'currentFeePrice',
            label: t('fee_price'),
            unit: FEE_PRICE,
            toText: (shannons) => fromDecimalToUnit(shannons, FEE_PRICE_DECIMAL).toFixed(),
            toValue: (typed) => fromUnitToDecimal(typed, FEE_PRICE_DECIMAL).toFixed(),
            validate: (text) => {
              // Converted first because the references are in shannons: 0.00002 typed is compared
              // as 2000. An empty field reads as 0 and is refused, since a rate must be above 0.
              const value = fromUnitToDecimal(readTyped(text), FEE_PRICE_DECIMAL).toFixed();
              return validateFeePrice({ value, ...references });
            },
          },
        ],
      ]}
      onHelp={() => toHelpCenter('', HelpLink.NERVOS)}
      track={(speed) => trackFee(speed, mainAssetToken, selectedAssetToken)}
    />
  );
}

FeeSettingNervosScreen.navigationOptions = getFeeSettingHeader;

/** Nervos counts its fee rate in shannons per 1000 bytes. */
export const FeeSettingNervos = withScreenComponent(FeeSettingNervosScreen);
