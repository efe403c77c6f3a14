import type { WalletChainType } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import type { CosmosFee, CosmosMessage } from '@/chains/cosmos/encoding';
import type { Transaction as NervosTransaction } from '@/chains/nervos/transaction';
import type { EosTransaction } from '@/chains/providers/eosTransactions';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import type { CallPayload, TransferPayload } from '@/chains/substrate/payload';
import type { TezosOperation } from '@/chains/tezos/operations';
import type { CkbTxInput, FilecoinMessage, Utxo } from '@/native/keyStore/chains/types';
import type { NetworkRecord } from '@/store/models/types';

/** Amounts are in base units; numbers may be written in hexadecimal. */
export interface EthereumFields {
  chainId: NetworkRecord['chainId'];
  /** None creates a contract. */
  to?: string;
  value?: Numeric;
  data?: string;
  nonce?: number | string;
  gas?: Numeric;
  gasPrice?: Numeric;
  maxFeePerGas?: Numeric;
  maxPriorityFeePerGas?: Numeric;
  type?: number | string;
  accessList?: unknown;
}

export interface BitcoinExtra {
  opReturn?: string;
  /** Of an Omni token. */
  propertyId?: number | string;
  feeMode?: string;
}

export interface CoinFields {
  to: string;
  amount: Numeric;
  fee: string;
  /** The coins that are spent. */
  outputs: Utxo[];
  /** The place of the change address that was used last. */
  internalUsed: Numeric;
  segWit?: string;
  extra?: BitcoinExtra | null;
}

interface ForkFields extends CoinFields {
  changeAddress: string;
  network?: string;
}

interface EosFields {
  chainId: NetworkRecord['chainId'];
  transactions: { txHex: string; publicKeys: string[] }[];
  /** What is broadcast. */
  tr?: EosTransaction;
  txHex?: string;
  transactionSerialized?: boolean;
  publicKeys?: string[];
  from: string;
  to?: string;
  amount?: Numeric;
  symbol?: string;
}

interface CosmosFields {
  chainId: NetworkRecord['chainId'];
  msgs: CosmosMessage[];
  fee: CosmosFee;
  memo?: string;
  sequence: number | string;
  accountNumber: number | string;
}

interface NervosFields {
  input: CkbTxInput;
  /** What the signed hash is of. */
  inputTx: NervosTransaction;
  to: string;
  amount: Numeric;
  fee: string;
  changeAddress: string;
  network?: string;
}

/**
 * The bytes are those of the payload, as the assembly service has written them. A call's mode has gone into them: from
 * here on that name says what a transaction is for.
 */
type SubstrateFields = (TransferPayload | Omit<CallPayload, 'mode'>) & { input: { rawData: string } };

interface FilecoinFields {
  input: FilecoinMessage & { nonce: number | string };
  /** In whole units. */
  amount?: Numeric;
  fee?: string;
  baseFee?: string;
}

interface TezosFields {
  operationBytes: string;
  input?: TezosOperation[];
  branch?: string;
  protocol?: string;
}

export interface TransactionFields {
  ETHEREUM: EthereumFields;
  BITCOIN: CoinFields & { chainId: NetworkRecord['chainId']; protocol?: string };
  LITECOIN: ForkFields;
  BITCOINCASH: ForkFields;
  EOS: EosFields;
  COSMOS: CosmosFields;
  TRON: { rawTx: TronTransaction };
  NERVOS: NervosFields;
  KUSAMA: SubstrateFields;
  POLKADOT: SubstrateFields;
  FILECOIN: FilecoinFields;
  TEZOS: TezosFields;
}

interface MessageFields {
  /** Of typed data the hash is signed; as JSON they tell what that stands for. */
  ETHEREUM: { data: string; isHex?: boolean; typedData?: string };
  EOS: { data: string; isHex?: boolean; publicKey: string };
  TRON: { data: string; isHex?: boolean; useTronHeader?: boolean };
}

export type MessageChainType = keyof MessageFields;

/** Whose key signs. */
export interface Owner {
  address: string;
  /** Of the key store; a hardware wallet names its device there. */
  fileId?: string;
}

export type TransactionOf<Chain extends WalletChainType = WalletChainType> = {
  [Type in Chain]: Owner & TransactionFields[Type] & { chainType: Type };
}[Chain];

export type MessageOf<Chain extends MessageChainType = MessageChainType> = {
  [Type in Chain]: Owner & MessageFields[Type] & { chainType: Type };
}[Chain];
