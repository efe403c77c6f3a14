/*
 * Lets the user choose a Cosmos gas price, by level or by typing. The form keeps prices in uatom,
 * while the input, the level texts and the formula show ATOM, so the conversion happens only at
 * these edges. Gas is carried along for the fee but has no field.
 */
import { formatGas } from '@/base/format/fees';
import type { Numeric } from '@/base/math';
import { atoms, calcFee, uatoms } from '@/chains/cosmos/format';
import type { GasPriceSettingParams } from '@/features/Transfer/fee/types';
import { useFeeTexts } from '@/features/Transfer/fee/useFeeTexts';
import { toHelpCenter } from '@/services/support/pages';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { getFeeSettingHeader, trackFee } from './FeeSettingBase';
import { FINE, readTyped, refuse, type Validation } from './feeRules';
import { GearFeeSetting } from './GearFeeSetting';
import { type FeeField, HelpLink } from './types';

const FEE_UNIT = 'ATOM';
const LABEL_GAS = 'Gas';
const LABEL_PER_GAS = 'GasPrice';

/** In ATOM, with any number of decimals. */
export const validateGasPrice = ({ gasPrice }: { gasPrice: string }): Validation =>
  readTyped(gasPrice).gt(0) ? FINE : refuse('invalid_gasPrice');

/**
 * One ATOM is 1,000,000 uatom, so a price of 0.025 uatom reads "0.000000025 ATOM"; toFixed keeps
 * such small numbers free of exponents.
 */
const formatPrice = (uatom: Numeric) => `${atoms(uatom).toFixed()} ${FEE_UNIT}`;

const fields: FeeField[][] = [
  [
    {
      name: 'currentGasPrice',
      label: LABEL_PER_GAS,
      unit: FEE_UNIT,
      toText: (uatom) => atoms(uatom).toFixed(),
      // The way back from toText: a typed 0.00000003 ATOM is stored as 0.03 uatom. Change both
      // together, or the value would shift when it is shown again.
      toValue: (typed) => uatoms(typed).toFixed(),
      // Gets the text of the input, which is in ATOM, not the stored uatom.
      validate: (gasPrice) => validateGasPrice({ gasPrice }),
    },
  ],
];

/**
 * `gas` is what the form opens with; choosing a level puts `originGas` back.
 */
function FeeSettingCosmosScreen({ originGas, gas, gasPrice, ...opener }: GasPriceSettingParams) {
  const { mainAssetToken, selectedAssetToken } = opener;
  const format = useFeeTexts(mainAssetToken, 'COSMOS');
  // calcFee already gives the fee for all of the gas, so `format` gets a gas of 1. Passing the
  // real gas there would multiply by it twice.
  return (
    <GearFeeSetting
      {...opener}
      opening={{ currentGas: gas, currentGasPrice: gasPrice }}
      readGear={(gear) => ({ currentGas: originGas, currentGasPrice: gear.gasPrice })}
      describeGear={(gear) => `${LABEL_PER_GAS}: ${formatPrice(gear.gasPrice)}`}
      describeFee={({ currentGas, currentGasPrice }) => ({
        ...format({ gas: 1, feePerGas: calcFee(currentGas, currentGasPrice) }),
        formula: `${LABEL_PER_GAS} (${formatPrice(currentGasPrice)}) * ${LABEL_GAS} (${formatGas(currentGas)})`,
      })}
      getFields={() => fields}
      onHelp={() => toHelpCenter('', HelpLink.COSMOS)}
      track={(speed) => trackFee(speed, mainAssetToken, selectedAssetToken)}
    />
  );
}

FeeSettingCosmosScreen.navigationOptions = getFeeSettingHeader;

/** The gas price of Cosmos; its gas is fixed. */
export const FeeSettingCosmos = withScreenComponent(FeeSettingCosmosScreen);
