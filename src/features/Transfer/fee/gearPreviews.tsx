import type { Ref } from 'react';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import { calcFee as calcNervosFee } from '@/chains/nervos/builder';
import { type CurrentFee, type FeeFamily, FeePreviewBase } from './FeePreviewBase';
import type { FeePreviewHandle, FeeRateOptions, GasPriceOptions, GearPreviewProps } from './types';

const makeGasPriceFamily = (
  screen: 'FeeSettingEthereum' | 'FeeSettingCosmos',
): FeeFamily<GasPriceOptions> => ({
  estimateField: 'currentGas',
  readPrice: (gear) => ({ currentGasPrice: gear?.gasPrice ?? 0 }),
  getOptions: ({ currentGas, currentGasPrice, customized, followsEstimate, gearIndex, speed }) => ({
    currentGas: toBN(currentGas),
    currentGasPrice: toBN(currentGasPrice),
    customized,
    followsEstimate,
    gearIndex,
    speed,
  }),
  // Chains take whole units.
  getFactors: ({ currentGas, currentGasPrice }) => ({
    gas: 1,
    feePerGas: toBN(currentGas).times(toBN(currentGasPrice)).integerValue(RoundingMode.ROUND_CEIL),
  }),
  getSetting: (shared, { currentGas, currentGasPrice }, originGas) => ({
    screen,
    passProps: { ...shared, originGas, gas: currentGas, gasPrice: currentGasPrice },
  }),
});

const makeFeeRateFamily = (
  screen: 'FeeSettingBitcoinLike' | 'FeeSettingNervos',
): FeeFamily<FeeRateOptions> => ({
  estimateField: 'currentFeeSize',
  readPrice: (gear) => ({ currentFeePrice: gear?.feePrice ?? 0 }),
  getOptions: ({ currentFeeSize, currentFeePrice, customized, followsEstimate, gearIndex, speed }) => ({
    currentFeeSize,
    currentFeePrice,
    customized,
    followsEstimate,
    gearIndex,
    speed,
  }),
  getFactors: ({ currentFeeSize, currentFeePrice }) => ({
    gas: currentFeeSize || 0,
    feePerGas: currentFeePrice,
  }),
  getSetting: (shared, { currentFeeSize, currentFeePrice }, originFeeSize) => ({
    screen,
    passProps: { ...shared, originFeeSize, feeSize: currentFeeSize, feePrice: currentFeePrice },
  }),
});

const families = {
  ethereum: makeGasPriceFamily('FeeSettingEthereum'),
  cosmos: makeGasPriceFamily('FeeSettingCosmos'),
  bitcoinLike: makeFeeRateFamily('FeeSettingBitcoinLike'),
  nervos: {
    ...makeFeeRateFamily('FeeSettingNervos'),
    // The chain takes whole shannons.
    getFactors: ({ currentFeeSize, currentFeePrice }: CurrentFee) => ({
      gas: 1,
      feePerGas: calcNervosFee(currentFeeSize || 0, currentFeePrice),
    }),
  },
};

export interface GasPricePreviewProps extends GearPreviewProps {
  ref?: Ref<FeePreviewHandle<GasPriceOptions>>;
  /** The form's estimate, in gas units. */
  gas: Numeric;
}

export interface FeeRatePreviewProps extends GearPreviewProps {
  ref?: Ref<FeePreviewHandle<FeeRateOptions>>;
  /** The form's estimate, in bytes. */
  feeSize?: Numeric;
}

/** For EVM networks without priority fees. */
export const FeePreviewEthereum = ({ gas, ...props }: GasPricePreviewProps) => (
  <FeePreviewBase family={families.ethereum} estimate={gas} {...props} />
);

export const FeePreviewCosmos = ({ gas, ...props }: GasPricePreviewProps) => (
  <FeePreviewBase family={families.cosmos} estimate={gas} {...props} />
);

/** For Bitcoin, Litecoin, Bitcoin Cash and Omni. */
export const FeePreviewBitcoinLike = ({ feeSize, ...props }: FeeRatePreviewProps) => (
  <FeePreviewBase family={families.bitcoinLike} estimate={feeSize} {...props} />
);

export const FeePreviewNervos = ({ feeSize, ...props }: FeeRatePreviewProps) => (
  <FeePreviewBase family={families.nervos} estimate={feeSize} {...props} />
);
