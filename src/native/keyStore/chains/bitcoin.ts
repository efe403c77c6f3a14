import { secp256k1 } from '@noble/curves/secp256k1.js';
import { equalBytes, numberToBytesBE } from '@noble/curves/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import { RawTx, Script, Transaction } from '@scure/btc-signer';
import {
  addressToScript,
  type BitcoinLike,
  bitcoinNetwork,
  type KeyScript,
  keyScripts,
} from './bitcoinAddress';
import { fromHex, isHex, toBigint } from './encoding';
import { openSubKeys, type SubKeys } from './subKeys';
import type { Account, BitcoinTxInput, BitcoinTxOutput, KeySource, Utxo } from './types';

const SIGHASH_ALL = 0x01;
const SIGHASH_FORKID = 0x40;
const FINAL_SEQUENCE = 0xffffffff;
/** Receiving addresses looked through for a change address that the caller names. */
const RECEIVING_WINDOW = 20;

interface Coin extends KeyScript {
  utxo: Utxo;
  amount: bigint;
}

interface Output {
  script: Uint8Array;
  amount: bigint;
}

const hash256 = (bytes: Uint8Array) => sha256(sha256(bytes));

/** Finds the script of our key that holds the coin; a coin of someone else's is refused. */
function toCoin(utxo: Utxo, account: Account, keys: SubKeys, compressed: boolean): Coin {
  const script = utxo.scriptPubKey
    ? fromHex(utxo.scriptPubKey, 'invalid_outputs')
    : addressToScript(account.chainType as BitcoinLike, account.network, utxo.address);
  const candidates = keyScripts(keys.publicKey(utxo.derivedPath), account, compressed);
  const own = candidates.find((candidate) => equalBytes(candidate.script, script));
  if (!own) throw new Error('invalid_outputs');
  return { ...own, utxo, amount: toBigint(utxo.amount, 'invalid_outputs') };
}

/** Change stays in the account: at the named address if it is one of its own, else at the named index. */
function changeScript(
  input: BitcoinTxInput,
  account: Account,
  keys: SubKeys,
  isMnemonic: boolean,
): Uint8Array {
  const toScript = (address: string) =>
    addressToScript(account.chainType as BitcoinLike, account.network, address);
  const scriptAt = (derivedPath: string) => {
    const [own] = keyScripts(keys.publicKey(derivedPath), account, true);
    if (!own) throw new Error('invalid_change_address');
    return own.script;
  };
  const main = toScript(account.address);
  const indexed = () => scriptAt(`1/${toBigint(input.changeAddressIndex, 'invalid_change_address')}`);
  if (!input.changeAddress) return isMnemonic ? indexed() : main;

  const named = toScript(input.changeAddress);
  if (equalBytes(named, main)) return main;
  if (isMnemonic) {
    if (equalBytes(named, indexed())) return named;
    for (let index = 0; index < RECEIVING_WINDOW; index += 1) {
      if (equalBytes(named, scriptAt(`0/${index}`))) return named;
    }
  }
  throw new Error('invalid_change_address');
}

const dataOutput = (data: Uint8Array): Output => ({ script: Script.encode(['RETURN', data]), amount: 0n });

/** Omni "simple send", class C. */
function omniOutput(input: BitcoinTxInput): Output {
  const propertyId = toBigint(input.extra?.propertyId, 'invalid_property_id');
  const amount = toBigint(input.amount);
  if (propertyId === 0n || propertyId >= 1n << 32n) throw new Error('invalid_property_id');
  if (amount === 0n || amount >= 1n << 63n) throw new Error('invalid_amount');
  const marker = Uint8Array.of(0x6f, 0x6d, 0x6e, 0x69, 0, 0, 0, 0);
  return dataOutput(concatBytes(marker, numberToBytesBE(propertyId, 4), numberToBytesBE(amount, 8)));
}

/** Omni takes the owner of the first coin as the sender of the tokens. */
function ownerFirst(coins: Coin[], account: Account): Coin[] {
  const owner = addressToScript(account.chainType as BitcoinLike, account.network, account.address);
  const isOwner = (coin: Coin) => equalBytes(coin.script, owner);
  if (!coins.some(isOwner)) throw new Error('invalid_outputs');
  return [...coins.filter(isOwner), ...coins.filter((coin) => !isOwner(coin))];
}

function buildTransaction(coins: Coin[], outputs: Output[]): Transaction {
  const transaction = new Transaction({ allowUnknownOutputs: true });
  for (const { utxo } of coins) {
    const sequence = Number(toBigint(utxo.sequence, 'invalid_outputs')) || FINAL_SEQUENCE;
    transaction.addInput({ txid: utxo.txHash, index: utxo.vout, sequence });
  }
  for (const output of outputs) transaction.addOutput(output);
  return transaction;
}

type RawTransaction = ReturnType<typeof RawTx.decode>;

function legacyHash(raw: RawTransaction, index: number, script: Uint8Array): Uint8Array {
  const inputs = raw.inputs.map((input, position) => ({
    ...input,
    finalScriptSig: position === index ? script : new Uint8Array(),
  }));
  const preimage = RawTx.encode({ ...raw, segwitFlag: false, witnesses: undefined, inputs });
  return hash256(concatBytes(preimage, Uint8Array.of(SIGHASH_ALL, 0, 0, 0)));
}

function signCoins(
  transaction: Transaction,
  coins: Coin[],
  keys: SubKeys,
  chainType: string,
): BitcoinTxOutput {
  const unsigned = RawTx.decode(transaction.unsignedTx);
  const isCash = chainType === 'BITCOINCASH';
  const hashType = isCash ? SIGHASH_ALL | SIGHASH_FORKID : SIGHASH_ALL;
  const signed = coins.map((coin, index) => {
    const { script, redeemScript, publicKey, amount, utxo } = coin;
    // A P2WPKH program is signed as if its key hash stood in a P2PKH script.
    const [plain] = redeemScript ? keyScripts(publicKey, { chainType: 'BITCOINCASH' }, true) : [];
    const hash =
      isCash || plain
        ? transaction.preimageWitnessV0(index, plain?.script ?? script, hashType, amount)
        : legacyHash(unsigned, index, script);
    const privateKey = keys.privateKey(utxo.derivedPath);
    const signature = secp256k1.sign(hash, privateKey, { prehash: false, format: 'der' });
    privateKey.fill(0);
    return [concatBytes(signature, Uint8Array.of(hashType)), publicKey];
  });

  const inputs = unsigned.inputs.map((input, index) => {
    const redeemScript = coins[index]?.redeemScript;
    return { ...input, finalScriptSig: Script.encode(redeemScript ? [redeemScript] : (signed[index] ?? [])) };
  });
  const segwitFlag = coins.some((coin) => coin.redeemScript);
  const witnesses = coins.map((coin, index) => (coin.redeemScript ? (signed[index] ?? []) : []));
  const withoutWitnesses = RawTx.encode({ ...unsigned, segwitFlag: false, witnesses: undefined, inputs });
  return {
    signature: bytesToHex(
      segwitFlag ? RawTx.encode({ ...unsigned, segwitFlag, witnesses, inputs }) : withoutWitnesses,
    ),
    txHash: bytesToHex(hash256(withoutWitnesses).reverse()),
  };
}

const sum = (values: { amount: bigint }[]) => values.reduce((total, { amount }) => total + amount, 0n);

export function signBitcoinTransaction(
  source: KeySource,
  account: Account,
  input: BitcoinTxInput,
): BitcoinTxOutput {
  const chainType = account.chainType as BitcoinLike;
  const isMnemonic = source.kind === 'MNEMONIC';
  const compressed = isMnemonic || source.compressed;
  const isOmni = input.protocol === 'OMNI';
  const { dust } = bitcoinNetwork(chainType, account.network);
  const receiver = addressToScript(chainType, account.network, input.to);
  const fee = toBigint(input.fee, 'invalid_fee');
  const keys = openSubKeys(source, account);
  try {
    const found = input.unspents.map((utxo) => toCoin(utxo, account, keys, compressed));
    const coins = isOmni ? ownerFirst(found, account) : found;
    const payment = { script: receiver, amount: isOmni ? dust : toBigint(input.amount) };
    if (payment.amount === 0n) throw new Error('invalid_amount');

    const change = sum(coins) - payment.amount - fee;
    if (change < 0n) throw new Error('insufficient_balance');
    // Left to the miners it would raise the fee above what the user has seen.
    if (change > 0n && change < dust) throw new Error('change_too_small');
    const changes =
      change > 0n ? [{ script: changeScript(input, account, keys, isMnemonic), amount: change }] : [];

    const opReturn = input.extra?.opReturn;
    if (opReturn && !isHex(opReturn)) throw new Error('invalid_opreturn');
    // The last address that is not the sender's receives the Omni tokens.
    const outputs = isOmni
      ? [...changes, omniOutput(input), payment]
      : [payment, ...(opReturn ? [dataOutput(fromHex(opReturn))] : []), ...changes];
    return signCoins(buildTransaction(coins, outputs), coins, keys, chainType);
  } finally {
    keys.wipe();
  }
}
