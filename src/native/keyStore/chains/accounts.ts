/*
 * Turns a key source, either an opened phrase or an imported private key, into an account, and
 * answers later questions about that account. The `chains` table holds what differs between
 * chains, and the functions below it hold what they share. `deriveAccount` comes first: it records
 * the curve, path and network that `exportPrivateKey` needs to reach the same key again, and for
 * some phrase accounts an extended public key. With that, `externalAddress` finds receiving
 * addresses without the source, and `isAddressOf` too needs only the account.
 */
import { equalBytes } from '@noble/curves/utils.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { HDKey } from '@scure/bip32';
import type { ChainType } from '@/base/chainTypes';
import { addressToScript, type BitcoinLike, bitcoinAddress, bitcoinNetwork } from './bitcoinAddress';
import { cosmosAddress } from './cosmos';
import { getPublicKey, withPrivateKey } from './derivation';
import { eosPublicKey } from './eos';
import { ethereumAddress } from './ethereum';
import { filecoinAddress } from './filecoin';
import { nervosAddress, readNervosAddress } from './nervos';
import { writeFilecoinKey, writeTezosKey, writeWif } from './privateKeys';
import { accountXpub, mainAddressPath, openSubKeys, xpubVersions } from './subKeys';
import { substrateAddress } from './substrate';
import { tezosAddress, tezosPublicKey } from './tezos';
import { tronAddress } from './tron';
import type { Account, AccountSpec, Curve, KeySource, SubAddress } from './types';

interface Chain {
  /** The first one is the default. */
  curves: Curve[];
  /** The path may stop at the account level, and the account has an extended public key. */
  hasSubAddresses?: boolean;
  address(publicKey: Uint8Array, spec: AccountSpec, curve: Curve, compressed: boolean): string;
  /**
   * A chain that leaves out this or `privateKey` has that key written as plain hex.
   */
  publicKey?(publicKey: Uint8Array): string;
  privateKey?(privateKey: Uint8Array, spec: AccountSpec, curve: Curve, compressed: boolean): string;
}

const bitcoinLike = (chainType: BitcoinLike): Chain => ({
  curves: ['SECP256k1'],
  hasSubAddresses: true,
  address: (publicKey, spec, _curve, compressed) => bitcoinAddress(publicKey, spec, compressed),
  privateKey: (privateKey, { network }, _curve, compressed) =>
    writeWif(bitcoinNetwork(chainType, network).wif, privateKey, compressed),
});

const substrate = (chainType: 'KUSAMA' | 'POLKADOT'): Chain => ({
  curves: ['SR25519', 'ED25519'],
  address: (publicKey) => substrateAddress(publicKey, chainType),
});

const EOS_WIF = 0x80;

const chains: Record<ChainType, Chain> = {
  ETHEREUM: { curves: ['SECP256k1'], address: ethereumAddress },
  BITCOIN: bitcoinLike('BITCOIN'),
  LITECOIN: bitcoinLike('LITECOIN'),
  BITCOINCASH: bitcoinLike('BITCOINCASH'),
  EOS: {
    curves: ['SECP256k1'],
    address: () => '',
    publicKey: eosPublicKey,
    // The compression mark is left out whatever the source says, unlike on the Bitcoin-like
    // chains.
    privateKey: (privateKey) => writeWif(EOS_WIF, privateKey, false),
  },
  COSMOS: { curves: ['SECP256k1'], address: cosmosAddress },
  TRON: { curves: ['SECP256k1'], address: tronAddress },
  NERVOS: {
    curves: ['SECP256k1'],
    hasSubAddresses: true,
    address: (publicKey, { network }) => nervosAddress(publicKey, network),
  },
  KUSAMA: substrate('KUSAMA'),
  POLKADOT: substrate('POLKADOT'),
  FILECOIN: {
    curves: ['SECP256k1', 'BLS'],
    address: (publicKey, { network }, curve) => filecoinAddress(publicKey, curve, network),
    privateKey: (privateKey, _spec, curve) => writeFilecoinKey(curve, privateKey),
  },
  TEZOS: {
    curves: ['ED25519'],
    address: tezosAddress,
    publicKey: tezosPublicKey,
    privateKey: writeTezosKey,
  },
  ETHEREUM2: { curves: ['BLS'], address: bytesToHex },
};

/**
 * An imported key is bound to its own curve, so the curve in the spec is ignored and a chain that
 * doesn't take the key's curve refuses it. For a phrase, the curve in the spec counts only if the
 * chain lists it.
 */
function pickCurve(source: KeySource, { chainType, curve, path }: AccountSpec): Curve {
  const { curves } = chains[chainType];
  if (source.kind === 'PRIVATE_KEY') {
    if (!curves.includes(source.curve)) throw new Error('invalid_private_key');
    return source.curve;
  }
  const named = curves.find((known) => known === curve);
  // On the Substrate chains only ed25519 keys have a path.
  const [usual = 'SECP256k1', other = usual] = curves;
  // With no curve named, Polkadot gives SR25519 for an empty path and ED25519 for any other. A
  // chain with a single curve gets that one either way.
  return named ?? (usual === 'SR25519' && path ? other : usual);
}

export function deriveAccount(source: KeySource, spec: AccountSpec): Account {
  const { chainType } = spec;
  // A plain lookup would also find inherited names such as "constructor", which are no chains.
  if (!Object.hasOwn(chains, chainType)) throw new Error('unsupported_chain');
  const chain = chains[chainType];
  const curve = pickCurve(source, spec);
  const isMnemonic = source.kind === 'MNEMONIC';
  // An imported key is used as it is, so a path in the spec is dropped.
  const path = isMnemonic ? (spec.path ?? '') : '';
  // "m/44'/0'/0'" leads to the key at "m/44'/0'/0'/0/0", but the account keeps the path as it was
  // given.
  const keyPath = chain.hasSubAddresses && isMnemonic ? mainAddressPath(path) : path;
  const publicKey = withPrivateKey(source, { curve, path: keyPath }, (key) => getPublicKey(curve, key));
  const publicKeyText = (chain.publicKey ?? bytesToHex)(publicKey);
  const derivedMode = isMnemonic ? 'PATH_DIRECTLY' : 'IMPORTED';
  return {
    chainType,
    address: chain.address(publicKey, spec, curve, isMnemonic || source.compressed),
    path,
    network: spec.network ?? '',
    segWit: spec.segWit ?? '',
    chainId: spec.chainId ?? '',
    curve,
    publicKey: publicKeyText,
    ...(chain.hasSubAddresses && isMnemonic && { xpub: accountXpub(source, spec) }),
    ...(chainType === 'EOS' && { publicKeys: [{ publicKey: publicKeyText, derivedMode }] }),
  };
}

/** In the form that other wallets of the chain import; `derivedPath` ("0/3") picks a sub-address. */
export function exportPrivateKey(source: KeySource, account: Account, derivedPath?: string): string {
  const { chainType, curve, path } = account;
  const chain = chains[chainType];
  const compressed = source.kind === 'MNEMONIC' || source.compressed;
  const write = (privateKey: Uint8Array) =>
    chain.privateKey?.(privateKey, account, curve, compressed) ?? bytesToHex(privateKey);
  // These chains have one key per account, so `derivedPath` plays no part.
  if (!chain.hasSubAddresses) return withPrivateKey(source, { curve, path }, write);

  const keys = openSubKeys(source, account);
  const privateKey = keys.privateKey(derivedPath);
  try {
    return write(privateKey);
  } finally {
    // Runs even if writing the key throws. By then `write` has made its text, so clearing the
    // bytes can't spoil the result.
    privateKey.fill(0);
    keys.wipe();
  }
}

/** The receiving address at an index. An imported key has but its one address. */
export function externalAddress(account: Account, index: number): SubAddress {
  // Accounts on chains without sub-addresses have no `xpub` either; whatever the index, they
  // answer with their own address and an empty path.
  if (!account.xpub) return { address: account.address, derivedPath: '', type: 'EXTERNAL' };
  const derivedPath = `0/${index}`;
  // The extended key already stands at the account level, so index 3 is "m/0/3" from there.
  // Neither step is hardened, which is why the public key is enough.
  const { publicKey } = HDKey.fromExtendedKey(account.xpub, xpubVersions(account.network)).derive(
    `m/${derivedPath}`,
  );
  if (!publicKey) throw new Error('invalid_path');
  // Only phrase accounts have an `xpub`, and their keys count as compressed, hence the fixed
  // `true`.
  return {
    address: chains[account.chainType].address(publicKey, account, account.curve, true),
    derivedPath,
    type: 'EXTERNAL',
  };
}

/** The same address in any of the forms in which its chain writes it. */
export function isAddressOf(account: Account, address: string): boolean {
  const { chainType, network } = account;
  if (address === account.address) return true;
  switch (chainType) {
    case 'ETHEREUM':
    case 'ETHEREUM2':
      // Capitals in an Ethereum address are only a checksum, so the same address may come in
      // either case.
      return address.toLowerCase() === account.address.toLowerCase();
    case 'NERVOS': {
      const target = readNervosAddress(address);
      // Without the first check, two unreadable addresses would both be undefined and count as
      // equal.
      return target !== undefined && target === readNervosAddress(account.address);
    }
    case 'BITCOIN':
    case 'LITECOIN':
    case 'BITCOINCASH':
      // Different texts can pay to the same script, such as the old and the new form of a Bitcoin
      // Cash address, so the scripts are compared. A text that can't be read throws, which means
      // no match.
      try {
        const [own, other] = [account.address, address].map((text) =>
          addressToScript(chainType, network, text),
        );
        return Boolean(own && other && equalBytes(own, other));
      } catch {
        return false;
      }
    // For the remaining chains only the identical text counts, and that was checked at the top.
    default:
      return false;
  }
}
