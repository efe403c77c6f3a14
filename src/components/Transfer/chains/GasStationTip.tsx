/*
 * Shows a link about topping up ether when the main token's balance is below the highest possible
 * fee. It also requires Ethereum mainnet, an app that isn't in review and a remote switch that is
 * on. For now a press only shows a "coming soon" alert.
 */
import { useSelector } from 'react-redux';
import { type Numeric, toBN } from '@/app/base/math';
import { showAlert } from '@/app/base/showAlert';
import { grayScalesState } from '@/app/localData/configStates';
import { useIsInReview } from '@/app/store/storeHooks';
import { isEqualChainId, MAINNET_CHAIN_ID } from '@/chains/networks/caip2';
import { t } from '@/i18n/translate';
import type { GrayScale, GrayScalesRule } from '@/services/remoteConfig/types';
import { FormLink } from '../TransferLayout';
import type { TransferForm } from '../useTransferForm';

const PATH = ['AssetsTab', 'TxDetailScreen', 'TransferEthereum', 'GasStationTip'];

/** Features are off unless the backend names them. */
function isEnabled(rules: GrayScalesRule): boolean {
  // Walks down the nested rules one name at a time; a missing level gives undefined, which the
  // optional access carries to the end.
  let rule: GrayScalesRule | GrayScale | undefined = rules;
  for (const name of PATH) rule = (rule as GrayScalesRule | undefined)?.[name];
  // Strictly false, so a missing rule or a missing flag counts as off.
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
  // With gas 21000 and a price of 30 the fee is 630000: a balance of 629999 is lacking, 630000 is
  // not. The amount being sent isn't counted.
  const isLacking = toBN(mainToken?.balance).lt(toBN(gas).times(toBN(maxFeePerGas)));
  if (!isOffered || !isLacking) return null;
  return (
    <FormLink
      title={t('quickly_recharge_miner_fee')}
      onPress={() => showAlert(null, t('gray_scales_comingsoon'))}
    />
  );
}
