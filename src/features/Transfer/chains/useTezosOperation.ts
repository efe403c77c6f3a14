import { useRef } from 'react';
import { isTezosAddress } from '@/base/addresses/addresses';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { TezosCalculation } from '@/chains/tezos/calculation';
import {
  checkAndUpdateCounter,
  forgeOperation,
  isNewAddress,
  preLoadGroup,
  simulate,
  simulateConstant,
  type TezosEstimate,
} from '@/chains/tezos/client';
import { TezosConstants } from '@/chains/tezos/constants';
import type { TezosOperation } from '@/chains/tezos/operations';
import { useLoader } from '@/features/Common/useLoader';
import { tezosTransferAmountIsAvaiable } from '@/features/Transfer/transferRules';
import { useLatestState } from '@/features/Transfer/useLatestState';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { type TextKey, t } from '@/i18n/translate';
import { showAlert } from '@/ui/dialog/showAlert';

type Group = Awaited<ReturnType<typeof preLoadGroup>>;

interface State {
  /** What the chain needs to know of the sender, without receiver and amount. */
  group?: Group;
  /** A new receiver costs extra. */
  receiver?: { address: string; isNew: boolean };
  /** With the transfer that it was made for. */
  estimate?: TezosEstimate & { inputs: string };
}

const failureTexts: Partial<Record<string, TextKey>> = {
  [TezosConstants.TEZOS_COUNTER.ERROR_MESSAGE]: 'transactions_are_too_frequently',
  [TezosConstants.TEZOS_VALIDATION_ERRORS.FORGE_MISMATCH]: 'tezos_validate_forge_failed',
};

function describeFailure({ message }: Error): string {
  if (message.includes('hardwallet')) return `Error from ${t('hardware_wallet')}`;
  return t(failureTexts[message] ?? 'tezos_api_failed');
}

function getFirstEstimate({ operations }: Group): State['estimate'] {
  const { fee, gas_limit, storage_limit } = TezosCalculation.getTransactionFromOperations(operations) ?? {};
  return { fee: Number(fee), gasLimit: Number(gas_limit), storageLimit: Number(storage_limit), inputs: '' };
}

/** The operation of a transfer: its fee is the node's estimate, which the user can't change. */
export function useTezosOperation({ wallet, token, fields, now, getToken, refuse }: TransferForm) {
  const { state, now: latest, change } = useLatestState<State>(() => ({}));

  const getMutez = () => fromUnitToDecimal(now().amount, token.decimal).toFixed();
  const getBurn = () => {
    const { receiver } = latest();
    return receiver?.address === now().to ? receiver.isNew : null;
  };
  const isCovered = () =>
    tezosTransferAmountIsAvaiable(
      getToken(),
      now().amount,
      latest().estimate?.fee ?? Number.NaN,
      getBurn() === true,
    );

  const hasTold = useRef(false);
  async function load(): Promise<Group> {
    const group = await preLoadGroup(wallet.address, wallet);
    change({ group, estimate: latest().estimate ?? getFirstEstimate(group) });
    hasTold.current = false;
    return group;
  }

  const describe = (error: Error): never => {
    throw new Error(describeFailure(error));
  };
  const loadFee = async () => {
    if (!latest().estimate) await load().catch(describe);
  };

  /** The amount of all follows the fee, so it can't be what the fee is estimated for. */
  const getInputs = () => `${now().to} ${now().fillTotalMode ? 'all' : getMutez()}`;

  const merge = ({ operations }: Group, { fee, storageLimit }: TezosEstimate) =>
    TezosCalculation.mergeDataToTransactionOperations(operations, {
      destination: now().to,
      amount: getMutez(),
      fee: String(fee),
      storage_limit: String(storageLimit),
    });

  async function estimateFee(group: Group): Promise<NonNullable<State['estimate']>> {
    const inputs = getInputs();
    const { chain_id, hash } = group.header;
    const operations = merge(group, latest().estimate ?? simulateConstant());
    const estimate = await simulate(operations, chain_id, hash, getBurn() === true).catch(simulateConstant);
    return { ...estimate, inputs };
  }

  const tell = (error: Error) => {
    if (!hasTold.current) showAlert(null, describeFailure(error));
    hasTold.current = true;
  };

  const isKnown = isTezosAddress(fields.to);
  useLoader(isKnown ? fields.to : '', {
    load: async () => ({ address: fields.to, isNew: await isNewAddress(fields.to) }),
    apply: (receiver) => change({ receiver }),
  });

  const isReady =
    isKnown && getBurn() !== null && is.numberLike(fields.amount) && toBN(fields.amount).gt(0) && isCovered();
  const inputs = isReady ? getInputs() : '';
  // What failed to load is asked for again with the next change.
  const firstInputs = state.group ? '' : `first ${fields.to} ${fields.amount}`;
  useLoader(inputs || firstInputs, {
    load: async () => {
      const group = latest().group ?? (await load());
      return inputs ? estimateFee(group) : undefined;
    },
    apply: (estimate) => estimate && change({ estimate }),
    fail: tell,
  });

  /** The bytes to sign, from what the chain says now; nothing when the balance doesn't suffice. */
  async function forge(refill: () => void) {
    const { to } = now();
    try {
      const [group, isNew] = await Promise.all([load(), isNewAddress(to)]);
      change({ receiver: { address: to, isNew } });
      refill();
      const estimate = await estimateFee(group);
      change({ estimate });
      refill();
      if (!isCovered()) return void refuse(t('insufficient_funds'));
      const input = await checkAndUpdateCounter(merge(group, estimate), wallet.address);
      const { hash: branch, protocol } = group.header;
      const operationBytes = await forgeOperation(input, branch);
      return { input, branch, protocol, operationBytes, estimate };
    } catch (error) {
      return describe(error as Error);
    }
  }

  const fee = state.estimate?.fee ?? 0;
  return {
    burn: getBurn(),
    /** In mutez; 0 while it is not known. */
    fee,
    isEstimating: Boolean(inputs) && state.estimate?.inputs !== inputs,
    hasDelegate: Boolean(state.group?.header.delegate),
    getFee: () => latest().estimate?.fee ?? simulateConstant().fee,
    getBurn,
    isCovered,
    loadFee,
    forge,
  };
}

export type ForgedOperation = NonNullable<
  Awaited<ReturnType<ReturnType<typeof useTezosOperation>['forge']>>
> & { input: TezosOperation[] };
