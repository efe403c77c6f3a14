import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync, validateMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { RawTx, Script } from '@scure/btc-signer';
import { computeAddress } from 'ethers/transaction';
import { type Numeric, toBN } from '@/base/math';
import { fromHex } from '@/native/keyStore/chains/encoding';

const DECIMALS = 8;
const ETHEREUM_PATH = "m/44'/60'/0'/0/0";

/** What a coin of the oldest kind adds to the transaction that spends it, in bytes. */
export const COIN_SIZE = 148;
/** In bytes, for inputs and outputs of the oldest kind. */
export const getEstimateTxSize = (inputs: number, outputs = 2) => COIN_SIZE * inputs + 34 * outputs + 10;

const USUAL_SCRIPT = 25;
/** Of an output, beside its script: the amount and the script's length. */
const OUTPUT_HEAD = 9;

/** What a receiver with a longer script than the usual one adds to a transaction, and data that go along, in bytes. */
export function getOutputSize(receiver: Uint8Array, data = ''): number {
  const longer = Math.max(0, receiver.length - USUAL_SCRIPT);
  return data ? longer + OUTPUT_HEAD + Script.encode(['RETURN', fromHex(data)]).length : longer;
}

export const satoshisToBitcoin = (satoshis: Numeric) => toBN(satoshis).shiftedBy(-DECIMALS);
export const bitcoinToSatoshis = (bitcoins: Numeric) => toBN(bitcoins).shiftedBy(DECIMALS);

type Transaction = ReturnType<typeof RawTx.decode>;

/** The transaction's id, which leaves out its witnesses. */
export function hashTransaction(transaction: Transaction): string {
  const withoutWitnesses = RawTx.encode({ ...transaction, segwitFlag: false, witnesses: undefined });
  return bytesToHex(sha256(sha256(withoutWitnesses)).reverse());
}

export const generateTxHashBySignature = (signedTx: string): string =>
  hashTransaction(RawTx.decode(hexToBytes(signedTx)));

/** The first Ethereum address of a mnemonic. */
export function mnemonic2Address(mnemonic: string): string {
  if (!validateMnemonic(mnemonic, wordlist)) throw new Error('mnemonic_word_invalid');
  const { publicKey } = HDKey.fromMasterSeed(mnemonicToSeedSync(mnemonic)).derive(ETHEREUM_PATH);
  return computeAddress(`0x${bytesToHex(publicKey ?? new Uint8Array())}`).toLowerCase();
}
