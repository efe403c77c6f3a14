/*
 * Derives zkSync keys from a seed, hashes public keys and makes Schnorr signatures over the curve
 * defined below. A private key travels as big-endian hex and is range-checked before each use,
 * while packed points and the scalar S are little-endian. Signing pads and hashes the message,
 * derives a nonce from key and digest, and binds both points and the digest into the challenge.
 */
import { edwards } from '@noble/curves/abstract/edwards.js';
import { mod } from '@noble/curves/abstract/modular.js';
import { bytesToNumberBE, numberToBytesBE, numberToBytesLE } from '@noble/curves/utils.js';
import { sha256, sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { fromHex } from './encoding';
import { FIELD, packBits, rescue } from './rescue';

/** The embedded curve of BN254 with the generator that zkSync signs with. */
const Point = edwards({
  p: FIELD,
  n: 2736030358979909402780800718157159386076813972158567259200215660948447373041n,
  h: 8n,
  a: FIELD - 1n,
  d: 12181644023421730124874158521699555681764249180949974110617291017600649128846n,
  Gx: 21237458262955047976410108958495203094252581401952870797780751629344472264183n,
  Gy: 2544379904535866821506503524998632645451772693132171985463128613946158519479n,
});
// Small tables, since there are few signatures.
Point.BASE.precompute(4);
const ORDER = Point.Fn.ORDER;

const SHORTEST_SEED = 32;
const LONGEST_MESSAGE = 92;
/**
 * Masks the low 125 bits. Two such halves make a challenge below 2 ** 250, which is less than the
 * group's order.
 */
const CHALLENGE_HALF = (1n << 125n) - 1n;

const toLittleEndian = (value: bigint) => numberToBytesLE(value, 32);

/**
 * Accepts scalars from 1 to ORDER - 1; zero has no usable public key.
 */
function readPrivateKey(privateKey: string): bigint {
  const scalar = bytesToNumberBE(fromHex(privateKey, 'invalid_private_key'));
  if (scalar === 0n || scalar >= ORDER) throw new Error('invalid_private_key');
  return scalar;
}

function packPoint({ x, y }: { x: bigint; y: bigint }): Uint8Array {
  // A coordinate is below 2 ** 254, so bit 255 is free to carry the parity of x. With y it is
  // enough to recover the point.
  return toLittleEndian(y | ((x & 1n) << 255n));
}

/** All arguments and results are hex without prefix. */
export function zksyncPrivateKeyFromSeed(seed: string): string {
  const bytes = fromHex(seed, 'invalid_seed');
  if (bytes.length < SHORTEST_SEED) throw new Error('invalid_seed');
  let candidate = sha256(sha256(bytes));
  // Hashing again, instead of reducing by the order, keeps keys evenly spread. The order is near 2
  // ** 251, so about one candidate in 42 fits.
  while (bytesToNumberBE(candidate) >= ORDER) candidate = sha256(candidate);
  return bytesToHex(candidate);
}

export function zksyncPrivateKeyToPubkeyHash(privateKey: string): string {
  const { x, y } = Point.BASE.multiply(readPrivateKey(privateKey)).toAffine();
  const [digest] = rescue([x, y]);
  return bytesToHex(numberToBytesBE(digest, 32).slice(-20));
}

/** The packed public key, then a Schnorr signature: the packed point R and the scalar S. */
export function zksyncSignMusig(privateKey: string, message: string): string {
  const bytes = fromHex(message, 'invalid_toSignData');
  if (bytes.length > LONGEST_MESSAGE) throw new Error('invalid_toSignData');
  const secret = readPrivateKey(privateKey);
  // Zeros at the end bring each message to 92 bytes, so the hash gets input of a fixed size.
  const padded = new Uint8Array(LONGEST_MESSAGE);
  padded.set(bytes);
  const digest = toLittleEndian(rescue(packBits(padded))[0]);

  // The nonce depends on the secret and the digest alone: signing the same message again gives the
  // same signature. One nonce under two different challenges would reveal the private key.
  const nonceSeed = concatBytes(utf8ToBytes('zksync musig nonce'), numberToBytesBE(secret, 32), digest);
  // Reducing 512 bits by an order of about 251 leaves no noticeable bias.
  const nonce = mod(bytesToNumberBE(sha512(nonceSeed)), ORDER);
  nonceSeed.fill(0);
  const publicKey = Point.BASE.multiply(secret).toAffine();
  const commitment = Point.BASE.multiply(nonce).toAffine();
  const [low, high] = rescue(
    packBits(concatBytes(toLittleEndian(publicKey.x), toLittleEndian(commitment.x), digest)),
  );
  // The low half fills bits 0 to 124, the high half bits 125 to 249.
  const challenge = (low & CHALLENGE_HALF) | ((high & CHALLENGE_HALF) << 125n);
  // A verifier checks that S times the generator equals R plus the challenge times the public key.
  const response = mod(nonce + challenge * secret, ORDER);
  return bytesToHex(concatBytes(packPoint(publicKey), packPoint(commitment), toLittleEndian(response)));
}
