import {
  jsonEncryptFormat,
  naclEncrypt,
  scryptEncode,
  scryptToU8a,
  sr25519PairFromSeed,
} from '@polkadot/util-crypto';
import { computeAddress, encryptKeystoreJsonSync } from 'ethers';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import type { ChainType } from '@/base/chainTypes';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import type { NetworkRecord } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { createWallet, deleteWallet, type NewWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { MAX_WALLET_NUM_FOR_IMPORT } from '@/wallet/accounts/identityWallets';
import { importKeystore, importMnemonic, importPrivateKey } from './importKey';
import { NO_ROOM } from './replaceWallet';

const app = vi.hoisted(() => ({ parts: {} as Record<string, unknown>, showAlert: vi.fn() }));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.showAlert }));

/** The first account of the test phrase. */
const HEX = 'ac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
const TRON_PATH = "m/44'/195'/0'/0/0";

const common = { password: 'correct horse', passwordHint: 'a horse', isP2WPKH: true };
const importKey = (chainType: ChainType, privateKey: string, more = {}) =>
  importPrivateKey({ ...common, chainType, privateKey, ...more }, () => {});
const importPhrase = (chainType: ChainType, path: string, more = {}) =>
  importMnemonic({ ...common, chainType, mnemonic: PHRASE, path, ...more }, () => {});

function record(wallet: NewWallet | undefined): NewWallet {
  const network = selectDefaultNetworkByEnv(wallet?.chainType);
  if (!wallet || !network) throw new Error('Nothing was imported');
  dispatch(createWallet({ wallet, network }));
  return wallet;
}

type Buttons = { text: string; onPress?: () => void }[];

/** Answers each question with the button of this text. */
const answerWith = (text: string) =>
  app.showAlert.mockImplementation((_title, _message, buttons: Buttons = []) =>
    buttons.find((button) => button.text === text)?.onPress?.(),
  );
const questions = () => app.showAlert.mock.calls.map(([, message]) => message);

const isPrivateKeyHeld = async (value: string) =>
  (await callKeyStore('keystore_common_exists', { type: 1, value })).isExists;

beforeEach(() => {
  app.showAlert.mockReset();
  Object.assign(app.parts, testKeyStore());
  startStore(networks.map((network) => ({ ...network, id: network.caip2 }) as NetworkRecord));
});

const filecoinKey = (type: string) => {
  const key = { Type: type, PrivateKey: Buffer.alloc(32, 1).toString('base64') };
  return Buffer.from(JSON.stringify(key)).toString('hex');
};
const ONE = '1'.padStart(64, '0');
/** The same number as `ONE_WIF`, written as before 2012. */
const PAPER_KEY = '5HpHagT65TZzG1PH3CSu63k8DbpvD8s5ip4nEB3kEsreAnchuDf';
const ONE_WIF = 'KwDiBf89QgGbjEhKnhXJuH7LrciVrZi3qYjgd9M7rFU73sVHnoWn';

it.each<[ChainType, string, string | RegExp, object]>([
  [
    'ETHEREUM',
    HEX,
    '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266',
    { source: 'PRIVATE', exportMode: 'PRIVATE|KEYSTORE' },
  ],
  ['BITCOIN', ONE_WIF, '3JvL6Ymt8MVWiCNHC7oWU6nLeHNJKLZGLN', { source: 'WIF', exportMode: 'WIF' }],
  ['LITECOIN', ONE, 'LVuDpNCSSj6pQ7t9Pv6d6sUkLKoqDEVUnJ', { segWit: 'NONE', apiVersion: 2.5 }],
  ['BITCOINCASH', ONE, /qp63uahgrxged4z5jswyt5dn5v3lzsem6cy4spdc2h$/, { segWit: 'NONE' }],
  ['TRON', HEX, /^T/, { name: 'TRX', exportMode: 'PRIVATE' }],
  ['FILECOIN', filecoinKey('secp256k1'), /^f1/, { source: 'PRIVATE' }],
  ['FILECOIN', filecoinKey('bls'), /^f3/, { source: 'PRIVATE' }],
  [
    'TEZOS',
    'edsk3QoqBuvdamxouPhin7swCvkQNgq4jP5KZPbwWNnwdZpSpJiEbq',
    'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb',
    { network: 'MAINNET' },
  ],
])('a private key of %s gives its wallet', async (chainType, key, address, fields) => {
  const wallet = await importKey(chainType, key);
  expect(wallet).toMatchObject({ ...fields, chainType, passwordHint: 'a horse', enableDK: false });
  expect(wallet?.address).toMatch(address);
  expect(app.showAlert).not.toHaveBeenCalled();
  expect(JSON.stringify(wallet)).not.toContain(key);
});

it.each([
  ['when it is chosen', ONE_WIF, false, '1BgGZ9tcN4rm9KBzDn7KprQz87SZ26SAMH'],
  ['for a key from a paper wallet', PAPER_KEY, true, '1EHNa6Q4Jz2uvNExL497mE43ikXhwF6kZm'],
])("takes Bitcoin's older address type %s", async (_when, key, isP2WPKH, address) => {
  expect(await importKey('BITCOIN', key, { isP2WPKH })).toMatchObject({ address, segWit: 'NONE' });
});

describe('a key that is already held', () => {
  it.each<ChainType>(['ETHEREUM', 'TRON'])(
    'of %s is imported again only when the user agrees',
    async (chain) => {
      record(await importKey(chain, HEX));
      answerWith('cancel');
      expect(await importKey(chain, HEX, { password: 'another one' })).toBeUndefined();
      answerWith('confirm');
      record(await importKey(chain, HEX, { password: 'another one' }));
      const question = 'wallet_exists\n\nimport_sets_password';
      expect(questions()).toEqual([question, question]);
      expect(selectAllWallets()).toHaveLength(1);
    },
  );

  it('takes its wallets of other chains along to the new password', async () => {
    const tron = record(await importKey('TRON', HEX));
    answerWith('confirm');
    record(await importKey('LITECOIN', HEX, { password: 'another one', passwordHint: 'another hint' }));
    await callKeyStore('keystore_common_verify', { id: tron.fileId, password: 'another one' });
    expect(selectAllWallets().map(({ chainType, passwordHint }) => [chainType, passwordHint])).toEqual([
      ['TRON', 'another hint'],
      ['LITECOIN', 'another hint'],
    ]);
  });

  it.each<ChainType>(['ETHEREUM', 'TRON'])("of %s is nobody's once its wallet is gone", async (chain) => {
    record(await importKey(chain, HEX));
    dispatch(deleteWallet(selectAllWallets().map(({ id }) => id)));
    expect(await importKey(chain, HEX, { password: 'another one' })).toBeDefined();
    expect(app.showAlert).not.toHaveBeenCalled();
  });

  it.each([
    [
      'a phrase that is under another password goes only if the user agrees',
      'MNEMONIC',
      ['wallet_exists\n\nimport_deletes_phrase'],
      true,
    ],
    ['a wallet of the identity always stays', 'RECOVERED_IDENTITY', ['wallet_exists'], false],
    ['a hardware wallet always stays', 'TORVI', ['wallet_exists'], false],
    ['a watched address gets its key', 'WATCHING', [], true],
  ])('by another kind of key: %s', async (_, source, asked, isTaken) => {
    const imported = await importKey('TRON', HEX);
    await callKeyStore('keystore_common_delete', { id: imported?.fileId, password: common.password });
    record({ chainType: 'TRON', address: imported?.address ?? '', source, fileId: 'other' });

    answerWith('confirm');
    expect(Boolean(await importKey('TRON', HEX))).toBe(isTaken);
    expect(questions()).toEqual(asked);
    expect(await isPrivateKeyHeld(HEX)).toBe(isTaken);
  });
});

it.each([
  ['BITCOIN', "m/49'/0'/0'"],
  // The path of `HEX`.
  ['TRON', "m/44'/60'/0'/0/0"],
] as const)('the phrase of a wallet of %s gives its private key, too, and stays', async (chainType, path) => {
  const phrase = record(await importPhrase(chainType, path));
  const [before] = selectAllWallets();
  const access = { id: String(phrase.fileId), password: common.password };
  const { privateKey } = (
    chainType === 'TRON' ? { privateKey: HEX } : await legacyKeyStore.exportPrivateKey(access)
  ) as { privateKey: string };

  record(await importKey(chainType, privateKey));
  expect(selectAllWallets()).toEqual([before]);
  expect(app.showAlert).not.toHaveBeenCalled();
  if (chainType === 'BITCOIN') expect((await legacyKeyStore.exportMnemonic(access)).mnemonic).toBe(PHRASE);
});

it('keeps nothing of a phrase whose place a private key takes', async () => {
  const path = "m/49'/0'/0'";
  const old = record(await importPhrase('BITCOIN', path, { password: 'another one' }));
  expect(selectAllWallets()[0]?.encXPub).toBeTruthy();
  const exported = await legacyKeyStore.exportPrivateKey({
    id: String(old.fileId),
    password: 'another one',
  });
  const { privateKey } = exported as { privateKey: string };

  answerWith('confirm');
  record(await importKey('BITCOIN', privateKey));
  expect(selectAllWallets()).toEqual([
    expect.objectContaining({ address: old.address, source: 'WIF', path: '' }),
  ]);
  expect(selectAllWallets()[0]).toMatchObject({ encXPub: undefined, externalAddress: undefined });
});

it.each<ChainType>(['ETHEREUM', 'TRON'])(
  'whoever has as many wallets of %s as there may be can import each again, but no further one',
  async (chainType) => {
    const held = record(await importKey(chainType, HEX));
    for (let number = 1; number < MAX_WALLET_NUM_FOR_IMPORT; number += 1) {
      record({ chainType, address: `other ${number}`, source: 'PRIVATE', fileId: `other ${number}` });
    }
    answerWith('confirm');
    const again = await importKey(chainType, HEX, { password: 'another one' });
    expect(again?.address).toBe(held.address);
    expect(questions()).toEqual(['wallet_exists\n\nimport_sets_password']);

    await expect(importKey(chainType, ONE)).rejects.toThrow(NO_ROOM);
    expect(questions().slice(1)).toEqual([`over_$chainType_wallet_limit ${chainType}`]);
    expect((await legacyKeyStore.listStores()).map(({ wallets }) => wallets[0]?.address)).toEqual([
      held.address,
    ]);
  },
);

it('a secret keeps its password when the chain has as many wallets as there may be', async () => {
  const { fileId: id } = record(await importKey('TRON', HEX));
  for (let number = 0; number < MAX_WALLET_NUM_FOR_IMPORT; number += 1) {
    record({
      chainType: 'LITECOIN',
      address: `other ${number}`,
      source: 'PRIVATE',
      fileId: `other ${number}`,
    });
  }
  answerWith('confirm');
  await expect(importKey('LITECOIN', HEX, { password: 'another one' })).rejects.toThrow(NO_ROOM);
  await callKeyStore('keystore_common_verify', { id, password: common.password });
  expect(questions()).toEqual(['over_$chainType_wallet_limit LITECOIN']);
});

describe('a phrase', () => {
  it('is imported at the given path', async () => {
    const ethereum = await importPhrase('ETHEREUM', "m/44'/60'/0'/0/1");
    expect(ethereum?.address).toBe('0x70997970C51812dc3A010C7d01b50e0d17dc79C8');
    const tron = await importPhrase('TRON', TRON_PATH);
    expect(tron).toMatchObject({ address: 'TWer2Ygk5TEheHp3TPuYeqxmB6SsGZmaL6', path: TRON_PATH });
  });

  it.each<[string, ChainType, string]>([
    ['again', 'TRON', TRON_PATH],
    ['on another chain of its store', 'LITECOIN', "m/44'/2'/0'/0/0"],
  ])('is imported %s only when the user agrees to its new password', async (_, chainType, path) => {
    const { fileId: id } = record(await importPhrase('TRON', TRON_PATH));
    const password = 'another one';
    answerWith('cancel');
    expect(await importPhrase(chainType, path, { password })).toBeUndefined();
    await callKeyStore('keystore_common_verify', { id, password: common.password });
    answerWith('confirm');
    expect(await importPhrase(chainType, path, { password })).toMatchObject({ chainType, path, fileId: id });
    await callKeyStore('keystore_common_verify', { id, password });
    const question = 'mnemonic_already_exists\n\nimport_sets_password';
    expect(questions()).toEqual([question, question]);
  });

  it('that a staking wallet lives from keeps the password of its wallet', async () => {
    const { id: fileId } = await callKeyStore('hd_store_import', {
      mnemonic: PHRASE,
      password: 'another one',
    });
    dispatch(
      createWallet({
        wallet: { chainType: 'ETHEREUM2', address: '2', source: 'MNEMONIC', fileId },
        network: { id: 'eip155:1' },
      }),
    );
    expect(await importPhrase('TRON', TRON_PATH)).toBeUndefined();
    expect(questions()).toEqual(['mnemonic_already_exists']);
  });

  it.each<[string, ChainType[], string]>([
    ['the chain is there', ['TRON', 'TEZOS'], 'wallet_exists'],
    ['another chain of the store is there', ['TEZOS'], 'please_add_from_identity'],
    ['no chain of the store is there', [], 'please_add_from_identity'],
  ])('of the identity is added in the identity: %s', async (_, chains, message) => {
    await legacyKeyStore.recoverIdentity({
      ...common,
      name: 'me',
      mnemonic: PHRASE,
      network: 'MAINNET',
      source: 'RECOVERED_IDENTITY',
      segWit: 'P2WPKH',
    });
    if (chains.length > 0) {
      const { id } = await callKeyStore('hd_store_import', { mnemonic: PHRASE, password: common.password });
      for (const chainType of chains) {
        record({ chainType, address: `${chainType}1`, source: 'RECOVERED_IDENTITY', fileId: id });
      }
    }
    expect(await importPhrase('TRON', TRON_PATH)).toBeUndefined();
    expect(questions()).toEqual([message]);
  });

  it('leaves no key behind when its account can not be derived', async () => {
    await expect(importPhrase('TRON', 'm/x')).rejects.toThrow();
    expect((await callKeyStore('keystore_common_exists', { type: 0, value: PHRASE })).isExists).toBe(false);
  });
});

describe('a keystore', () => {
  const password = 'pw';
  const address = computeAddress(`0x${HEX}`);
  const ethereum = encryptKeystoreJsonSync({ address, privateKey: `0x${HEX}` }, password, {
    scrypt: { N: 2 },
  });
  const importFile = (chainType: ChainType, keystore: string, more = {}) =>
    importKeystore({ chainType, keystore, password, passwordHint: '', ...more }, () => {});

  function makePolkadotFile(type = 'sr25519'): string {
    const { publicKey, secretKey } = sr25519PairFromSeed(new Uint8Array(32).fill(7));
    const header = [48, 83, 2, 1, 1, 48, 5, 6, 3, 43, 101, 112, 4, 34, 4, 32];
    const pair = Uint8Array.from([...header, ...secretKey, 161, 35, 3, 33, 0, ...publicKey]);
    // The usual work would take seconds.
    const { params, password: key, salt } = scryptEncode(password, undefined, { N: 2, p: 1, r: 8 });
    const { encrypted, nonce } = naclEncrypt(pair, key.subarray(0, 32));
    const box = Buffer.concat([scryptToU8a(salt, params), nonce, encrypted]);
    return JSON.stringify(jsonEncryptFormat(box, ['pkcs8', type], true));
  }

  it.each<[ChainType, () => string, string]>([
    ['ETHEREUM', () => ethereum, 'ETH'],
    ['POLKADOT', makePolkadotFile, 'DOT'],
  ])(
    'of %s is taken once, and again when the user agrees or its wallet has gone',
    async (chainType, makeFile, name) => {
      const file = makeFile();
      await expect(importFile(chainType, file, { password: 'no' })).rejects.toThrow('password_incorrect');
      const wallet = record(await importFile(chainType, file));
      expect(wallet).toMatchObject({ source: 'KEYSTORE', name });

      const id = String(wallet.fileId);
      const newPassword = 'a forgotten one';
      await legacyKeyStore.changePassword({ id, oldPassword: password, newPassword });
      answerWith('cancel');
      expect(await importFile(chainType, file)).toBeUndefined();
      await legacyKeyStore.verifyPassword({ id, password: newPassword });
      answerWith('confirm');
      expect(await importFile(chainType, file)).toMatchObject({ address: wallet.address, fileId: id });
      await legacyKeyStore.verifyPassword({ id, password });
      const question = 'wallet_exists\n\nimport_sets_password';
      expect(questions()).toEqual([question, question]);

      dispatch(deleteWallet(selectAllWallets().map(({ id }) => id)));
      expect(await importFile(chainType, file)).toMatchObject({ address: wallet.address });
      expect(questions()).toHaveLength(2);
    },
  );

  it('gives the wallets of both chains on which its account lives', async () => {
    const file = makePolkadotFile();
    record(await importFile('POLKADOT', file));
    answerWith('confirm');
    expect(await importFile('KUSAMA', file)).toMatchObject({ chainType: 'KUSAMA' });
  });

  it('gives its key to a wallet that only watches the address', async () => {
    record({ chainType: 'ETHEREUM', address, source: 'WATCHING' });
    record(await importFile('ETHEREUM', ethereum));
    expect(selectAllWallets()).toEqual([expect.objectContaining({ source: 'KEYSTORE' })]);
  });

  it.each<[ChainType, string, string]>([
    ['TRON', ethereum, 'unsupported_chain'],
    ['EOS', ethereum, 'unsupported_chain'],
    ['KUSAMA', makePolkadotFile('ed25519'), 'only_support_sr25519_keystore'],
  ])('is refused for %s when it can not serve', async (chainType, file, message) => {
    await expect(importFile(chainType, file)).rejects.toThrow(message);
  });
});
