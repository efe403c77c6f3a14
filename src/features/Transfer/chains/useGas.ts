import { isETHAddress, isToken } from '@/base/addresses/addresses';
import { ETHEREUM_BLOCK_GAS_LIMIT, ETHEREUM_DEFAULT_GAS_LIMIT } from '@/base/constants';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { formatTxInput } from '@/chains/ethereum/client';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { useLoader } from '@/features/Common/useLoader';
import { addGasBuffer } from '@/features/Transfer/transferRules';
import { useLatestState } from '@/features/Transfer/useLatestState';
import type { TransferFields, TransferForm } from '@/features/Transfer/useTransferForm';
import type { Amount } from '@/store/models/types';

export interface GasLimit {
  limit: Amount;
  /** The transfer that it was estimated for; what the user has typed names none and holds for every one. */
  inputs?: string;
}

const getInputs = ({ to, amount, data }: TransferFields) => [to, amount, data].join(' ');

interface Estimation {
  /** Names the transfer as it is now. */
  getInputs: () => string;
  /** Whether there is enough of it to be tried. */
  isReady: boolean;
  estimate: () => Promise<string>;
}

/** The gas limit of a transfer, estimated anew whenever its inputs change. */
export function useGasEstimate({ getInputs, isReady, estimate }: Estimation) {
  const {
    state,
    now: latest,
    change,
  } = useLatestState<GasLimit>(() => ({ limit: String(ETHEREUM_DEFAULT_GAS_LIMIT), inputs: '' }));

  const ask = async (): Promise<GasLimit> => {
    const inputs = getInputs();
    return { limit: await estimate(), inputs };
  };
  // Until Next asks once more, the last estimate serves where there is no answer.
  useLoader(isReady ? getInputs() : '', { load: ask, apply: change });

  return {
    estimateGas: state.limit,
    getEstimate: latest,
    getInputs,
    async refresh() {
      change(await ask());
    },
  };
}

/** How much gas the transfer takes: estimated anew whenever receiver, amount or data change. */
export function useGas({ wallet, token, network, fields, now }: TransferForm) {
  /** Plain payments take what the node says; calls get a margin, since they can change until they run. */
  async function estimate(): Promise<string> {
    const { to, amount, data } = now();
    const node = createNetworkNode(network);
    const input = formatTxInput(token.address, wallet.address, to, amount, token.decimal, data);
    const isCall = isToken(token.address) || input.data !== '0x';
    const [gas, isPlain] = await Promise.all([node.getEstimateGas(input), !isCall && node.isEOA(to)]);
    return (isPlain ? toBN(gas) : addGasBuffer(gas, ETHEREUM_BLOCK_GAS_LIMIT)).toFixed();
  }

  return useGasEstimate({
    getInputs: () => getInputs(now()),
    isReady: is.numberLike(fields.amount) && isETHAddress(fields.to),
    estimate,
  });
}

export type Gas = ReturnType<typeof useGasEstimate>;
