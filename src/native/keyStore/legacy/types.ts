import type { ChainType } from '@/base/chainTypes';
import type {
  CosmosTxInput,
  CosmosTxOutput,
  EosDerivedMode,
  EosTxInput,
  EosTxOutput,
  EthereumTxInput,
  EthereumTxOutput,
  Integer,
  SubAddress,
  Utxo,
} from '@/native/keyStore/chains/types';
import type { Credentials } from '../vault/vault';

/** An account as the app takes it into a wallet record. */
export interface WalletAnswer {
  /** The key-store id. */
  id: string;
  chainType: ChainType;
  /** For EOS the account name, empty until one is chosen. */
  address: string;
  source: string;
  createdAt: number;
  path: string;
  network: string;
  segWit: string;
  encXPub?: string;
  externalAddress?: SubAddress;
  publicKeys?: { publicKey: string; derivedMode: EosDerivedMode }[];
}

export interface IdentityRequest {
  name: string;
  password: string;
  passwordHint: string;
  network: string;
  source: string;
  segWit: string;
}

export interface IdentityAnswer {
  identifier: string;
  ipfsId: string;
  wallets: WalletAnswer[];
}

export interface IdentityPassword {
  identifier: string;
  password: string;
}

export interface WalletPassword {
  id: string;
  password: string;
}

export interface ImportRequest {
  name: string;
  chainType: string;
  network?: string;
  password: string;
  passwordHint?: string;
  source: string;
  overwrite: boolean;
  segWit?: string;
  /** EOS: the account that the keys are for. */
  accountName?: string;
}

export interface MnemonicRequest {
  chainType: string;
  network: string;
  mnemonic: string;
  path: string;
  segWit?: string;
}

export interface PrivateKeyRequest {
  chainType: string;
  network: string;
  privateKey: string;
  segWit?: string;
}

export interface PrivateKeyImport extends ImportRequest {
  privateKey?: string;
  /** EOS: the keys of the account's permissions. */
  privateKeys?: string[];
  permissions?: { permission: string; publicKey?: string }[];
}

export interface KeystoreRequest {
  chainType: string;
  keystore: string;
  password: string;
}

export interface SigningRequest extends Credentials {
  id: string;
}

export interface MessageRequest extends SigningRequest {
  data: string;
  isHex?: boolean;
}

export interface BitcoinRequest {
  to: string;
  amount: Integer;
  fee: Integer;
  outputs: Utxo[];
  /** Index of the change address used last. */
  internalUsed: Integer;
  changeAddress?: string;
  segWit?: string;
  protocol?: string;
  extra?: { opReturn?: string; propertyId?: number | string; feeMode?: string } | null;
}

/** What is signed on each chain of this bridge. */
export interface TransactionInputs {
  ETHEREUM: EthereumTxInput;
  BITCOIN: BitcoinRequest;
  EOS: EosTxInput;
  COSMOS: CosmosTxInput;
}

/** Bitcoin gives the raw transaction in hex, as Ethereum does. */
export interface TransactionAnswers {
  ETHEREUM: EthereumTxOutput;
  BITCOIN: { sign: string; hash: string };
  EOS: EosTxOutput;
  COSMOS: CosmosTxOutput;
}

export type SigningChain = keyof TransactionInputs;

export type TransactionRequest<Chain extends SigningChain = SigningChain> = SigningRequest &
  TransactionInputs[Chain] & { chainType?: Chain };

export interface EosKeyPair {
  publicKey: string;
  privateKey: string;
}
