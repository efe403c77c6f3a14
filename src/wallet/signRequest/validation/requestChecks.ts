import type { WalletChainType } from '@/base/chainTypes';
import { readEosAmount } from '@/chains/eos/amounts';
import {
  isTransactionMode,
  type PreviewParams,
  type SignMode,
  signModes,
} from '@/wallet/signRequest/signRequest';
import type { Check, CheckedFields } from './checkedFields';
import type { RuleName } from './ruleNames';

/** `record` holds what is shown, and over it what is signed. */
type RequestCheck = (signMode: SignMode, record: CheckedFields, previewParams: PreviewParams) => Check;

/** For chains where the same fields are checked in every request. */
const checkFields =
  (...rules: RuleName[]): RequestCheck =>
  (_signMode, record) => ({ record, rules });

const checkEthereum: RequestCheck = (signMode, record, { value, to }) => {
  switch (signMode) {
    case signModes.onlineTransaction:
    case signModes.offlineTransaction:
      return {
        record: { ...record, value: value || record.value, to: to || record.to },
        rules:
          signMode === signModes.onlineTransaction
            ? ['to', 'value', 'tokenBalance', 'ethFee', 'tokenBalanceAndFee', 'memo']
            : ['to', 'value'],
      };
    case signModes.onlineSignAddColdWallet:
    case signModes.offlineSignAddColdWallet:
      return { record: { ...record, toSignTypedData: record.typedData }, rules: ['toSignTypedData'] };
    default:
      return {
        record: { ...record, toSignMessage: record.message || record.data },
        rules: ['toSignMessage'],
      };
  }
};

interface EosAction {
  name?: string;
  memo?: unknown;
  to?: unknown;
  quantity?: unknown;
  data?: Pick<EosAction, 'memo' | 'to' | 'quantity'>;
}

const checkEos: RequestCheck = (signMode, record) => {
  if (!isTransactionMode(signMode)) return { record, rules: [] };
  const [action] = (record.actions ?? []) as EosAction[];
  if (!action) return { record, rules: ['from', 'to', 'eosBalance', 'amount', 'memo'] };
  const { memo, to, quantity } = { ...action, ...action.data };
  const checked = { ...record, memo: memo ?? '' };
  // Collectibles are transferred without one.
  if (action.name !== 'transfer' || quantity === undefined) return { record: checked, rules: ['from'] };
  return {
    record: { ...checked, to, amount: readEosAmount(quantity) },
    rules: ['from', 'to', 'eosBalance', 'amount', 'memo'],
  };
};

const coinRules: RuleName[] = ['outputs', 'internalUsed', 'fee', 'to', 'memo'];
const checkBitcoin = checkFields(...coinRules, 'opReturn');
const checkSubstrate = checkFields('from', 'amount', 'substrateBalance');

/** What is checked before the sheet opens. */
export const requestChecks: Record<WalletChainType, RequestCheck> = {
  ETHEREUM: checkEthereum,
  BITCOIN: (...request) => {
    const [, { protocol }] = request;
    return protocol === 'OMNI' ? checkFields(...coinRules)(...request) : checkBitcoin(...request);
  },
  LITECOIN: checkFields(...coinRules),
  BITCOINCASH: checkBitcoin,
  EOS: checkEos,
  COSMOS: checkFields('from', 'to', 'amount', 'cosmosBalance', 'cosmosFee', 'cosmosBalanceAndFee', 'memo'),
  TRON: checkFields('from', 'to', 'amount'),
  NERVOS: checkFields('from', 'to', 'amount'),
  KUSAMA: checkSubstrate,
  POLKADOT: checkSubstrate,
  FILECOIN: checkFields(),
  TEZOS: checkFields(),
};
