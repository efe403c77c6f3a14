import { isGodwokenChainId } from '@/base/caip2';
import { readEosAmount } from '@/chains/eos/amounts';
import type { PreviewParams, SignParams } from '@/wallet/signRequest/signRequest';

type Fields = Record<string, unknown>;

export interface Check {
  record: Fields;
  rules: string[];
}

interface EosAction {
  name?: string;
  data?: { to?: string; quantity?: string };
}

export function checkEthereum(
  isOnline: boolean,
  signParams: SignParams,
  previewParams: PreviewParams,
): Check {
  const record = { ...previewParams, ...signParams };
  const rules = ['from', 'nonce', 'gas', 'to', 'data', 'chainId', 'password', 'fileId'];
  if (!isGodwokenChainId(signParams.chainId)) rules.push('feeData');
  if (!isOnline) return { record, rules };
  return {
    record: {
      ...record,
      value: previewParams.value || signParams.value,
      to: previewParams.to || signParams.to,
    },
    rules: [...rules, 'tokenBalance', 'ethFee', 'tokenBalanceAndFee', 'value'],
  };
}

export function checkEos(isOnline: boolean, signParams: SignParams, previewParams: PreviewParams): Check {
  const record: Fields = { ...previewParams, ...signParams };
  const [action] = (record.actions ?? []) as EosAction[];
  if (!action) {
    const rules = ['from', 'to', 'password'];
    return { record, rules: isOnline ? [...rules, 'eosBalance', 'amount'] : rules };
  }
  if (action.name !== 'transfer') return { record, rules: ['from'] };
  return {
    record: { ...record, to: action.data?.to, amount: readEosAmount(action.data?.quantity) },
    rules: ['from', 'to', 'eosBalance', 'amount'],
  };
}

/** For chains where the same fields are checked in every transaction. */
export const checkFields =
  (...rules: string[]) =>
  (_isOnline: boolean, signParams: SignParams, previewParams: PreviewParams): Check => ({
    record: { ...previewParams, ...signParams },
    rules,
  });
