import { isGodwokenChainId } from '@/base/caip2';
import { readEosAmount } from '@/chains/eos/amounts';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import type { Check, CheckedFields } from '@/wallet/signRequest/validation/checkedFields';
import type { RuleName } from '@/wallet/signRequest/validation/ruleNames';

/** `record` holds what is shown, and over it what is signed. */
export type InputCheck = (isOnline: boolean, record: CheckedFields, previewParams: PreviewParams) => Check;

export const checkEthereum: InputCheck = (isOnline, record, { value, to }) => {
  const rules: RuleName[] = ['from', 'nonce', 'gas', 'to', 'data', 'chainId', 'password', 'fileId'];
  if (!isGodwokenChainId(record.chainId)) rules.push('feeData');
  if (!isOnline) return { record, rules };
  return {
    record: { ...record, value: value || record.value, to: to || record.to },
    rules: [...rules, 'tokenBalance', 'ethFee', 'tokenBalanceAndFee', 'value'],
  };
};

interface EosAction {
  name?: string;
  data?: { to?: string; quantity?: string };
}

export const checkEos: InputCheck = (isOnline, record) => {
  const [action] = (record.actions ?? []) as EosAction[];
  if (!action) {
    const rules: RuleName[] = ['from', 'to', 'password'];
    return { record, rules: isOnline ? [...rules, 'eosBalance', 'amount'] : rules };
  }
  const { to, quantity } = action.data ?? {};
  // Collectibles are transferred without one.
  if (action.name !== 'transfer' || quantity === undefined) return { record, rules: ['from'] };
  return {
    record: { ...record, to, amount: readEosAmount(quantity) },
    rules: ['from', 'to', 'eosBalance', 'amount'],
  };
};

/** For chains where the same fields are checked in every transaction. */
export const checkFields =
  (...rules: RuleName[]): InputCheck =>
  (_isOnline, record) => ({ record, rules });
