import { isETHAddress } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { is } from '@/base/is';
import { BigNumber } from '@/base/math';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { ethereumClient } from '@/chains/ethereum/client';
import { isRefusedByChain } from '@/chains/failures/refusedCall';
import { t } from '@/i18n/translate';
import { selectQuandrelStore } from '@/services/exchange/quandrelStore';

export const UNLIMITED_ALLOWANCE_IN_BASE_UNITS = new BigNumber(2).pow(256).minus(1);
export const QUANDREL_DEFAULT_APPROVE_GAS = 100000;
const GAS_MARGIN = 1.09;

/** The contract that takes the sold tokens; unknown until the exchange's configuration has arrived. */
export function getSpender(): string {
  const { AllowanceTarget: spender = '' } = selectQuandrelStore().addressBookV5 ?? {};
  if (!isETHAddress(spender) || spender === ADDRESS_ETH) {
    throw new Error(t('quandrel_network_request_failed'));
  }
  return spender;
}

export const getQuandrelUnlimitedApproveData = (): string =>
  encodeApproveData(getSpender(), UNLIMITED_ALLOWANCE_IN_BASE_UNITS);

/** By wallet and token: what one wallet's approval takes can be too little for another's. */
const approveGas = new Map<string, number | 'refused'>();

const toKey = (tokenAddress: string | undefined, fromAddress: string) =>
  `${tokenAddress} ${fromAddress}`.toLowerCase();

export async function updateApproveGasAsync(
  tokenAddress: string | undefined,
  needApprove: boolean,
  fromAddress: string,
): Promise<void> {
  const to = tokenAddress?.toLowerCase();
  if (!to || to === ADDRESS_ETH || !needApprove) return;
  const key = toKey(to, fromAddress);
  try {
    const data = getQuandrelUnlimitedApproveData();
    approveGas.set(key, await ethereumClient.getEstimateGas({ from: fromAddress, to, data, value: '0x0' }));
  } catch (error) {
    if (isRefusedByChain(error)) approveGas.set(key, 'refused');
    else approveGas.delete(key);
  }
}

/** Whether the token's contract took no approval when the node was asked last. */
export const isApprovalRefused = (tokenAddress: string | undefined, fromAddress: string): boolean =>
  approveGas.get(toKey(tokenAddress, fromAddress)) === 'refused';

export function getApproveGas(tokenAddress: string | undefined, fromAddress: string): number {
  const estimate = approveGas.get(toKey(tokenAddress, fromAddress));
  return is.number(estimate) ? Math.round(estimate * GAS_MARGIN) : QUANDREL_DEFAULT_APPROVE_GAS;
}
