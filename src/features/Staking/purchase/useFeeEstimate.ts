import { useEffect, useState } from 'react';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { messageOf } from '@/base/text';
import { toFailureText } from '@/chains/failures/failureText';
import { t } from '@/i18n/translate';
import type { AssignedValidator } from '../stakingTypes';
import { encodeContract, getContractAddress } from './depositData';
import { estimateGas, getFastestGear } from './depositSigning';
import { ETHER_DECIMALS, toWei } from './payment';

/** A deposit that the contract takes, to estimate gas with: the user's own isn't there yet. */
const SAMPLE: AssignedValidator = {
  amount: 32000000000,
  pubkey: '8707ffbbb879a0250a254c5ef67091b8abdd8c049f54fe592a4e760230ba9ed64c38556b5da06e787ca95140dae8253d',
  signature:
    'b320937dc26041d13aa93c2f81451dd3ec57681c78abda549787037e800216a748e710c43de37a8e7b2f609ca205aae00ae890063d55e5abb69d0a9723f2e4013f86419b6de94aaafaaae1cb6ab05c3a1493876198563be9a4a5d753075874bb',
  deposit_data_root: 'd6c7c15e92218e8de2400c6d11bcb279cad6440e51bf0d66868074c1bdb062f0',
  withdrawal_credentials: '000019b3e186f0a0a8641820af7ab27c69d4ea86eb174299f385b6ed92565135',
};

export interface Payer {
  /** Empty while nobody is chosen. */
  address: string;
}

interface Deposit {
  /** A new record asks anew, also for the same address. */
  payer: Payer;
  chainId: number | string;
  validatorCount: number;
  /** In ether; missing while the price isn't known. */
  amount?: string;
}

export interface FeeEstimate {
  /** The most that the deposit can cost, in ether. */
  fee?: string;
  problem?: string;
}

async function estimateFee(deposit: Deposit & { amount: string }): Promise<string> {
  const { payer, chainId, validatorCount, amount } = deposit;
  const gas = await estimateGas({
    from: payer.address,
    to: getContractAddress(chainId),
    value: toWei(amount),
    data: encodeContract(new Array<AssignedValidator>(validatorCount).fill(SAMPLE)),
  });
  const { maxFeePerGas } = await getFastestGear(chainId);
  return fromDecimalToUnit(toBN(maxFeePerGas).times(gas), ETHER_DECIMALS).toFixed();
}

const describe = (error: unknown) => {
  const message = messageOf(error);
  return /insufficient funds/i.test(message) ? t('buy_insufficient_balance') : toFailureText(error);
};

/** The fee of the deposit at the price that it is going to be signed with. */
export function useFeeEstimate({ payer, chainId, validatorCount, amount }: Deposit): FeeEstimate {
  const [estimate, setEstimate] = useState<FeeEstimate>({});
  useEffect(() => {
    setEstimate({});
    if (!payer.address || amount === undefined) return;
    let isOver = false;
    const finish = (result: FeeEstimate) => {
      if (!isOver) setEstimate(result);
    };
    estimateFee({ payer, chainId, validatorCount, amount }).then(
      (fee) => finish({ fee }),
      (error) => finish({ problem: describe(error) }),
    );
    return () => {
      isOver = true;
    };
  }, [payer, chainId, validatorCount, amount]);
  return estimate;
}
