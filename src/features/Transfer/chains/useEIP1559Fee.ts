import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { doNothing } from '@/base/errorReporter';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { withTimeout } from '@/base/withTimeout';
import { fetchFeeGears as loadFeeGears } from '@/chains/fees/fetchFeeGears';
import { fitToBalance, getFullPrice } from '@/chains/fees/nodeFees';
import type { FeeChoice } from '@/features/Transfer/fee/types';
import { fetchFeeGears, toFeeSettingEIP1559 } from '@/features/Transfer/feeOperations';
import { findGear, getGearFees } from '@/features/Transfer/transactionData';
import { useLatestState } from '@/features/Transfer/useLatestState';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { Amount } from '@/store/models/types';
import type { RootState } from '@/store/state';
import type { Gas, GasLimit } from './useGas';

interface Rates {
  maxFeePerGas?: Amount;
  maxPriorityFeePerGas?: Amount;
}

interface Choice {
  /** -1 for rates of the user's own; without a choice the network's usual level holds. */
  gearIndex?: number;
  rates?: Rates;
  /** Confirmed along with the rates. */
  gas?: GasLimit;
}

const CUSTOM = -1;

const PATIENCE = 3000;

/** The fee of a transfer on a network with priority fees; a chosen level follows the network. */
export function useEIP1559Fee({ wallet, network, token, now, change }: TransferForm, gas: Gas) {
  const { chainType } = wallet;
  const { chainId } = network;
  const feeGears = useSelector((state: RootState) => selectFeeGearsByChain(state, chainType, chainId));
  const choice = useLatestState<Choice>(() => ({}));

  const getChosenRates = (): Rates & { gearIndex: number } => {
    const { gearIndex, rates } = choice.now();
    if (gearIndex === CUSTOM) return { ...rates, gearIndex };
    const latest = selectFeeGearsByChain(chainType, chainId);
    if (!latest) return { gearIndex: 0 };
    const place = findGear(latest, gearIndex ?? latest.defaultGear);
    const payment = {
      chainId,
      from: wallet.address,
      value: token.isMain ? fromUnitToDecimal(now().amount || 0, token.decimal) : 0,
      gas: getGas().limit,
    };
    const fees = fitToBalance(
      getGearFees(latest, place, true) ?? {},
      { feeGears: latest, gearIndex: place },
      payment,
    );
    return { ...fees, gearIndex: place };
  };

  /** All coins leave nothing only where the fee is certain: there the network takes the whole of the highest price. */
  const getRates = (): ReturnType<typeof getChosenRates> => {
    const { maxFeePerGas, ...chosen } = getChosenRates();
    if (!maxFeePerGas || !now().fillTotalMode || !token.isMain) return { ...chosen, maxFeePerGas };
    const price = getFullPrice(selectFeeGearsByChain(chainType, chainId), chosen.gearIndex) ?? maxFeePerGas;
    return { gearIndex: CUSTOM, maxFeePerGas: price, maxPriorityFeePerGas: price };
  };

  const getCustomGas = () => {
    const custom = choice.now().gas;
    const inputs = gas.getInputs();
    return custom && (custom.inputs ?? inputs) === inputs ? custom : undefined;
  };
  const getGas = () => getCustomGas() ?? gas.getEstimate();

  const refresh = () => fetchFeeGears(chainType, chainId);
  useEffect(() => void fetchFeeGears(chainType, chainId), [chainType, chainId]);

  const takeChoice = (handedOver: GasLimit[]) => (chosen: FeeChoice) => {
    const { gas: limit, maxFeePerGas, maxPriorityFeePerGas, gearIndex = CUSTOM } = chosen;
    // Gas that comes back as it was handed over wasn't typed.
    const known = handedOver.find((shown) => toBN(shown.limit).eq(toBN(limit)));
    choice.change({
      gearIndex,
      // The signing sheet takes a tip of 0 for one that wasn't named.
      rates: {
        maxFeePerGas,
        maxPriorityFeePerGas: toBN(maxPriorityFeePerGas).gt(0) ? maxPriorityFeePerGas : '1',
      },
      gas: known ?? (limit ? { limit } : undefined),
    });
    // The whole balance is spent only where the most that the fee can be is what it will be.
    const isExact = toBN(maxFeePerGas).eq(toBN(maxPriorityFeePerGas));
    if (now().fillTotalMode && token.isMain && !isExact) change({ fillTotalMode: false });
  };

  return {
    feeGears,
    ...getRates(),
    gas: getGas().limit,
    getRates,
    getGas: () => getGas().limit,
    hasCustomGas: () => getCustomGas() !== undefined,
    refresh,
    /** Asks for the network's fees. Known ones don't wait long for others; without any, it rejects without an answer. */
    load: () =>
      getRates().maxFeePerGas
        ? withTimeout(refresh, PATIENCE).catch(doNothing)
        : loadFeeGears(chainType, chainId),

    toFeeSetting() {
      const [current, estimate] = [getGas(), gas.getEstimate()];
      toFeeSettingEIP1559({
        estimateGas: estimate.limit,
        gas: current.limit,
        ...getRates(),
        selectedAssetToken: token,
        onChangeFee: takeChoice([current, estimate]),
      });
    },
  };
}
