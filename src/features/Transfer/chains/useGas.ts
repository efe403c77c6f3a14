import { isETHAddress, isToken } from '@/base/addresses/addresses';
import { ETHEREUM_BLOCK_GAS_LIMIT, ETHEREUM_DEFAULT_GAS_LIMIT } from '@/base/constants';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { createEthereumClient, formatTxInput } from '@/chains/ethereum/client';
import { addGasBuffer } from '@/features/Transfer/transferRules';
import { useLatestState } from '@/features/Transfer/useLatestState';
import { useLookup } from '@/features/Transfer/useLookup';
import type { TransferFields, TransferForm } from '@/features/Transfer/useTransferForm';
import type { Amount } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';

export interface GasLimit {
  limit: Amount;
  /** The transfer that it was estimated for; what the user has typed names none and holds for every one. */
  inputs?: string;
}

const getInputs = ({ to, amount, data }: TransferFields) => [to, amount, data].join(' ');

/** How much gas the transfer takes: estimated anew whenever receiver, amount or data change. */
export function useGas({ wallet, token, network, fields, now }: TransferForm) {
  const {
    state,
    now: latest,
    change,
  } = useLatestState<GasLimit>(() => ({ limit: String(ETHEREUM_DEFAULT_GAS_LIMIT), inputs: '' }));

  /** Plain payments take what the node says; calls get a margin, since they can change until they run. */
  async function estimateTxGas(): Promise<GasLimit> {
    const { to, amount, data } = now();
    const inputs = getInputs(now());
    const node = createEthereumClient(getSelectedRpcUrl(network) ?? '');
    const input = formatTxInput(token.address, wallet.address, to, amount, token.decimal, data);
    const isCall = isToken(token.address) || input.data !== '0x';
    const [estimate, isPlain] = await Promise.all([node.getEstimateGas(input), !isCall && node.isEOA(to)]);
    const limit = isPlain ? toBN(estimate) : addGasBuffer(estimate, ETHEREUM_BLOCK_GAS_LIMIT);
    return { limit: limit.toFixed(), inputs };
  }

  const isReady = is.numberLike(fields.amount) && isETHAddress(fields.to);
  // Until Next asks once more, the last estimate serves where there is no answer.
  useLookup(isReady ? getInputs(fields) : '', { ask: estimateTxGas, take: change });

  return {
    estimateGas: state.limit,
    getEstimate: latest,
    getInputs: () => getInputs(now()),
    async refresh() {
      change(await estimateTxGas());
    },
  };
}

export type Gas = ReturnType<typeof useGas>;
