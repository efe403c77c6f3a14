import { isETHAddress } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { BigNumber } from '@/base/math';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { ethereumClient } from '@/chains/ethereum/client';
import { selectQuandrelStore } from '@/features/ExchangeOrders/service/quandrelStore';
import { t } from '@/i18n/translate';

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

/** By token, as the node estimated it. */
const approveGas = new Map<string, number>();

export async function updateApproveGasAsync(
  tokenAddress: string | undefined,
  needApprove: boolean,
  fromAddress: string,
): Promise<void> {
  const to = tokenAddress?.toLowerCase();
  if (!to || to === ADDRESS_ETH || !needApprove || approveGas.has(to)) return;
  try {
    const data = getQuandrelUnlimitedApproveData();
    approveGas.set(to, await ethereumClient.getEstimateGas({ from: fromAddress, to, data, value: '0x0' }));
  } catch {
    // The default serves until an estimate succeeds.
  }
}

export function getApproveGas(tokenAddress: string | undefined): number {
  const estimate = approveGas.get(tokenAddress?.toLowerCase() ?? '');
  return estimate === undefined ? QUANDREL_DEFAULT_APPROVE_GAS : Math.round(estimate * GAS_MARGIN);
}
