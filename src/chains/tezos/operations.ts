/** Every number is a decimal text. */
interface ManagerOperation {
  source: string;
  counter: string;
  fee: string;
  gas_limit: string;
  storage_limit: string;
}

/** Tells the chain an account's public key, before the first thing that the account signs. */
export interface RevealOperation extends ManagerOperation {
  kind: 'reveal';
  public_key: string;
}

export interface TransactionOperation extends ManagerOperation {
  kind: 'transaction';
  /** In mutez. */
  amount: string;
  destination: string;
}

export interface DelegationOperation extends ManagerOperation {
  kind: 'delegation';
  /** Left out to withdraw the delegation. */
  delegate?: string;
}

export type TezosOperation = RevealOperation | TransactionOperation | DelegationOperation;

/** A batch as it is forged: the branch is the hash of a recent block. */
export interface UnsignedOperation {
  branch: string;
  contents: TezosOperation[];
}
