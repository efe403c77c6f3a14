import { useSelector } from 'react-redux';
import { isEqualChainId, MAINNET_CHAIN_ID } from '@/base/caip2';
import { type Numeric, toBN } from '@/base/math';
import { FormLink } from '@/features/Transfer/TransferLayout';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { grayScalesState } from '@/store/localData/configStates';
import type { GrayScale, GrayScalesRule } from '@/store/remoteConfig/types';
import { useIsInReview } from '@/store/storeHooks';
import { showAlert } from '@/ui/dialog/showAlert';

const PATH = ['AssetsTab', 'TxDetailScreen', 'TransferEthereum', 'GasStationTip'];

/** Features are off unless the backend names them. */
function isEnabled(rules: GrayScalesRule): boolean {
  let rule: GrayScalesRule | GrayScale | undefined = rules;
  for (const name of PATH) rule = (rule as GrayScalesRule | undefined)?.[name];
  return rule?.disabled === false;
}

interface Props {
  form: TransferForm;
  gas: Numeric;
  maxFeePerGas?: Numeric;
}

/** Offers to get ether where there is too little of it for the fee. */
export function GasStationTip({ form: { network, mainToken }, gas, maxFeePerGas }: Props) {
  const rules = useSelector(grayScalesState.get);
  const isInReview = useIsInReview();
  const isOffered = !isInReview && isEqualChainId(network.chainId, MAINNET_CHAIN_ID) && isEnabled(rules);
  const isLacking = toBN(mainToken?.balance).lt(toBN(gas).times(toBN(maxFeePerGas)));
  if (!isOffered || !isLacking) return null;
  return (
    <FormLink
      title={t('quickly_recharge_miner_fee')}
      onPress={() => showAlert(null, t('gray_scales_comingsoon'))}
    />
  );
}
