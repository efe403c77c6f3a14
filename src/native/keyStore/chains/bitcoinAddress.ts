import { bech32 } from '@scure/base';
import { Address, OutScript } from '@scure/btc-signer';
import { base58check, hash160, orFail } from './encoding';
import { uncompressed } from './secp256k1';
import type { AccountSpec } from './types';

export type BitcoinLike = 'BITCOIN' | 'LITECOIN' | 'BITCOINCASH';

interface Network {
  pubKeyHash: number;
  /** The first one is written, all are read. */
  scriptHash: number[];
  wif: number;
  /** Of SegWit addresses, or of Bitcoin Cash's own format. */
  prefix: string;
  /** The nodes relay no smaller output. */
  dust: bigint;
}

const networks: Record<BitcoinLike, { main: Network; test: Network }> = {
  BITCOIN: {
    main: { pubKeyHash: 0x00, scriptHash: [0x05], wif: 0x80, prefix: 'bc', dust: 546n },
    test: { pubKeyHash: 0x6f, scriptHash: [0xc4], wif: 0xef, prefix: 'tb', dust: 546n },
  },
  LITECOIN: {
    main: { pubKeyHash: 0x30, scriptHash: [0x32, 0x05], wif: 0xb0, prefix: 'ltc', dust: 5460n },
    test: { pubKeyHash: 0x6f, scriptHash: [0x3a, 0xc4], wif: 0xef, prefix: 'tltc', dust: 5460n },
  },
  BITCOINCASH: {
    main: { pubKeyHash: 0x00, scriptHash: [0x05], wif: 0x80, prefix: 'bitcoincash', dust: 546n },
    test: { pubKeyHash: 0x6f, scriptHash: [0xc4], wif: 0xef, prefix: 'bchtest', dust: 546n },
  },
};

export const isTestnet = (network: string | undefined): boolean => network?.toUpperCase() === 'TESTNET';

export const bitcoinNetwork = (chainType: BitcoinLike, network: string | undefined): Network =>
  networks[chainType][isTestnet(network) ? 'test' : 'main'];

const CHARSET = 'qpzry9x8gf2tvdw0s3jn54khce6mua7l';
const GENERATORS = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];

function cashChecksum(prefix: string, words: number[]): bigint {
  let checksum = 1n;
  for (const word of [...Array.from(prefix, (letter) => letter.charCodeAt(0) & 31), 0, ...words]) {
    const top = Number(checksum >> 35n);
    checksum = ((checksum & 0x07ffffffffn) << 5n) ^ BigInt(word);
    GENERATORS.forEach((generator, bit) => {
      if ((top >> bit) & 1) checksum ^= generator;
    });
  }
  return checksum ^ 1n;
}

const toText = (words: number[]) => words.map((word) => CHARSET[word]).join('');

function encodeCashAddress(prefix: string, type: number, hash: Uint8Array): string {
  const words = bech32.toWords(Uint8Array.of(type << 3, ...hash));
  const checksum = cashChecksum(prefix, [...words, 0, 0, 0, 0, 0, 0, 0, 0]);
  const tail = Array.from({ length: 8 }, (_, index) => Number((checksum >> BigInt(5 * (7 - index))) & 31n));
  return toText(words) + toText(tail);
}

function decodeCashAddress(prefix: string, address: string): Uint8Array {
  const isUpper = address === address.toUpperCase();
  const text = (isUpper ? address.toLowerCase() : address).replace(`${prefix}:`, '');
  const words = Array.from(text, (letter) => CHARSET.indexOf(letter));
  if (words.includes(-1) || cashChecksum(prefix, words) !== 0n) throw new Error('invalid_address');
  const [head = -1, ...hash] = bech32.fromWords(words.slice(0, -8));
  // Its fifth bit says that the payee takes tokens, too.
  const version = head & ~16;
  if (hash.length !== 20 || (version !== 0 && version !== 8)) throw new Error('invalid_address');
  return OutScript.encode({ type: version === 0 ? 'pkh' : 'sh', hash: Uint8Array.from(hash) });
}

/** The output script that pays an address, in any form the chain knows. */
export function addressToScript(
  chainType: BitcoinLike,
  network: string | undefined,
  address: string,
): Uint8Array {
  const parameters = bitcoinNetwork(chainType, network);
  return orFail('invalid_address', () => {
    // Legacy addresses have 25 bytes: a version, a hash and a checksum.
    const legacy = address.length <= 36 ? orUndefined(() => base58check.decode(address)) : undefined;
    if (legacy) {
      const version = legacy[0] ?? -1;
      const hash = legacy.slice(1);
      if (hash.length === 20 && version === parameters.pubKeyHash)
        return OutScript.encode({ type: 'pkh', hash });
      if (hash.length === 20 && parameters.scriptHash.includes(version))
        return OutScript.encode({ type: 'sh', hash });
      throw new Error('invalid_address');
    }
    if (chainType === 'BITCOINCASH') return decodeCashAddress(parameters.prefix, address);
    const { prefix, pubKeyHash, wif } = parameters;
    const format = { bech32: prefix, pubKeyHash, scriptHash: parameters.scriptHash[0] ?? 0, wif };
    return OutScript.encode(Address(format).decode(address));
  });
}

function orUndefined<Value>(read: () => Value): Value | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}

export interface KeyScript {
  /** What an output to the key carries. */
  script: Uint8Array;
  /** Of P2SH-P2WPKH. */
  redeemScript?: Uint8Array;
  publicKey: Uint8Array;
}

/** The scripts under which one key can hold coins; the account's own kind comes first. */
export function keyScripts(publicKey: Uint8Array, spec: AccountSpec, compressed: boolean): KeyScript[] {
  const written = compressed ? publicKey : uncompressed(publicKey);
  const plain = { script: OutScript.encode({ type: 'pkh', hash: hash160(written) }), publicKey: written };
  if (spec.chainType === 'BITCOINCASH') return [plain];
  const redeemScript = OutScript.encode({ type: 'wpkh', hash: hash160(publicKey) });
  const segWit = {
    script: OutScript.encode({ type: 'sh', hash: hash160(redeemScript) }),
    redeemScript,
    publicKey,
  };
  return spec.segWit === 'P2WPKH' ? [segWit, plain] : [plain, segWit];
}

export function bitcoinAddress(publicKey: Uint8Array, spec: AccountSpec, compressed = true): string {
  const chainType = spec.chainType as BitcoinLike;
  const { pubKeyHash, scriptHash, prefix } = bitcoinNetwork(chainType, spec.network);
  const [own] = keyScripts(publicKey, spec, compressed);
  const output = own && OutScript.decode(own.script);
  if (output?.type !== 'pkh' && output?.type !== 'sh') throw new Error('invalid_address');
  if (chainType === 'BITCOINCASH') return encodeCashAddress(prefix, 0, output.hash);
  const version = output.type === 'pkh' ? pubKeyHash : (scriptHash[0] ?? 0);
  return base58check.encode(Uint8Array.of(version, ...output.hash));
}
