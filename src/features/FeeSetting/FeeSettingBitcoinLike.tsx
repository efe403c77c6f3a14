/*
 * Lets the user choose a fee rate in sat/b for chains whose fee is rate times transaction size. It
 * adapts such a fee to GearFeeSetting: the size takes the place of gas and the rate that of the
 * price per gas. Only the rate can be typed; the size comes from the opener.
 */
import { isBitcoin } from '@/base/chainTypes';
import { type Numeric, toBN } from '@/base/math';
import type { FeeRateSettingParams } from '@/features/Transfer/fee/types';
import { useFeeTexts } from '@/features/Transfer/fee/useFeeTexts';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { getFeeSettingHeader, trackFee } from './FeeSettingBase';
import { validateFeePrice } from './feeRules';
import { GearFeeSetting } from './GearFeeSetting';
import { HelpLink, readReferences } from './types';

const FEE_PRICE = 'sat/b';
const FEE_SIZE = 'bytes';

/**
 * toFixed without digits writes plain decimals, never an exponent. A missing value becomes 0.
 */
const toText = (value: Numeric) => toBN(value || 0).toFixed();

/**
 * The form opens with `feeSize`, but choosing a level goes back to `originFeeSize`. At 12 sat/b
 * and 226 bytes the formula reads "12 sat/b * 226 bytes", a fee of 2,712 satoshi.
 */
function FeeSettingBitcoinLikeScreen({ originFeeSize, feeSize, feePrice, ...opener }: FeeRateSettingParams) {
  const { feeGears, mainAssetToken, selectedAssetToken } = opener;
  // The coin that pays the fee decides the chain; the selected token stands in when there is none.
  const { chainType } = mainAssetToken ?? selectedAssetToken;
  const format = useFeeTexts(mainAssetToken, chainType);
  // Taken from the current levels and handed to validateFeePrice with what is typed.
  const references = readReferences(feeGears);
  return (
    <GearFeeSetting
      {...opener}
      opening={{ currentFeeSize: feeSize, currentFeePrice: feePrice }}
      readGear={(gear) => ({ currentFeeSize: originFeeSize, currentFeePrice: gear.feePrice })}
      describeGear={(gear) => `${toText(gear.feePrice)} ${FEE_PRICE}`}
      describeFee={({ currentFeeSize, currentFeePrice }) => ({
        ...format({ gas: currentFeeSize || 0, feePerGas: currentFeePrice }),
        formula: `${toText(currentFeePrice)} ${FEE_PRICE} * ${toText(currentFeeSize)} ${FEE_SIZE}`,
      })}
      getFields={() => [
        [
          {
            name: 'currentFeePrice',
            label: t('fee_price'),
            unit: FEE_PRICE,
            toText,
            // The form stores rates in sat/b too, so nothing is converted.
            toValue: (typed) => typed,
            validate: (value) => validateFeePrice({ value, ...references }),
          },
        ],
      ]}
      onHelp={() => toHelpCenter('', isBitcoin(chainType) ? HelpLink.BITCOIN : HelpLink.BITCOIN_LIKE)}
      track={(speed) => trackFee(speed, mainAssetToken, selectedAssetToken)}
    />
  );
}

FeeSettingBitcoinLikeScreen.navigationOptions = getFeeSettingHeader;

/** The fee rate of Bitcoin, Litecoin, Bitcoin Cash and Omni. */
export const FeeSettingBitcoinLike = withScreenComponent(FeeSettingBitcoinLikeScreen);
