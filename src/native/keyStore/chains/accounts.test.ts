/*
 * Checks the accounts, exported keys and address comparisons of this folder against published
 * addresses and against what other libraries compute from the same phrase. Two phrases are opened
 * once and shared: `junk` is mostly compared with libraries, `about` with published addresses. The
 * usual path of a test is from a phrase to an account, then to an exported key, and back through
 * `readPrivateKey` to an account that must have the same address. The last group covers the secret
 * itself: what is refused, how it is packed and how it is wiped.
 */
import { decodeCashAddress } from '@bitauth/libauth';
import {
  AddressPrefix,
  addressToScript,
  pubkeyToAddress,
  scriptToAddress,
} from '@nervosnetwork/ckb-sdk-utils';
import { hexToBytes } from '@noble/hashes/utils.js';
import { encodeAddress, mnemonicToMiniSecret, sr25519PairFromSeed } from '@polkadot/util-crypto';
import { InMemorySigner } from '@taquito/signer';
import { Bytes, KeyType, PrivateKey } from '@wharfkit/antelope';
import { networks, payments } from 'bitcoinjs-lib';
import { HDNodeWallet } from 'ethers';
import { accountFromLotus, accountFromPrivateKey } from 'iso-filecoin/wallet';
import { beforeAll, describe, expect, test } from 'vitest';
import type { AccountSpec, KeySource } from '@/native/keyStore/chains/types';
import {
  deriveAccount,
  exportPrivateKey,
  externalAddress,
  isAddressOf,
  openMnemonic,
  packSource,
  readPrivateKey,
  sourceFingerprint,
  unpackSource,
  wipe,
} from '.';

const JUNK = 'test test test test test test test test test test test junk';
const ABOUT = `${'abandon '.repeat(11)}about`;

let junk: KeySource;
let about: KeySource;
// The tests share these two sources, so none of them may wipe or change one; the wiping test opens
// a copy of its own.
beforeAll(async () => {
  [junk, about] = await Promise.all([openMnemonic(JUNK), openMnemonic(ABOUT)]);
});

/**
 * Here ethers derives the keys, so the expected values don't depend on the derivation under test.
 * The two helpers below cut off the leading "0x" before they read the hex.
 */
const nodeAt = (path: string) => HDNodeWallet.fromPhrase(JUNK, '', path);
const publicKeyAt = (path: string) => hexToBytes(nodeAt(path).publicKey.slice(2));
const privateKeyAt = (path: string) => hexToBytes(nodeAt(path).privateKey.slice(2));

test.each<[string, AccountSpec, string]>([
  [
    'Ethereum',
    { chainType: 'ETHEREUM', path: "m/44'/60'/0'/0/0" },
    '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266',
  ],
  ['Tron', { chainType: 'TRON', path: "m/44'/195'/0'/0/0" }, 'TWer2Ygk5TEheHp3TPuYeqxmB6SsGZmaL6'],
])('the known address of the test phrase on %s', (_chain, spec, address) => {
  expect(deriveAccount(junk, spec).address).toBe(address);
});

// The Bitcoin paths stop at the account level, yet the address expected is that of the first
// receiving key: "m/44'/0'/0'" stands for "m/44'/0'/0'/0/0". The other rows name the whole path.
test.each<[string, AccountSpec, string]>([
  ['BIP-44', { chainType: 'BITCOIN', path: "m/44'/0'/0'" }, '1LqBGSKuX5yYUonjxT5qGfpUsXKYYWeabA'],
  [
    'BIP-49',
    { chainType: 'BITCOIN', path: "m/49'/1'/0'", network: 'TESTNET', segWit: 'P2WPKH' },
    '2Mww8dCYPUpKHofjgcXcBCEGmniw9CoaiD2',
  ],
  ['Litecoin', { chainType: 'LITECOIN', path: "m/44'/2'/0'/0/0" }, 'LUWPbpM43E2p7ZSh8cyTBEkvpHmr3cB8Ez'],
  [
    'Bitcoin Cash',
    { chainType: 'BITCOINCASH', path: "m/44'/145'/0'/0/0" },
    'qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6',
  ],
  [
    'Cosmos',
    { chainType: 'COSMOS', path: "m/44'/118'/0'/0/0" },
    'cosmos19rl4cm2hmr8afy4kldpxz3fka4jguq0auqdal4',
  ],
])('the published address of %s', (_name, spec, address) => {
  expect(deriveAccount(about, spec).address).toBe(address);
});

describe("addresses and keys are those of the chains' own libraries", () => {
  // A SegWit key hash wrapped in a script hash. The caller must give the whole path down to
  // "/0/0", because this helper adds no levels as `deriveAccount` does.
  const p2sh = (path: string, network = networks.bitcoin) =>
    payments.p2sh({ redeem: payments.p2wpkh({ pubkey: publicKeyAt(path), network }), network }).address;
  const ckb = (prefix: AddressPrefix) => pubkeyToAddress(nodeAt("m/44'/309'/0'/0/0").publicKey, { prefix });
  // The key comes straight from the phrase, without a path. The prefix only changes how the
  // address is written: 0 is Polkadot and 2 is Kusama, over the same public key.
  const substrate = (prefix: number) =>
    encodeAddress(sr25519PairFromSeed(mnemonicToMiniSecret(JUNK)).publicKey, prefix);
  const filecoin = (type: 'SECP256K1' | 'BLS', network: 'mainnet' | 'testnet') =>
    accountFromPrivateKey(privateKeyAt("m/44'/461'/0'/0/0"), type, network).address.toString();

  // The expected address is a function, so the library derives it within its own test and not
  // while the table is being built.
  test.each<[AccountSpec, () => string | undefined]>([
    [{ chainType: 'BITCOIN', path: "m/44'/0'/0'", segWit: 'P2WPKH' }, () => p2sh("m/44'/0'/0'/0/0")],
    [{ chainType: 'BITCOIN', path: "m/49'/0'/0'", segWit: 'P2WPKH' }, () => p2sh("m/49'/0'/0'/0/0")],
    [{ chainType: 'NERVOS', path: "m/44'/309'/0'/0/0" }, () => ckb(AddressPrefix.Mainnet)],
    [
      { chainType: 'NERVOS', path: "m/44'/309'/0'/0/0", network: 'TESTNET' },
      () => ckb(AddressPrefix.Testnet),
    ],
    [{ chainType: 'POLKADOT', path: '' }, () => substrate(0)],
    [{ chainType: 'KUSAMA', path: '' }, () => substrate(2)],
    [{ chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0" }, () => filecoin('SECP256K1', 'mainnet')],
    [
      { chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0", network: 'TESTNET' },
      () => filecoin('SECP256K1', 'testnet'),
    ],
  ])('%o', (spec, address) => {
    expect(deriveAccount(junk, spec).address).toBe(address());
  });

  test('Tezos', async () => {
    const signer = await InMemorySigner.fromMnemonic({ mnemonic: JUNK, derivationPath: "44'/1729'/0'/0'" });
    const account = deriveAccount(junk, { chainType: 'TEZOS', path: "m/44'/1729'/0'/0'", curve: 'ED25519' });
    expect(account).toMatchObject({
      address: await signer.publicKeyHash(),
      publicKey: await signer.publicKey(),
    });
    // Both texts are read back before they are compared, so the test asks for the same key and not
    // for the same way of writing it.
    expect(readPrivateKey(await signer.secretKey(), 'TEZOS').privateKey).toEqual(
      readPrivateKey(exportPrivateKey(junk, account), 'TEZOS').privateKey,
    );
  });

  test('EOS', () => {
    const path = "m/44'/194'/0'/0/0";
    const account = deriveAccount(junk, { chainType: 'EOS', path });
    const key = new PrivateKey(KeyType.K1, Bytes.from(privateKeyAt(path)));
    const publicKey = key.toPublic().toLegacyString();
    // An EOS account has a name that doesn't follow from its key, so the address stays empty and
    // the public key is what identifies it.
    expect(account).toMatchObject({ address: '', publicKeys: [{ publicKey, derivedMode: 'PATH_DIRECTLY' }] });
    expect(exportPrivateKey(junk, account)).toBe(key.toWif());
    // The import reads the newer text form of the key, while the export above gives WIF; both must
    // lead to the same public key. Only `derivedMode` tells that this one was imported.
    const imported = deriveAccount(readPrivateKey(key.toString()), { chainType: 'EOS' });
    expect(imported.publicKeys).toEqual([{ publicKey, derivedMode: 'IMPORTED' }]);
  });

  test('Filecoin keys as the nodes export them', () => {
    for (const type of ['secp256k1', 'bls']) {
      // Five blocks of eight base64 characters make 30 bytes and the last block adds two, which
      // gives the 32 bytes of a private key. The export is this JSON written as hex, and the same
      // text must come back, so the order of its fields counts too.
      const exported = JSON.stringify({ Type: type, PrivateKey: `${'AQIDBAUG'.repeat(5)}BwA=` });
      const hex = Buffer.from(exported).toString('hex');
      const source = readPrivateKey(hex);
      const account = deriveAccount(source, { chainType: 'FILECOIN' });
      expect(account.address).toBe(accountFromLotus(hex, 'mainnet').address.toString());
      expect(exportPrivateKey(source, account)).toBe(hex);
    }
  });
});

test.each<AccountSpec>([
  { chainType: 'ETHEREUM', path: "m/44'/60'/0'/0/0" },
  { chainType: 'BITCOIN', path: "m/44'/0'/0'", segWit: 'P2WPKH' },
  { chainType: 'BITCOIN', path: "m/44'/1'/0'", network: 'TESTNET' },
  { chainType: 'LITECOIN', path: "m/44'/2'/0'/0/0" },
  { chainType: 'BITCOINCASH', path: "m/44'/145'/0'/0/0" },
  { chainType: 'TRON', path: "m/44'/195'/0'/0/0" },
  { chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0" },
  { chainType: 'TEZOS', path: "m/44'/1729'/0'/0'" },
])('an exported private key imports as the same account: %o', (spec) => {
  const account = deriveAccount(junk, spec);
  // An imported key has no path, so the path is removed from the spec. For the rows that stop at
  // the account level this also shows that the export gives the key of the first receiving
  // address.
  const imported = deriveAccount(readPrivateKey(exportPrivateKey(junk, account)), {
    ...spec,
    path: undefined,
  });
  expect(imported.address).toBe(account.address);
});

test('an uncompressed key keeps its old address and its written form', () => {
  // A WIF text that starts with 5 marks an uncompressed public key. Its hash differs from that of
  // the compressed one, so losing the mark would show the user another address.
  const wif = '5HueCGU8rMjxEXxiPuD5BDku4MkFqeZyd4dZ1jvhTVqvbTLvyTJ';
  const source = readPrivateKey(wif);
  const account = deriveAccount(source, { chainType: 'BITCOIN', segWit: 'NONE' });
  expect(account.address).toBe('1GAehh7TsJAHuUAeKZcXf5CnwuGuGgyX2S');
  expect(exportPrivateKey(source, account)).toBe(wif);
  // One private key with the other mark makes a different address, so the two must not pass for
  // the same source.
  const compressed = { ...source, compressed: true } as KeySource;
  expect(sourceFingerprint(compressed)).not.toBe(sourceFingerprint(source));
});

test('receiving addresses come from the extended public key alone, counted from the account level', () => {
  // The three paths stop at the account, at the receiving branch and at the first address. They
  // must give the same extended public key, or index 3 would not lead to "0/3" under the account
  // for each of them.
  for (const path of ["m/44'/2'/0'", "m/44'/2'/0'/0", "m/44'/2'/0'/0/0"]) {
    const account = deriveAccount(junk, { chainType: 'LITECOIN', path });
    expect(externalAddress(account, 0).address).toBe(account.address);
    const third = deriveAccount(junk, { chainType: 'LITECOIN', path: "m/44'/2'/0'/0/3" });
    expect(externalAddress(account, 3)).toEqual({
      address: third.address,
      derivedPath: '0/3',
      type: 'EXTERNAL',
    });
  }
  // The levels below the account are hardened here. An extended public key cannot derive hardened
  // children, so the path is refused instead of giving an account whose addresses can't be
  // followed.
  const unwatched = { chainType: 'BITCOIN', path: "m/49'/0'/0'/0'/0'" } as const;
  expect(() => deriveAccount(junk, unwatched)).toThrow(new Error('invalid_path'));
});

test('an address is recognised in every form its chain writes', () => {
  const cash = deriveAccount(junk, { chainType: 'BITCOINCASH', path: "m/44'/145'/0'/0/0" });
  // The library wants the prefix that the account's address leaves out, and it reports a failure
  // as a text instead of throwing.
  const decoded = decodeCashAddress(`bitcoincash:${cash.address}`);
  if (typeof decoded === 'string') throw new Error(decoded);
  const legacy = payments.p2pkh({ hash: decoded.payload }).address ?? '';
  const ckb = deriveAccount(junk, { chainType: 'NERVOS', path: "m/44'/309'/0'/0/0" });
  const ckbFull = scriptToAddress(addressToScript(ckb.address), true);
  // The two false rows are near misses: one changes the last character, which breaks the checksum,
  // and the other swaps the mainnet prefix for that of the test network.
  const cases: [typeof cash, string, boolean][] = [
    [cash, cash.address, true],
    [cash, `bitcoincash:${cash.address}`, true],
    [cash, `BITCOINCASH:${cash.address.toUpperCase()}`, true],
    [cash, legacy, true],
    [cash, cash.address.replace(/.$/, (last) => (last === 'q' ? 'p' : 'q')), false],
    [ckb, ckbFull, true],
    [ckb, ckbFull.replace('ckb1', 'ckt1'), false],
  ];
  for (const [account, address, expected] of cases) expect(isAddressOf(account, address)).toBe(expected);
});

describe('the secret', () => {
  // Twelve times "test" uses only listed words and fails on the checksum, while eleven words are
  // too few. The exact messages matter: a misspelt word must not be echoed in an error.
  test.each([
    ['a word outside the list', `${'test '.repeat(11)}jumk`, 'invalid word in phrase'],
    ['a wrong checksum', 'test '.repeat(12), 'invalid_mnemonic'],
    ['a missing word', 'test '.repeat(11), 'invalid_mnemonic'],
  ])('%s is refused without repeating the phrase', async (_fault, phrase, message) => {
    await expect(openMnemonic(phrase)).rejects.toThrow(new Error(message));
  });

  // Among these are zero and a number above the order of secp256k1, neither of which is a valid
  // key, a WIF text with its last character changed, and a Tezos key cut short.
  test.each([
    '',
    '00'.repeat(32),
    'ff'.repeat(32),
    '5HueCGU8rMjxEXxiPuD5BDku4MkFqeZyd4dZ1jvhTVqvbTLvyTK',
    'edsk12',
  ])('the private key "%s" is refused', (text) => {
    expect(() => readPrivateKey(text)).toThrow(new Error('invalid_private_key'));
  });

  test('a key of another curve makes no account', () => {
    // Read without a chain, the hex makes a key for a curve that Tezos doesn't take. It must be
    // refused, not reused as an ed25519 key.
    const source = readPrivateKey('11'.repeat(32));
    expect(() => deriveAccount(source, { chainType: 'TEZOS' })).toThrow(new Error('invalid_private_key'));
  });

  test('packs, unpacks, tells itself apart and is wiped', async () => {
    // Capitals, line breaks and extra spaces must not matter: the same words have to give the same
    // fingerprint.
    const untidy = await openMnemonic(`  ${JUNK.toUpperCase().replaceAll(' ', '\n ')} `);
    expect(sourceFingerprint(untidy)).toBe(sourceFingerprint(junk));
    const sources = [junk, about, readPrivateKey('11'.repeat(32)), readPrivateKey('12'.repeat(32))];
    expect(new Set(sources.map(sourceFingerprint)).size).toBe(sources.length);
    for (const source of sources) expect(unpackSource(packSource(source))).toEqual(source);
    wipe(untidy);
    expect(untidy.seed.every((byte) => byte === 0)).toBe(true);
  });
});
