/*
 * Translates between CKB addresses and the lock scripts they stand for, and holds the code hashes
 * and on-chain places of the system locks. An address is a bech32 text over a format byte followed
 * by parts that depend on that byte; reading slices those bytes, and writing joins them again
 * through one shared encoder. Validation relies on both directions: it takes the format from the
 * address, writes the script in it and compares the texts.
 */
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { bech32, bech32m } from '@scure/base';
import { AddressType, parseAddress } from '@/base/addresses/nervosAddress';
import type { CkbScript } from '@/native/keyStore/chains/types';

/** Names the code that guards a cell, and what the code is given. All fields are texts, hex ones with "0x". */
export type Script = CkbScript;

/**
 * Points to one output of an earlier transaction: its hash and the output's position there.
 */
export interface OutPoint {
  txHash: string;
  index: string;
}

/**
 * Either place may be absent, as with the anyone-can-pay locks below, whose entries each serve one
 * network.
 */
interface SystemScript {
  codeHash: string;
  mainnetOutPoint?: OutPoint;
  testnetOutPoint?: OutPoint;
}

/**
 * Both secp256k1 locks are found in the same transaction on each network, and only the output
 * index tells them apart: 0 for the single key, 1 for multisig.
 */
const MAINNET_GROUPS = '0x71a7ba8fc96349fea0ed3a5c47992e3b4084b031a42264a018e0072e8172e46c';
const TESTNET_GROUPS = '0xf8de3bb47d055cdf460d93a2a6e1b05f7432f9777c8c474abf4eec1d4aee5d37';

export const SECP256K1_BLAKE160: SystemScript = {
  codeHash: '0x9bd7e06f3ecf4be0f2fcd2188b23f1b9fcc88e5d4b65a8637b17723bbda3cce8',
  mainnetOutPoint: { txHash: MAINNET_GROUPS, index: '0x0' },
  testnetOutPoint: { txHash: TESTNET_GROUPS, index: '0x0' },
};

export const SECP256K1_MULTISIG: SystemScript = {
  codeHash: '0x5c5069eb0857efc65e1bca0c07df34c31663b3622fd3876c876320fc9634e2a8',
  mainnetOutPoint: { txHash: MAINNET_GROUPS, index: '0x1' },
  testnetOutPoint: { txHash: TESTNET_GROUPS, index: '0x1' },
};

export const ANYONE_CAN_PAY_MAINNET: SystemScript = {
  codeHash: '0xd369597ff47f29fbc0d47d2e3775370d1250b85140c670e4718af712983a2354',
  mainnetOutPoint: {
    txHash: '0x4153a2014952d7cac45f285ce9a7c5c0c0e1b21f2d378b82ac1433cb11c25c4d',
    index: '0x0',
  },
};

export const ANYONE_CAN_PAY_TESTNET: SystemScript = {
  codeHash: '0x3419a1c09eb2567f6552ee7a8ecffd64155cffe0f1796e6e61ec088d740c1356',
  testnetOutPoint: {
    txHash: '0xec26b0f85ed839ece5f11c4c4e837ec359f5adc4420410f6453b1f6b60fb96a6',
    index: '0x0',
  },
};

/** Cells of this type lend their coins to the chain, and are worth more when they come back. */
export const isNervosDAO = ({ codeHash }: Pick<Script, 'codeHash'>): boolean =>
  codeHash === '0x82d76d1b75fe2fd9a27dfbaa65a039221a380d76c926f378d3f81cf3e7e13f2e';

export const systemScripts = [
  SECP256K1_BLAKE160,
  SECP256K1_MULTISIG,
  ANYONE_CAN_PAY_MAINNET,
  ANYONE_CAN_PAY_TESTNET,
];

/** What a short address holds in place of the code hash. */
export const CODE_HASH_INDEX_MAP: Record<string, string | undefined> = {
  [SECP256K1_BLAKE160.codeHash]: '0x00',
  [SECP256K1_MULTISIG.codeHash]: '0x01',
  [ANYONE_CAN_PAY_MAINNET.codeHash]: '0x02',
  [ANYONE_CAN_PAY_TESTNET.codeHash]: '0x02',
};

/** By their code in serialized scripts. */
const HASH_TYPES = ['data', 'type', 'data1', undefined, 'data2'];
/**
 * The position in the list is the code: "data1" gives 2 and "data2" gives 4. The gap keeps 3
 * unassigned, and an unknown name throws, so no wrong byte gets into a hash or an address.
 */
export const toHashTypeCode = (hashType: string): number => {
  const code = HASH_TYPES.indexOf(hashType);
  if (code < 0) throw new Error('invalid_tx');
  return code;
};

const addHexMark = (bytes: Uint8Array) => `0x${bytesToHex(bytes)}`;
/**
 * The mark is optional, so texts with and without "0x" give the same bytes.
 */
export const readHex = (text: string) => hexToBytes(text.replace(/^0x/, ''));

const prefixOf = (isMainnet: boolean) => (isMainnet ? 'ckb' : 'ckt');

/**
 * The full format takes bech32m and the older ones bech32, whose checksums differ. Passing false
 * lifts the usual limit of 90 characters, which a full address exceeds.
 */
function encode(isMainnet: boolean, type: number, ...parts: Uint8Array[]): string {
  const words = bech32.toWords(concatBytes(Uint8Array.of(type), ...parts));
  const { encode } = type === AddressType.FullVersion ? bech32m : bech32;
  return encode(prefixOf(isMainnet), words, false);
}

/**
 * Indexes other than 0 and 1 are taken as anyone-can-pay. That lock has a different code hash on
 * each network, so the address prefix decides.
 */
function findCodeHash(address: string, index: number | undefined): string {
  if (index === 0) return SECP256K1_BLAKE160.codeHash;
  if (index === 1) return SECP256K1_MULTISIG.codeHash;
  const isMainnet = address.toLowerCase().startsWith(prefixOf(true));
  return (isMainnet ? ANYONE_CAN_PAY_MAINNET : ANYONE_CAN_PAY_TESTNET).codeHash;
}

/** The lock script that an address of any format stands for. */
export function addressToScript(address: string): Script {
  const bytes = parseAddress(address);
  const [type, second] = bytes;
  if (type === AddressType.HashIdx) {
    // Byte 0 is the format and byte 1 the index, so the arguments start at byte 2.
    return { codeHash: findCodeHash(address, second), hashType: 'type', args: addHexMark(bytes.slice(2)) };
  }
  // The other formats hold the 32 bytes of the code hash in full, right after the format byte.
  const codeHash = addHexMark(bytes.slice(1, 33));
  if (type === AddressType.FullVersion) {
    // Byte 33 is the hash type, so the arguments start one byte later than in the older long
    // formats. An unassigned code such as 3 gives an empty hash type, which toHashTypeCode refuses
    // when the script is written again.
    return { codeHash, hashType: HASH_TYPES[bytes[33] ?? 0] ?? '', args: addHexMark(bytes.slice(34)) };
  }
  const hashType = type === AddressType.DataCodeHash ? 'data' : 'type';
  return { codeHash, hashType, args: addHexMark(bytes.slice(33)) };
}

/** In the full format. */
export const scriptToAddress = ({ codeHash, hashType, args }: Script, isMainnet = true): string =>
  encode(
    isMainnet,
    AddressType.FullVersion,
    readHex(codeHash),
    Uint8Array.of(toHashTypeCode(hashType)),
    readHex(args),
  );

const toShortAddress = (args: string, isMainnet: boolean, codeHashIndex: string) =>
  encode(isMainnet, AddressType.HashIdx, readHex(codeHashIndex), readHex(args));

/** For the standard lock, one secp256k1 key. */
export const scriptToShortAddress = ({ args }: Pick<Script, 'args'>, isMainnet = true): string =>
  toShortAddress(args, isMainnet, '0x00');

/** Whether the script, written in the address's own format, gives the address again. */
export function validateAddressWithScript(address: string, script: Script, isMainnet = true): boolean {
  const type = parseAddress(address)[0];
  const { codeHash, hashType, args } = script;
  // The older formats leave it out: under another one the coins lie where no key opens.
  if (
    type !== AddressType.FullVersion &&
    hashType !== (type === AddressType.DataCodeHash ? 'data' : 'type')
  ) {
    return false;
  }
  switch (type) {
    case AddressType.FullVersion:
      // Texts are compared exactly, and the encoder writes lower case, so an address in capitals
      // does not match.
      return address === scriptToAddress(script, isMainnet);
    case AddressType.HashIdx: {
      // Only the listed locks have an index; a script with other code can't be written in the
      // short format and never matches.
      const index = CODE_HASH_INDEX_MAP[codeHash];
      return index !== undefined && address === toShortAddress(args, isMainnet, index);
    }
    case AddressType.DataCodeHash:
    case AddressType.TypeCodeHash:
      return address === encode(isMainnet, type, readHex(codeHash), readHex(args));
    default:
      return false;
  }
}
