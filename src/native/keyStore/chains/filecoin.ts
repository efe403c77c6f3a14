/*
 * Makes Filecoin addresses and signs Filecoin messages. A message is encoded field by field as a
 * CBOR list, hashed into a content id, and that id is what gets signed, in a different way for
 * each curve. Addresses travel as text in the input but as bytes in the encoding, so
 * `addressBytes` both checks and converts them. The result carries the message unchanged next to
 * its id and signature.
 */
import { equalBytes, numberToBytesBE } from '@noble/curves/utils.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { base32nopad, base64 } from '@scure/base';
import { isTestnet } from './bitcoinAddress';
import { signBls } from './bls';
import { orFail, toBigint } from './encoding';
import { signHash, uncompressed } from './secp256k1';
import type { Account, ChainKey, Curve, FilecoinMessage, FilecoinTxOutput } from './types';

const SIGNATURE_TYPES = { SECP256k1: 1, BLS: 2 };
/** Version 1, DAG-CBOR, BLAKE2b-256 of 32 bytes. */
const CID_PREFIX = Uint8Array.of(0x01, 0x71, 0xa0, 0xe4, 0x02, 0x20);
const ID_PROTOCOL = 0;
const DELEGATED_PROTOCOL = 4;

const checksum = (address: Uint8Array) => blake2b(address, { dkLen: 4 });
const base32 = (bytes: Uint8Array) => base32nopad.encode(bytes).toLowerCase();

export function filecoinAddress(publicKey: Uint8Array, curve: Curve, network?: string): string {
  const isBls = curve === 'BLS';
  const protocol = isBls ? 3 : 1;
  const payload = isBls ? publicKey : blake2b(uncompressed(publicKey), { dkLen: 20 });
  // The protocol number goes into the checksum as a byte, but appears in the text as a plain digit
  // ahead of the base32 part.
  const body = concatBytes(payload, checksum(Uint8Array.of(protocol, ...payload)));
  return `${isTestnet(network) ? 't' : 'f'}${protocol}${base32(body)}`;
}

function varint(value: bigint): Uint8Array {
  const bytes: number[] = [];
  // Seven bits at a time, lowest first, with the top bit set on all but the last byte: 300 gives
  // ac 02, and 0 gives a single 00.
  for (let rest = value; ; rest >>= 7n) {
    const isLast = rest < 0x80n;
    bytes.push(Number(rest & 0x7fn) | (isLast ? 0 : 0x80));
    if (isLast) return Uint8Array.from(bytes);
  }
}

function addressBytes(address: string): Uint8Array {
  return orFail('invalid_address', () => {
    // The network letter is checked but not kept, so the "f" and "t" forms of one address give
    // equal bytes.
    const [, protocolText = '', rest = ''] = /^[ft]([0-4])([a-z\d]+)$/.exec(address) ?? [];
    const protocol = Number(protocolText);
    if (!rest || !protocolText) throw new Error();
    // An id address is just a decimal number and has no checksum to compare; letters make `BigInt`
    // throw.
    if (protocol === ID_PROTOCOL) return concatBytes(Uint8Array.of(protocol), varint(BigInt(rest)));
    const isDelegated = protocol === DELEGATED_PROTOCOL;
    // A delegated address writes its namespace in decimal, then "f", then the base32 part. For the
    // others -1 makes the slice below start at 0.
    const divider = isDelegated ? rest.indexOf('f') : -1;
    const body = base32nopad.decode(rest.slice(divider + 1).toUpperCase());
    const namespace = isDelegated ? varint(BigInt(rest.slice(0, divider))) : new Uint8Array();
    const bytes = concatBytes(Uint8Array.of(protocol), namespace, body.slice(0, -4));
    if (!equalBytes(checksum(bytes), body.slice(-4))) throw new Error();
    return bytes;
  });
}

function cborHead(type: number, value: bigint): Uint8Array {
  const major = type << 5;
  if (value < 24n) return Uint8Array.of(major | Number(value));
  // Picks the smallest of 1, 2, 4 or 8 bytes that holds the value. For 300 with type 0 the index
  // is 1, which gives 19 01 2c. Values from 2^64 on fit none and are refused.
  const width = [1, 2, 4, 8].findIndex((length) => value < 1n << BigInt(8 * length));
  if (width < 0) throw new Error('invalid_transaction');
  return Uint8Array.of(major | (24 + width), ...numberToBytesBE(value, 1 << width));
}

const cborUint = (value: bigint) => cborHead(0, value);
const cborBytes = (bytes: Uint8Array) => concatBytes(cborHead(2, BigInt(bytes.length)), bytes);
const cborList = (...items: Uint8Array[]) => concatBytes(cborHead(4, BigInt(items.length)), ...items);

/** Token amounts: a sign byte and the magnitude, nothing for zero. */
function cborAmount(value: bigint): Uint8Array {
  // Rounds up to whole bytes: 256 is "100" in hex, so it takes 2 bytes and is written as 43 00 01
  // 00, length and sign byte included.
  const length = Math.ceil(value.toString(16).length / 2);
  return cborBytes(value === 0n ? new Uint8Array() : Uint8Array.of(0, ...numberToBytesBE(value, length)));
}

/**
 * The list has no field names, so the order alone gives each value its meaning; moving one changes
 * the id and the signature.
 */
const encodeMessage = (message: FilecoinMessage): Uint8Array =>
  cborList(
    cborUint(0n),
    cborBytes(addressBytes(message.to)),
    cborBytes(addressBytes(message.from)),
    cborUint(toBigint(message.nonce, 'invalid_nonce')),
    cborAmount(toBigint(message.value)),
    cborUint(toBigint(message.gasLimit, 'invalid_gas')),
    cborAmount(toBigint(message.gasFeeCap, 'invalid_fee')),
    cborAmount(toBigint(message.gasPremium, 'invalid_fee')),
    cborUint(toBigint(message.method, 'invalid_transaction')),
    cborBytes(orFail('invalid_transaction', () => base64.decode(message.params || ''))),
  );

const toCid = (block: Uint8Array) => concatBytes(CID_PREFIX, blake2b(block, { dkLen: 32 }));

/** The id under which the nodes find the message: with its signature for secp256k1, without for BLS. */
export function signFilecoinMessage(
  { curve, privateKey }: ChainKey,
  account: Account,
  message: FilecoinMessage,
): FilecoinTxOutput {
  // Compares bytes rather than text, so that the network letter does not matter, and refuses a
  // foreign sender before anything is signed.
  if (!equalBytes(addressBytes(message.from), addressBytes(account.address)))
    throw new Error('invalid_address');
  const block = encodeMessage(message);
  const messageCid = toCid(block);
  const isBls = curve === 'BLS';
  const type = SIGNATURE_TYPES[isBls ? 'BLS' : 'SECP256k1'];
  let signature: Uint8Array;
  if (isBls) {
    signature = signBls(messageCid, privateKey);
  } else {
    // The id is 38 bytes long with its prefix, so it is hashed once more to the 32 bytes that
    // secp256k1 signs.
    const { compact, recovery } = signHash(blake2b(messageCid, { dkLen: 32 }), privateKey);
    signature = Uint8Array.of(...compact, recovery);
  }
  // `block` is already CBOR and goes in as it is; wrapping it as a byte string would change the
  // id.
  const signedBlock = cborList(block, cborBytes(Uint8Array.of(type, ...signature)));
  // The leading "b" of the id marks lower-case base32 without padding.
  return {
    cid: `b${base32(isBls ? messageCid : toCid(signedBlock))}`,
    message,
    signature: { type, data: base64.encode(signature) },
  };
}
