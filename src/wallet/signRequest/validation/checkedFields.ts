import type { ChainType } from '@/base/chainTypes';
import type { MessageOf, TransactionOf } from '@/wallet/signer/requests';
import type { SignParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import type { RuleName } from './ruleNames';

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

/** The rules that a request has to fulfil, in their order, and the record that they look at. */
export interface Check {
  record: CheckedFields;
  rules: RuleName[];
}
