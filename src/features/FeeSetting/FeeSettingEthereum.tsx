/*
 * Lets the user set the gas price and gas limit where a transaction pays one price per gas.
 * GearFeeSetting does the choosing; this code supplies the fields, the texts and the way a level
 * becomes form values. A level sets the price and puts the opener's original gas back, while both
 * can be typed.
 */
import { formatGas, formatGasPrice } from '@/base/format/fees';
import type { GasPriceSettingParams } from '@/features/Transfer/fee/types';
import { useFeeTexts } from '@/features/Transfer/fee/useFeeTexts';
import { toHelpCenter } from '@/services/support/pages';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { FEE_UNIT, gweiField, LABEL_GAS, makeGasField } from './ethereumFields';
import { getFeeSettingHeader, trackFee } from './FeeSettingBase';
import { validateGasPrice } from './feeRules';
import { GearFeeSetting } from './GearFeeSetting';
import { type FeeField, HelpLink } from './types';

const LABEL_PER_GAS = 'GasPrice';

/**
 * One group, so no line is drawn between price and gas. The fields depend on no props and can be
 * shared by all renders.
 */
const fields: FeeField[][] = [
  [
    {
      ...gweiField,
      name: 'currentGasPrice',
      label: LABEL_PER_GAS,
      // Only the typed price is checked here, without comparing it with the levels.
      validate: (gasPrice) => validateGasPrice({ gasPrice }),
    },
    makeGasField('currentGas'),
  ],
];

/**
 * The fee is price times gas: 20 gwei and a gas of 21,000 make 420,000 gwei, or 0.00042 of the
 * coin.
 */
function FeeSettingEthereumScreen({ originGas, gas, gasPrice, ...opener }: GasPriceSettingParams) {
  const { mainAssetToken, selectedAssetToken } = opener;
  const format = useFeeTexts(mainAssetToken, 'ETHEREUM');
  return (
    <GearFeeSetting
      {...opener}
      opening={{ currentGas: gas, currentGasPrice: gasPrice }}
      readGear={(gear) => ({ currentGas: originGas, currentGasPrice: gear.gasPrice })}
      describeGear={(gear) => `${LABEL_PER_GAS}: ${formatGasPrice(gear.gasPrice)} ${FEE_UNIT}`}
      describeFee={({ currentGas, currentGasPrice }) => ({
        ...format({ gas: currentGas, feePerGas: currentGasPrice }),
        formula: `${LABEL_PER_GAS} (${formatGasPrice(currentGasPrice)} ${FEE_UNIT}) * ${LABEL_GAS} (${formatGas(currentGas)})`,
      })}
      getFields={() => fields}
      onHelp={() => toHelpCenter('', HelpLink.ETHEREUM)}
      track={(speed) => trackFee(speed, mainAssetToken, selectedAssetToken)}
    />
  );
}

FeeSettingEthereumScreen.navigationOptions = getFeeSettingHeader;

/** Gas price and gas limit on EVM networks without priority fees. */
export const FeeSettingEthereum = withScreenComponent(FeeSettingEthereumScreen);
