import type { ChainType } from '@/base/chainTypes';
import type { MessageOf, TransactionOf } from '@/wallet/signer/requests';
import type { SignParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';

type NameOf<Fields> = Fields extends unknown ? keyof Fields : never;

/** What a request says in any of its records, and what is made of it to be checked. */
type FieldName =
  | NameOf<SignParams | TransactionOf | MessageOf>
  | keyof PreviewParams
  | 'password'
  | 'toSignMessage'
  | 'toSignTypedData'
  | 'signature';

export type CheckedFields = Partial<Record<FieldName, unknown>> & {
  chainType: ChainType;
  chainId?: PreviewParams['chainId'];
  feeToken?: PreviewParams['feeToken'];
};

/** The fields that have rules, and the rules of what several fields come to. */
export type RuleName =
  | 'chainType'
  | 'chainId'
  | 'fileId'
  | 'internalUsed'
  | 'opReturn'
  | 'from'
  | 'to'
  | 'contractAddress'
  | 'decimal'
  | 'memo'
  | 'symbol'
  | 'amount'
  | 'value'
  | 'tokenBalance'
  | 'ethFee'
  | 'tokenBalanceAndFee'
  | 'eosBalance'
  | 'gas'
  | 'feeData'
  | 'data'
  | 'nonce'
  | 'password'
  | 'outputs'
  | 'fee'
  | 'toSignMessage'
  | 'toSignTypedData'
  | 'signature'
  | 'cosmosFee'
  | 'cosmosBalance'
  | 'cosmosBalanceAndFee'
  | 'substrateBalance';

/** The rules that a request has to fulfil, in their order, and the record that they look at. */
export interface Check {
  record: CheckedFields;
  rules: RuleName[];
}
