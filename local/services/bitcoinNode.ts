/*
 * Plays a node that takes signed transactions, checks them and moves coins in the shared state.
 * spend leads the way: it decodes the transaction, finds the coins it uses, checks signatures,
 * amounts and fee, and only then changes the state, so a transaction refused by these checks
 * leaves no trace. The height at which a transaction was sent is kept with it, and confirmations
 * are the blocks counted since. The wallet servers read the same coins and transactions.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { ripemd160 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { OutScript, RawTx, Script, Transaction } from '@scure/btc-signer';
import { generateTxHashBySignature } from '@/chains/bitcoin/helpers';
import type { BitcoinLike } from '@/native/keyStore/chains/bitcoinAddress';
import { countBlocks } from './blocks';
import { moveOmni } from './omni';
import { type MakeService, ServiceError } from './service';
import type { Coin, State } from './state';

type Raw = ReturnType<typeof RawTx.decode>;

const FIRST_HEIGHT = 800_000;
const getHeight = () => FIRST_HEIGHT + countBlocks(10_000);

/** Nodes relay no smaller output, and no transaction with less than a satoshi per byte. */
const DUST: Record<BitcoinLike, number> = { BITCOIN: 546, LITECOIN: 5460, BITCOINCASH: 546 };
const SIGHASH_ALL = 0x01;
/**
 * Bitcoin Cash signatures carry both flags, 0x01 | 0x40 = 0x41, the other chains' just 0x01.
 */
const SIGHASH_FORKID = 0x40;

const refuse = (reason: string, code = -26) => new ServiceError(reason, code);
const hash160 = (bytes: Uint8Array) => bytesToHex(ripemd160(sha256(bytes)));
const toScript = (hash: string) => OutScript.encode({ type: 'pkh', hash: hexToBytes(hash) });

/** What old inputs sign: the transaction with the spent script in place of their own. */
function hashLegacy(raw: Raw, index: number, script: Uint8Array): Uint8Array {
  // Each input signs a different text: its own place holds the spent script and the others are
  // empty, so a signature can't be moved to another input.
  const inputs = raw.inputs.map((input, position) => ({
    ...input,
    finalScriptSig: position === index ? script : new Uint8Array(),
  }));
  const bytes = RawTx.encode({ ...raw, segwitFlag: false, witnesses: undefined, inputs });
  // The hash type is appended as four bytes, lowest first, before hashing twice.
  return sha256(sha256(concatBytes(bytes, Uint8Array.of(SIGHASH_ALL, 0, 0, 0))));
}

/** Signature and key of an input, and the hash of the script that they have to fit. */
function readInput(raw: Raw, index: number, { script }: Coin) {
  const parts = Script.decode(raw.inputs[index]?.finalScriptSig ?? new Uint8Array()) as Uint8Array[];
  const spent = OutScript.decode(hexToBytes(script));
  // In hex, a script that pays to a key hash starts with three bytes of opcodes and length, six
  // digits; the next 40 digits are the 20-byte hash.
  if (spent.type !== 'sh') return { signed: parts, hash: script.slice(6, 46), isWitness: false };
  const [redeemScript = new Uint8Array()] = parts;
  // For a script hash, the input holds the redeem script and the witness the signature and key.
  // The redeem script must hash to what the coin names; then its first two bytes, version and
  // length, are cut off to leave the key's hash. One that doesn't fit gives a hash that no key
  // matches.
  const isOwn = hash160(redeemScript) === bytesToHex(spent.hash);
  const hash = isOwn ? bytesToHex(redeemScript.slice(2)) : '';
  return { signed: raw.witnesses?.[index] ?? [], hash, isWitness: true };
}

function checkSignatures(chainType: BitcoinLike, signed: string, raw: Raw, spent: Coin[]): void {
  const transaction = Transaction.fromRaw(hexToBytes(signed), {
    allowUnknownInputs: true,
    allowUnknownOutputs: true,
    disableScriptCheck: true,
  });
  // spent must be in the order of the inputs, since the index picks both the coin and the input
  // that proves it.
  spent.forEach((coin, index) => {
    const { signed: proof, hash, isWitness } = readInput(raw, index, coin);
    const [signature = new Uint8Array(), publicKey = new Uint8Array()] = proof;
    const failure = (reason: string) => refuse(`mandatory-script-verify-flag-failed (${reason})`);
    if (hash160(publicKey) !== hash) throw failure('Script failed an OP_EQUALVERIFY operation');

    const isFork = chainType === 'BITCOINCASH';
    const hashType = isFork ? SIGHASH_ALL | SIGHASH_FORKID : SIGHASH_ALL;
    // The last byte of a signature is its hash type, which is why it is cut off again before
    // verifying.
    if (isFork && signature.at(-1) !== hashType) throw failure('Signature must use SIGHASH_FORKID');
    // Witness and Bitcoin Cash signatures also cover the coin's amount, so a wallet that signed
    // with a wrong amount fails here; the legacy hash doesn't contain it.
    const message =
      isFork || isWitness
        ? transaction.preimageWitnessV0(index, toScript(hash), hashType, BigInt(coin.amount))
        : hashLegacy(raw, index, toScript(hash));
    // The message is already a hash, so the library must not hash it once more.
    if (!secp256k1.verify(signature.slice(0, -1), message, publicKey, { prehash: false, format: 'der' })) {
      throw failure('Signature must be zero for failed CHECK(MULTI)SIG operation');
    }
  });
}

/**
 * Bytes outside the witness count four times, those of the witness once, and the sum is divided by
 * four. With 134 bytes without and 215 with the witness, that is (402 + 215) / 4, rounded up to
 * 155; without a witness it is the plain size.
 */
const getVirtualSize = (raw: Raw, size: number) =>
  Math.ceil((3 * RawTx.encode({ ...raw, segwitFlag: false, witnesses: undefined }).length + size) / 4);

function checkAmounts(chainType: BitcoinLike, { outputs }: Raw, spent: Coin[], size: number): void {
  const paid = spent.reduce((total, { amount }) => total + amount, 0);
  const kept = outputs.reduce((total, { amount }) => total + Number(amount), 0);
  if (kept > paid) {
    throw refuse(`bad-txns-in-belowout, value in (${paid / 1e8}) < value out (${kept / 1e8})`);
  }
  // Data outputs, whose script starts with RETURN, may hold any amount, even 0.
  const isDust = ({ amount, script }: Raw['outputs'][number]) =>
    Number(amount) < DUST[chainType] && Script.decode(script)[0] !== 'RETURN';
  if (outputs.some(isDust)) throw refuse('dust');
  // What the outputs leave over is the fee: a size of 226 needs at least 226 satoshis.
  if (paid - kept < size) throw refuse(`min relay fee not met, ${paid - kept} < ${size}`);
}

function decode(signed: string): Raw {
  try {
    return RawTx.decode(hexToBytes(signed));
  } catch {
    throw refuse('TX decode failed. Make sure the tx has at least one input.', -22);
  }
}

function spend(state: State, chainType: BitcoinLike, signed: string): string {
  const { coins, sent, txs } = state.bitcoin;
  const raw = decode(signed);
  const spent = raw.inputs.map(({ txid, index }) => {
    // Spent coins leave the list, so a coin that never existed and one already spent, also by
    // sending the same transaction twice, get the same refusal.
    const coin = coins.find(
      (one) => one.chainType === chainType && one.txHash === bytesToHex(txid) && one.vout === index,
    );
    if (!coin) throw refuse('bad-txns-inputs-missingorspent', -25);
    return coin;
  });
  checkSignatures(chainType, signed, raw, spent);
  checkAmounts(chainType, raw, spent, getVirtualSize(raw, signed.length / 2));

  const txHash = generateTxHashBySignature(signed);
  const made = raw.outputs.map(
    ({ script, amount }, vout): Coin => ({
      chainType,
      txHash,
      vout,
      amount: Number(amount),
      script: bytesToHex(script),
    }),
  );
  const left = coins.filter((coin) => !spent.includes(coin));
  // Replaces the content and keeps the array, because the state holds this very one. Outputs of 0
  // can't be spent later and are left out, though the history below records them.
  coins.splice(0, coins.length, ...left, ...made.filter(({ amount }) => amount > 0));
  sent.set(txHash, getHeight());
  state.bitcoin.raw.set(txHash, signed);
  txs.push({
    txHash,
    inputs: spent,
    outputs: made,
    timestamp: Math.floor(Date.now() / 1000),
    blockNumber: getHeight(),
  });
  moveOmni(state, txHash, spent, made);
  return txHash;
}

/** A node of the Bitcoin family. That of Bitcoin also knows the tokens that live on it. */
export const bitcoinNode =
  (chainType: BitcoinLike): MakeService =>
  ({ state }) => {
    const countConfirmations = (txid: string) => {
      const height = state.bitcoin.sent.get(txid);
      if (height === undefined) throw refuse('No such mempool or blockchain transaction.', -5);
      return getHeight() - height;
    };
    return {
      methods: {
        getblockcount: getHeight,
        sendrawtransaction: (signed: string) => spend(state, chainType, signed),
        getrawtransaction(txid: string) {
          const hex = state.bitcoin.raw.get(txid);
          // A transaction that has its raw form but no height was never sent through this node; it
          // counts as confirmed since block 0. One that is wholly unknown is refused by
          // countConfirmations.
          const isGiven = hex && !state.bitcoin.sent.has(txid);
          return { txid, hex, confirmations: isGiven ? getHeight() : countConfirmations(txid) };
        },
        omni_getproperty(propertyid: number) {
          const token = state.omni.tokens.find((one) => one.propertyId === propertyid);
          if (!token) throw refuse('Property identifier does not exist', -8);
          return { propertyid, name: token.symbol, divisible: token.decimal > 0 };
        },
        omni_gettransaction(txid: string) {
          const valid = state.omni.sent.get(txid);
          // Compares with undefined and not for truth, so a transfer recorded as invalid is still
          // answered.
          if (valid === undefined) throw refuse('Not a Master Protocol transaction', -5);
          return { txid, valid, confirmations: countConfirmations(txid) };
        },
      },
    };
  };
