/*
 * Fills in the gas limit, the gas price and, on optimistic networks, the extra L1 fee of an
 * Ethereum transaction. Gas and fees load independently and go into the draft through `change`;
 * the L1 fee waits until nonce, gas and price are all there. Later updates of the fee gears move
 * the fees, unless the user has set his own.
 */
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { toFailureText } from '@/chains/failures/failureText';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import { calcTotalFee, isOptimistic } from '@/chains/fees/optimism';
import { useLoader } from '@/features/Common/useLoader';
import type { FeeChoice } from '@/features/Transfer/fee/types';
import {
  estimateGas,
  findGear,
  getGearFees,
  isPositive,
  loadFees,
  loadL1Fee,
  toWhole,
} from '@/features/Transfer/transactionData';
import { t } from '@/i18n/translate';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { RootState } from '@/store/state';
import { type Draft, hasHabitualGas, isGiven } from './draft';

/** Completes the gas of an Ethereum transaction and what it costs. */
export function useGasFee({ request, asked, network, sender, fields, setFields, change, refuse }: Draft) {
  const { chainType } = request.signParams;
  const { chainId } = network;
  const isEIP1559 = isEIP1559Tx(asked);

  const isHabitual = hasHabitualGas(request);
  // A request with a positive gas of its own is not estimated, unless its gas is habitual. If the
  // estimate fails, habitual gas falls back to the request's figure, while any other request is
  // refused.
  useLoader(asked && (isHabitual || !isPositive(asked.gas)) ? sender : null, {
    load: () => estimateGas(network, sender, asked ?? {}),
    apply: (gas) => change({ gas, originGas: gas }),
    fail: (error) => {
      const gas = toWhole(asked?.gas);
      if (isHabitual) change({ gas, originGas: gas });
      else refuse(`${t('estimate_gas_failed')}\n\n${toFailureText(error)}`, error);
    },
  });

  useLoader(asked ? 'fees' : null, {
    load: () => loadFees(network, asked ?? {}),
    apply: (fees) => fees && change({ ...fees, customized: false }),
    fail: (error) => {
      // The error itself is changed, so that whoever receives the rejection reads the same text as
      // the user.
      error.message = `getGasPrice: ${toFailureText(error)}`;
      refuse(error.message, error);
    },
  });

  // Fees that a gear stands for follow it.
  const feeGears = useSelector((state: RootState) => selectFeeGearsByChain(state, chainType, chainId));
  // Starts with the gears of the first render, so that only a later update replaces fees already
  // in the draft.
  const shownGears = useRef(feeGears?.updatedAt);
  useEffect(() => {
    if (!feeGears || feeGears.updatedAt === shownGears.current) return;
    shownGears.current = feeGears.updatedAt;
    if (!isEIP1559) return;
    setFields((current) => {
      // An index of -1 marks fees chosen by hand, which no update may overwrite.
      if (current.gearIndex === -1) return current;
      const gearIndex = findGear(feeGears, current.gearIndex);
      const fees = getGearFees(feeGears, gearIndex, isEIP1559);
      return fees ? { ...current, ...fees, gearIndex } : current;
    });
  }, [feeGears, isEIP1559, setFields]);

  // Under EIP-1559 this is `maxFeePerGas`, but only once the tip is there too. A tip of '0'
  // counts, being a non-empty string.
  const price = isEIP1559 ? fields.maxPriorityFeePerGas && fields.maxFeePerGas : fields.gasPrice;
  const hasL1Fee = isOptimistic(chainType, chainId) && !isGiven(request.previewParams.fee);
  const isPriced = isGiven(fields.nonce) && Boolean(fields.gas && price);
  // The key holds all that the L1 fee is loaded for, so a change of nonce, gas, price or data asks
  // again.
  useLoader(hasL1Fee && isPriced ? [fields.nonce, fields.gas, price, fields.data].join(' ') : null, {
    load: () => loadL1Fee(network, asked ?? {}, fields),
    apply: (l1Fee) => change({ l1Fee }),
    // Whoever can't learn the fee may still pay: the network takes it by itself.
    fail: () => fields.l1Fee === undefined && change({ l1Fee: '0' }),
  });
  const totalFee = fields.l1Fee && isPriced ? calcTotalFee(fields.gas, price, fields.l1Fee) : undefined;

  return {
    feeGears,
    /** On networks that also charge for publishing the transaction. */
    totalFee,
    isPriced: isPriced && (!hasL1Fee || Boolean(totalFee)),

    // A choice without a gear gets -1 and so stays put when the gears are updated.
    changeFee({ gearIndex = -1, customized = false, ...choice }: FeeChoice) {
      if (isEIP1559) {
        change({
          gas: toWhole(choice.gas ?? fields.originGas),
          maxFeePerGas: toWhole(choice.maxFeePerGas),
          maxPriorityFeePerGas: toWhole(choice.maxPriorityFeePerGas) ?? '0',
          gearIndex,
        });
      } else {
        const [gas, gasPrice] = [choice.currentGas, choice.currentGasPrice].map(toWhole);
        // `nodePrice` has to go: while it is set, `useTransaction` works out the gas price from it
        // and ignores the one chosen here.
        change({ gas, gasPrice, customized, gearIndex, nodePrice: undefined });
      }
    },
  };
}
