import type { ChainType } from '@/base/chainTypes';

export type Curve = 'SECP256k1' | 'ED25519' | 'SR25519' | 'BLS';

/** A whole number in any of the forms that callers and protobuf decoders hand over. */
export type Integer = bigint | number | string | { toString(): string };

/** A phrase with the two seeds that grow out of it, so that nobody has to stretch it twice. */
export interface MnemonicSource {
  kind: 'MNEMONIC';
  mnemonic: string;
  /** BIP-39 seed, 64 bytes. */
  seed: Uint8Array;
  /** Seed of the Substrate chains, 32 bytes. */
  substrateSeed: Uint8Array;
}

export interface PrivateKeySource {
  kind: 'PRIVATE_KEY';
  curve: Curve;
  /** 32 bytes; 64 (key and nonce) for SR25519. */
  privateKey: Uint8Array;
  /** False for a wallet-import-format key whose addresses use the uncompressed public key. */
  compressed: boolean;
}

/** The secret of one store in clear. Hold it for the length of one call, then `wipe` it. */
export type KeySource = MnemonicSource | PrivateKeySource;

/** What to derive: the fields of a derivation request. */
export interface AccountSpec {
  chainType: ChainType;
  /** Empty or absent: the chain's root key (Substrate), or the key itself (private-key stores). */
  path?: string;
  /** "TESTNET" selects test-network addresses; anything else is the main network. */
  network?: string;
  /** "P2WPKH" selects P2SH-P2WPKH addresses for Bitcoin and Litecoin. */
  segWit?: string;
  chainId?: string;
  curve?: string;
}

export type EosDerivedMode = 'PATH_DIRECTLY' | 'IMPORTED';

/** Everything open about one account. The store keeps it and hands it back for signing. */
export interface Account {
  chainType: ChainType;
  /** Empty for EOS: the account name comes from its chain. */
  address: string;
  path: string;
  network: string;
  segWit: string;
  chainId: string;
  curve: Curve;
  /** In the chain's own text form: "EOS...", "edpk...", else hex (compressed, without prefix). */
  publicKey: string;
  /** Account-level extended public key, in clear; only for Bitcoin-like chains and Nervos on a phrase. */
  xpub?: string;
  /** EOS only. */
  publicKeys?: { publicKey: string; derivedMode: EosDerivedMode }[];
}

export interface SubAddress {
  address: string;
  /** Counted from the account level, such as "0/3". */
  derivedPath: string;
  type: 'EXTERNAL' | 'INTERNAL';
}

export interface Utxo {
  txHash: string;
  vout: number;
  amount: Integer;
  address: string;
  scriptPubKey?: string;
  derivedPath?: string;
  sequence?: Integer;
}

export interface BitcoinTxInput {
  to: string;
  /** Satoshis; for Omni the token's smallest unit. */
  amount: Integer;
  unspents: Utxo[];
  fee: Integer;
  changeAddressIndex: number;
  changeAddress?: string;
  network?: string;
  segWit?: string;
  protocol?: string;
  extra?: { opReturn?: string; propertyId?: number | string; feeMode?: string } | null;
}

export interface BitcoinTxOutput {
  /** The signed raw transaction, hex. */
  signature: string;
  txHash: string;
}

export interface EthereumTxInput {
  /** Empty: contract creation. */
  to?: string | null;
  nonce?: Integer;
  gasLimit?: Integer;
  gasPrice?: Integer;
  value?: Integer;
  data?: string | null;
  chainId: Integer;
  type?: Integer | null;
  maxFeePerGas?: Integer;
  maxPriorityFeePerGas?: Integer;
  accessList?: unknown;
}

export interface EthereumTxOutput {
  /** The signed raw transaction, hex with "0x". */
  sign: string;
  hash: string;
}

export interface EosTxInput {
  /** Hex id of the chain. */
  chainId: string;
  transactions: { txHex: string; publicKeys: string[] }[];
}

export type EosTxOutput = { signs: string[]; hash: string }[];

export interface CosmosTxInput {
  /** Hex of the sign document's bytes. */
  data: string;
}

export interface CosmosTxOutput {
  /** Base64 of the 64-byte signature. */
  sign: string;
}

export interface TronTxInput {
  rawData: string;
}

export interface TronTxOutput {
  signatures: string[];
}

export interface CkbOutPoint {
  txHash: string;
  index: number;
}

export interface CkbScript {
  args: string;
  codeHash: string;
  hashType: string;
}

export interface CkbWitness {
  lock?: string;
  inputType?: string;
  outputType?: string;
}

export interface CkbTxInput {
  inputs: { previousOutput?: CkbOutPoint | null; since?: string }[];
  witnesses: CkbWitness[];
  cachedCells: {
    capacity?: Integer;
    lock?: CkbScript | null;
    /** Of a cell that holds more than coins. */
    type?: CkbScript | null;
    outPoint?: CkbOutPoint | null;
    derivedPath?: string;
  }[];
  txHash: string;
}

export interface CkbTxOutput {
  txHash: string;
  witnesses: string[];
}

export interface SubstrateTxInput {
  rawData: string;
}

export interface SubstrateTxOutput {
  signature: string;
}

export interface FilecoinMessage {
  to: string;
  from: string;
  nonce: Integer;
  value: string;
  gasLimit: Integer;
  gasFeeCap: string;
  gasPremium: string;
  method: Integer;
  /** Base64. */
  params: string;
}

export interface FilecoinTxOutput {
  cid: string;
  message: FilecoinMessage;
  /** Type 1 is secp256k1, 2 is BLS; `data` in base64. */
  signature: { type: number; data: string };
}

export interface TezosTxInput {
  rawData: string;
}

export interface TezosTxOutput {
  signature: string;
  edsig: string;
  sbytes: string;
}

export interface TxInputs {
  BITCOIN: BitcoinTxInput;
  LITECOIN: BitcoinTxInput;
  BITCOINCASH: BitcoinTxInput;
  ETHEREUM: EthereumTxInput;
  EOS: EosTxInput;
  COSMOS: CosmosTxInput;
  TRON: TronTxInput;
  NERVOS: CkbTxInput;
  KUSAMA: SubstrateTxInput;
  POLKADOT: SubstrateTxInput;
  FILECOIN: FilecoinMessage;
  TEZOS: TezosTxInput;
}

export interface TxOutputs {
  BITCOIN: BitcoinTxOutput;
  LITECOIN: BitcoinTxOutput;
  BITCOINCASH: BitcoinTxOutput;
  ETHEREUM: EthereumTxOutput;
  EOS: EosTxOutput;
  COSMOS: CosmosTxOutput;
  TRON: TronTxOutput;
  NERVOS: CkbTxOutput;
  KUSAMA: SubstrateTxOutput;
  POLKADOT: SubstrateTxOutput;
  FILECOIN: FilecoinTxOutput;
  TEZOS: TezosTxOutput;
}

export type SigningChainType = keyof TxInputs;

export interface EthereumMessageInput {
  /**
   * "personal": text, or "0x" and hex digits (also plain hex digits with `isHex`) as bytes, signed with the
   * personal-message prefix. "typed": a 32-byte hash in hex is signed as it stands, EIP-712 JSON is hashed first.
   */
  kind: 'personal' | 'typed';
  data: string;
  isHex?: boolean;
}

export interface EosMessageInput {
  data: string;
  /** `data` is already the SHA-256 digest in hex. */
  isHex?: boolean;
  publicKey: string;
}

export interface TronMessageInput {
  value: string;
  isHex?: boolean;
  isTronHeader?: boolean;
}

export interface MessageInputs {
  ETHEREUM: EthereumMessageInput;
  EOS: EosMessageInput;
  TRON: TronMessageInput;
}

/** The key of one account in clear. */
export interface ChainKey {
  curve: Curve;
  privateKey: Uint8Array;
}
