import type { HDKey, Versions } from '@scure/bip32';
import { isTestnet } from './bitcoinAddress';
import { deriveNode, derivePrivateKey, getPublicKey } from './derivation';
import type { Account, AccountSpec, KeySource } from './types';

const TEST_VERSIONS: Versions = { private: 0x04358394, public: 0x043587cf };
const MAIN_VERSIONS: Versions = { private: 0x0488ade4, public: 0x0488b21e };

const ACCOUNT_SEGMENTS = 4;
const MAIN_ADDRESS = ['0', '0'];
/** What an account's extended public key can derive, and so the wallet server can watch. */
const SUB_PATH = /^\d{1,9}\/\d{1,9}$/;

export const xpubVersions = (network: string | undefined): Versions =>
  isTestnet(network) ? TEST_VERSIONS : MAIN_VERSIONS;

/** "m/44'/2'/0'" of both "m/44'/2'/0'" and "m/44'/2'/0'/0/0". */
export function accountPath(path: string): string {
  const segments = path.split('/');
  if (segments.length < ACCOUNT_SEGMENTS) throw new Error('invalid_path');
  return segments.slice(0, ACCOUNT_SEGMENTS).join('/');
}

/** A path may stop at the account or at its row of receiving addresses: the first of them is meant. */
export function mainAddressPath(path: string): string {
  const account = accountPath(path);
  const named = path.split('/').slice(ACCOUNT_SEGMENTS);
  const subPath = [...named, ...MAIN_ADDRESS.slice(named.length)].join('/');
  if (!SUB_PATH.test(subPath)) throw new Error('invalid_path');
  return `${account}/${subPath}`;
}

export function accountXpub(source: KeySource, spec: AccountSpec): string | undefined {
  if (source.kind === 'PRIVATE_KEY') return undefined;
  const node = deriveNode(source, accountPath(spec.path ?? ''), xpubVersions(spec.network));
  const xpub = node.publicExtendedKey;
  node.wipePrivateData();
  return xpub;
}

export interface SubKeys {
  publicKey(derivedPath?: string): Uint8Array;
  /** The caller wipes it. */
  privateKey(derivedPath?: string): Uint8Array;
  wipe(): void;
}

/** The keys below one account by relative path ("0/3"); without one, the key of the account's address. */
export function openSubKeys(source: KeySource, account: Account): SubKeys {
  if (source.kind === 'PRIVATE_KEY') {
    const privateKey = () => derivePrivateKey(source, 'SECP256k1', '');
    const publicKey = getPublicKey('SECP256k1', source.privateKey);
    return { privateKey, publicKey: () => publicKey, wipe: () => undefined };
  }
  const root = deriveNode(source, accountPath(account.path));
  const ownPath = mainAddressPath(account.path).split('/').slice(ACCOUNT_SEGMENTS).join('/');
  const nodes = new Map<string, HDKey>();
  const child = (derivedPath = ''): HDKey => {
    if (derivedPath && !SUB_PATH.test(derivedPath)) throw new Error('invalid_path');
    const path = derivedPath || ownPath;
    const node = nodes.get(path) ?? root.derive(`m/${path}`);
    nodes.set(path, node);
    return node;
  };
  const orInvalid = (key: Uint8Array | null): Uint8Array => {
    if (!key) throw new Error('invalid_path');
    return key;
  };
  return {
    publicKey: (derivedPath) => orInvalid(child(derivedPath).publicKey),
    // A copy.
    privateKey: (derivedPath) => orInvalid(child(derivedPath).privateKey),
    wipe: () => {
      for (const node of [root, ...nodes.values()]) node.wipePrivateData();
    },
  };
}
