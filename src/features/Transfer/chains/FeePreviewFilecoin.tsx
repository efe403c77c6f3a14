import type { Ref } from 'react';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { FilecoinUnit } from '@/chains/filecoin/fees';
import { type FeeFamily, FeePreviewBase } from '@/features/Transfer/fee/FeePreviewBase';
import type { FeePreviewHandle, FilecoinFeeOptions, GearPreviewProps } from '@/features/Transfer/fee/types';
import type { FeeGears } from '@/store/models/types';

/** What a unit of gas costs at a fee level: its premium above the network's base fee, in FIL. */
export function calcFeeRateByGears(
  feeGears: FeeGears | undefined,
  index: number,
  baseFee: Numeric,
): BigNumber {
  const premium = feeGears?.gears[index]?.gasPrice ?? 0;
  return FilecoinUnit.AttoFIL(toBN(premium).plus(toBN(baseFee))).toFIL();
}

const family: FeeFamily<FilecoinFeeOptions> = {
  estimateField: 'currentGas',
  readPrice: (gear, feeGears) => {
    const baseFee = feeGears?.baseFee ?? 0;
    const index = gear ? (feeGears?.gears.indexOf(gear) ?? 0) : 0;
    return { gasFeeRate: calcFeeRateByGears(feeGears, index, baseFee), currentGasPrice: baseFee };
  },
  getOptions: ({ currentGas, currentGasPrice, gasFeeRate = 0, ...fee }) => ({
    currentGas: toBN(currentGas),
    currentGasPrice: toBN(currentGasPrice),
    gasFeeRate,
    customized: fee.customized,
    followsEstimate: fee.followsEstimate,
    gearIndex: fee.gearIndex,
    speed: fee.speed,
  }),
  getFactors: ({ currentGas, gasFeeRate = 0 }) => ({
    gas: currentGas,
    feePerGas: FilecoinUnit.FIL(gasFeeRate).toAttoFIL(),
  }),
  getSetting: (shared, { currentGas, currentGasPrice, gasFeeRate = 0 }, originGas) => ({
    screen: 'FeeSettingFilecoin',
    passProps: { ...shared, originGas, gas: currentGas, gasPrice: currentGasPrice, gasFeeRate },
  }),
};

interface Props extends GearPreviewProps {
  ref?: Ref<FeePreviewHandle<FilecoinFeeOptions>>;
  /** The form's gas limit. */
  gas: Numeric;
}

export const FeePreviewFilecoin = ({ gas, ...props }: Props) => (
  <FeePreviewBase family={family} estimate={gas} {...props} />
);
