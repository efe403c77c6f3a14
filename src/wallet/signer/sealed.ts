import type { WalletChainType } from '@/base/chainTypes';
import type {
  CkbTxInput,
  FilecoinMessage,
  SubstrateTxInput,
  TezosTxInput,
  TronTxInput,
  Utxo,
} from '@/native/keyStore/chains/types';
import type { BitcoinExtra, MessageChainType, MessageOf, TransactionFields, TransactionOf } from './requests';

/** Numbers are decimal texts. */
export interface EthereumInput {
  to: string;
  nonce: string;
  value: string;
  data?: string;
  chainId: string;
  type?: number | string;
  gasLimit?: string;
  gasPrice?: string;
  maxFeePerGas?: string;
  maxPriorityFeePerGas?: string;
  accessList: unknown;
}

/** Amounts are in satoshis, for Omni tokens in the token's base units. */
export interface BitcoinInput {
  chainId: string;
  to: string;
  amount: string;
  fee: string;
  outputs: Utxo[];
  internalUsed: number;
  segWit: string;
  protocol: string;
  extra: (Omit<BitcoinExtra, 'propertyId'> & { propertyId?: number }) | null;
}

export interface ForkInput {
  to: string;
  amount: number;
  fee: number;
  unspents: Utxo[];
  changeAddressIndex: number;
  changeAddress: string;
  network?: string;
  segWit: string;
}

export type EosInput = Pick<
  TransactionFields['EOS'],
  'amount' | 'symbol' | 'from' | 'to' | 'transactions' | 'tr' | 'txHex'
> & { chainId: string };

/** What key store and device sign of a transaction. */
export interface TransactionInputs {
  ETHEREUM: EthereumInput;
  BITCOIN: BitcoinInput;
  LITECOIN: ForkInput;
  BITCOINCASH: ForkInput;
  EOS: EosInput;
  /** The account's public key completes the document. */
  COSMOS: Omit<TransactionFields['COSMOS'], 'chainId'> & { chainId: string };
  TRON: TronTxInput;
  NERVOS: CkbTxInput;
  KUSAMA: SubstrateTxInput;
  POLKADOT: SubstrateTxInput;
  FILECOIN: FilecoinMessage;
  TEZOS: TezosTxInput;
}

export interface MessageInputs {
  ETHEREUM: { data: string; isHex?: boolean };
  EOS: { data: string; isHex?: boolean; publicKey: string };
  TRON: { value: string; isHex: boolean; isTronHeader: boolean };
}

/** A proof that a cold device holds the keys of an address is a message whose signer can be read from it. */
export type MessageKind = 'message' | 'typedData' | 'proof';

export type SealedTransactionOf<Chain extends WalletChainType = WalletChainType> = {
  [Type in Chain]: Readonly<{
    kind: 'transaction';
    chainType: Type;
    input: TransactionInputs[Type];
    /** What it was made of; travels with the signature to the chain's sender. */
    request: TransactionOf<Type>;
  }>;
}[Chain];

export type SealedMessageOf<Chain extends MessageChainType = MessageChainType> = {
  [Type in Chain]: Readonly<{
    kind: MessageKind;
    chainType: Type;
    input: MessageInputs[Type];
    request: MessageOf<Type>;
  }>;
}[Chain];

/** Exactly what will be signed: the signer takes nothing else. Only `seal` makes these. */
export type SealedOf<Chain extends WalletChainType = WalletChainType> =
  SealedTransactionOf<Chain> | SealedMessageOf<Extract<Chain, MessageChainType>>;

/** The signature as the chain's sender takes it; its shape is the chain's own. */
export type Signature = unknown;
