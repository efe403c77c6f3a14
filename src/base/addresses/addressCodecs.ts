import { blake2b } from '@noble/hashes/blake2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base32nopad, base58 } from '@scure/base';

const isEqual = (a: Uint8Array, b: Uint8Array) =>
  a.length === b.length && a.every((byte, i) => byte === b[i]);

const SS58_MAX_LENGTH = 50;

/** The public key inside an SS58 address of any network; throws when the text is none. */
export function decodeSS58(address: string): Uint8Array {
  if (address.length > SS58_MAX_LENGTH) throw new Error('Not an SS58 address');
  const bytes = base58.decode(address);
  const prefixLength = (bytes[0] ?? 0) < 64 ? 1 : 2;
  const body = bytes.slice(0, -2);
  const checksum = blake2b(concatBytes(utf8ToBytes('SS58PRE'), body), { dkLen: 64 }).slice(0, 2);
  const publicKey = body.slice(prefixLength);
  if ((bytes[0] ?? 0) >= 128 || publicKey.length !== 32 || !isEqual(checksum, bytes.slice(-2))) {
    throw new Error('Not an SS58 address');
  }
  return publicKey;
}

const filecoinPayloadLength: Record<string, number> = { 1: 20, 2: 20, 3: 48 };
const MAX_ACTOR_ID = 0x8000000000000000n;

function uleb128(value: bigint): number[] {
  const low = Number(value & 127n);
  const rest = value >> 7n;
  return rest === 0n ? [low] : [low | 128, ...uleb128(rest)];
}

/** The payload in base32 is followed by a checksum over the protocol and all that stands before it. */
function verifyFilecoinPayload(header: number[], text: string, fits: (length: number) => boolean): boolean {
  const bytes = base32nopad.decode(text.toUpperCase());
  const payload = bytes.slice(0, -4);
  const checksum = blake2b(concatBytes(new Uint8Array(header), payload), { dkLen: 4 });
  return fits(payload.length) && isEqual(checksum, bytes.slice(-4));
}

/** Ids ("f01234"), key and actor addresses ("f1", "f2", "f3") and delegated ones ("f410f..."). */
export function isFilecoinFormat(address: string): boolean {
  const id = address.match(/^[ft]0(0|[1-9]\d*)$/)?.[1];
  if (id) return id.length < 20 && BigInt(id) < MAX_ACTOR_ID;

  const [, protocol = '', payload = ''] = address.match(/^[ft]([123])([a-z2-7]+)$/) ?? [];
  if (payload) {
    const length = filecoinPayloadLength[protocol];
    return verifyFilecoinPayload([Number(protocol)], payload, (actual) => actual === length);
  }

  const [, manager, subaddress = ''] = address.match(/^[ft]4(0|[1-9]\d{0,18})f([a-z2-7]+)$/) ?? [];
  if (!manager) return false;
  return verifyFilecoinPayload([4, ...uleb128(BigInt(manager))], subaddress, (length) => length <= 54);
}
