import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { isETHAddress } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { formatTxInput } from '@/chains/ethereum/client';
import { fetchFeeGears as loadFeeGears } from '@/chains/fees/fetchFeeGears';
import { calcTotalFee, getL1FeeWithBuffer } from '@/chains/fees/optimism';
import { fetchFeeGears } from '@/features/Transfer/feeOperations';
import { findGear, getGearFees } from '@/features/Transfer/transactionData';
import { useLatestState } from '@/features/Transfer/useLatestState';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { selectChainFees, selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { Amount } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import type { RootState } from '@/store/state';
import type { Gas } from './useGas';

const PAUSE = 200;

/** The share by which the fee for layer 1 may rise until the transaction is published. */
function readMargin(): number | undefined {
  const margin = selectChainFees()?.optimism?.l1FeeScalar;
  return is.number(margin) && margin >= 1 ? margin : undefined;
}

/** The fee of a transfer on a network that publishes it on layer 1: its level is the network's own. */
export function useLayer2Fee({ wallet, network, token, fields, now }: TransferForm, gas: Gas) {
  const { chainType } = wallet;
  const { chainId } = network;
  const feeGears = useSelector((state: RootState) => selectFeeGearsByChain(state, chainType, chainId));
  const { now: latest, change } = useLatestState<{ l1Fee: Amount }>(() => ({ l1Fee: '0' }));

  useEffect(() => void fetchFeeGears(chainType, chainId), [chainType, chainId]);

  const getPrice = () => {
    const known = selectFeeGearsByChain(chainType, chainId);
    const gearIndex = known ? findGear(known, known.defaultGear) : 0;
    const gasPrice = (known && getGearFees(known, gearIndex, false)?.gasPrice) ?? '0';
    return { gasPrice: toBN(gasPrice).toFixed(), gearIndex };
  };

  async function estimateL1Fee(): Promise<Amount> {
    const { to, amount, data } = now();
    const call = formatTxInput(token.address, wallet.address, to, amount, token.decimal, data);
    const tx = {
      nonce: 0,
      value: call.value,
      gasPrice: getPrice().gasPrice,
      gasLimit: gas.getEstimate().limit,
      to: call.to,
      data: call.data,
    };
    return getL1FeeWithBuffer(tx, getSelectedRpcUrl(network) ?? '', readMargin());
  }

  const estimate = useRef(estimateL1Fee);
  estimate.current = estimateL1Fee;
  const isReady = is.numberLike(fields.amount) && isETHAddress(fields.to);
  const { gasPrice } = getPrice();
  const inputs = isReady ? [fields.to, fields.amount, fields.data, gas.estimateGas, gasPrice].join(' ') : '';
  useEffect(() => {
    if (!inputs) return;
    let isCurrent = true;
    const timer = setTimeout(
      () =>
        estimate.current().then(
          (l1Fee) => isCurrent && change({ l1Fee }),
          // Until Next asks once more, the last estimate serves.
          () => {},
        ),
      PAUSE,
    );
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [inputs, change]);

  const getFee = () => {
    const { l1Fee } = latest();
    const limit = gas.getEstimate().limit;
    const price = getPrice();
    return { ...price, gas: limit, l1Fee, fee: calcTotalFee(limit, price.gasPrice, l1Fee) };
  };

  return {
    feeGears,
    getFee,
    /** Asks for gas and fee as they are now; rejects without gas, and where no price is known. */
    async refresh() {
      const askForPrice = getPrice().gasPrice === '0' ? loadFeeGears : fetchFeeGears;
      await Promise.all([askForPrice(chainType, chainId), gas.refresh()]);
      // A node that can't tell the fee for layer 1 still takes the payment.
      const l1Fee = await estimateL1Fee().catch(() => latest().l1Fee);
      change({ l1Fee });
    },
  };
}
