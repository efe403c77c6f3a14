import { jsonDecrypt, naclEncrypt, sr25519PairFromSeed } from '@polkadot/util-crypto';
import { computeAddress, encryptKeystoreJsonSync, Wallet } from 'ethers';
import { describe, expect, it } from 'vitest';
import { isAuthenticationValid } from './legacy/identity';
import { messages, PASSWORD, PHRASE, testKeyStore, xpubSettings } from './testKeyStore';
import { scryptHere } from './vault/scrypt';
import { decryptXpub } from './xpub';

const ADDRESS = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
const PRIVATE_KEY = 'ac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
const WIF = 'KwDiBf89QgGbjEhKnhXJuH7LrciVrZi3qYjgd9M7rFU73sVHnoWn';
const EOS_PATH = "m/44'/194'/0'/0/0";
const EOS_KEYS = ['5KQwrPbwdL6PhXujxW37FSSQZ1JiwsST4cqQzDeyXtP79zkvFD3'];
const ethereum = { chainType: 'ETHEREUM', network: 'MAINNET', segWit: 'NONE', path: "m/44'/60'/0'/0/0" };
const bitcoin = { chainType: 'BITCOIN', network: 'MAINNET', segWit: 'P2WPKH', path: "m/49'/0'/0'" };
const labels = { name: 'ETH', passwordHint: '', password: PASSWORD, source: 'MNEMONIC', overwrite: false };

const identityRequest = {
  name: 'me',
  password: PASSWORD,
  passwordHint: 'horse',
  network: 'MAINNET',
  source: 'NEW_IDENTITY',
  segWit: 'P2WPKH',
};

describe('identity', () => {
  it('is created, exported and found again by its phrase', async () => {
    const { WalletAPI } = testKeyStore();
    const created = await WalletAPI.createIdentity(identityRequest);
    expect(created.wallets.map(({ chainType, source }) => [chainType, source])).toEqual([
      ['ETHEREUM', 'NEW_IDENTITY'],
      ['BITCOIN', 'NEW_IDENTITY'],
    ]);
    const { mnemonic } = await WalletAPI.exportIdentity({ ...created, password: PASSWORD });
    expect(mnemonic).toMatch(/^([a-z]+ ){11}[a-z]+$/);

    const elsewhere = testKeyStore();
    const request = {
      ...identityRequest,
      source: 'RECOVERED_IDENTITY',
      mnemonic: ` ${mnemonic.replace(' ', '  ')}\n`,
    };
    const recovered = await elsewhere.WalletAPI.recoverIdentity(request);
    expect(recovered).toMatchObject({ identifier: created.identifier, ipfsId: created.ipfsId });
    expect(recovered.wallets.map(({ address }) => address)).toEqual(
      created.wallets.map(({ address }) => address),
    );

    const { encrypted } = await WalletAPI.encryptDataToIpfs({ ...created, content: 'my friends' });
    expect(await elsewhere.WalletAPI.decryptDataFromIpfs({ ...created, encrypted })).toEqual({
      content: 'my friends',
    });
  });

  it('derives one wallet for each chain, the same again when asked again', async () => {
    const { WalletAPI } = testKeyStore();
    const identity = await WalletAPI.recoverIdentity({ ...identityRequest, mnemonic: PHRASE });
    expect(identity.wallets[0]?.address).toBe(ADDRESS);
    const request = { ...identity, password: PASSWORD, chainTypes: ['COSMOS', 'EOS', 'ETHEREUM'] };
    const wallets = await WalletAPI.deriveWalletsFromIdentity(request);
    expect(wallets.map(({ chainType }) => chainType)).toEqual(request.chainTypes);
    expect(wallets[0]?.address).toMatch(/^cosmos1/);
    const publicKey = await WalletAPI.mnemonicToPublicKey({ mnemonic: PHRASE, path: EOS_PATH });
    const publicKeys = [{ publicKey, derivedMode: 'PATH_DIRECTLY' }];
    expect(wallets[1]).toMatchObject({ address: '', publicKeys });
    expect(wallets[2]).toEqual(identity.wallets[0]);
    expect(await WalletAPI.deriveWalletsFromIdentity(request)).toEqual(wallets);

    const { id = '' } = wallets[1] ?? {};
    await WalletAPI.updateEOSWalletAccountName({ id, accountName: 'velmora12345' });
    expect(await WalletAPI.migrateEOSDerivingToMnemonicPath({ id, password: PASSWORD })).toMatchObject({
      id,
      address: 'velmora12345',
    });

    // Recovered over itself, under another password.
    const again = { ...identityRequest, mnemonic: PHRASE, password: 'another battery' };
    expect(await WalletAPI.recoverIdentity(again)).toMatchObject({ identifier: identity.identifier });
    await WalletAPI.verifyPassword({ id, password: again.password });
    await expect(WalletAPI.verifyPassword({ id, password: PASSWORD })).rejects.toThrow('password_incorrect');
  });

  it('signs the login for the service to check', async () => {
    const { WalletAPI } = testKeyStore();
    const { identifier } = await WalletAPI.createIdentity(identityRequest);
    const message = { accessTime: 1700000000, identifier, deviceToken: 'device' };
    const signature = await WalletAPI.signAuthenticationMessage({ ...message, password: PASSWORD });
    expect(isAuthenticationValid(message, signature)).toBe(true);
    expect(isAuthenticationValid({ ...message, accessTime: 1700000001 }, signature)).toBe(false);
    expect(isAuthenticationValid(message, `00${'11'.repeat(64)}`)).toBe(false);
  });

  it('refuses a wrong password and is gone once removed', async () => {
    const { WalletAPI } = testKeyStore();
    const { identifier, wallets } = await WalletAPI.createIdentity(identityRequest);
    const { id = '' } = wallets[1] ?? {};
    const message = { accessTime: 1, identifier, deviceToken: '' };
    for (const [password, error] of [
      ['wrong', 'password_incorrect'],
      ['', 'password_blank'],
    ] as const) {
      await expect(WalletAPI.exportIdentity({ identifier, password })).rejects.toThrow(error);
      await expect(WalletAPI.removeIdentity({ identifier, password })).rejects.toThrow(error);
      await expect(WalletAPI.signAuthenticationMessage({ ...message, password })).rejects.toThrow(error);
    }
    expect(await WalletAPI.exportWalletMetadata({ id })).toEqual({ path: "m/49'/0'/0'", network: 'MAINNET' });
    await WalletAPI.removeIdentity({ identifier, password: PASSWORD });
    await expect(WalletAPI.exportIdentity({ identifier, password: PASSWORD })).rejects.toThrow(
      'invalid_identity',
    );
    await expect(WalletAPI.exportWalletMetadata({ id })).rejects.toThrow('wallet_not_found');
  });

  it('shares its password with its phrase on the newer bridge', async () => {
    const { WalletAPI, call } = testKeyStore();
    const { wallets } = await WalletAPI.recoverIdentity({ ...identityRequest, mnemonic: PHRASE });
    const hdStore = await call('hd_store_import', messages.importPhrase, {
      mnemonic: PHRASE,
      password: PASSWORD,
    });
    const newPassword = 'another battery';
    await WalletAPI.changePassword({ id: wallets[0]?.id ?? '', oldPassword: PASSWORD, newPassword });
    const verify = (password: string) =>
      call('keystore_common_verify', messages.password, { id: hdStore.id, password });
    expect(await verify(newPassword)).toMatchObject({ isSuccess: true });
    await expect(verify(PASSWORD)).rejects.toThrow('password_incorrect');
  });
});

describe('wallets of the older bridge', () => {
  it('are imported from a phrase once, and over the held one on request', async () => {
    const { WalletAPI } = testKeyStore();
    const request = { ...labels, ...ethereum, mnemonic: PHRASE };
    expect(await WalletAPI.existsMnemonic(request)).toBeNull();
    const wallet = await WalletAPI.importWalletFromMnemonic(request);
    expect(wallet).toMatchObject({ chainType: 'ETHEREUM', address: ADDRESS, source: 'MNEMONIC' });
    expect(await WalletAPI.existsMnemonic(request)).toEqual(wallet);
    expect(await WalletAPI.existsPrivateKey({ ...ethereum, privateKey: PRIVATE_KEY })).toEqual(wallet);

    const again = { ...request, password: 'another battery' };
    await expect(WalletAPI.importWalletFromMnemonic(again)).rejects.toThrow('wallet_exists');
    await WalletAPI.verifyPassword({ id: wallet.id, password: PASSWORD });
    const replaced = await WalletAPI.importWalletFromMnemonic({ ...again, overwrite: true });
    expect(replaced.id).toBe(wallet.id);
    await WalletAPI.verifyPassword({ id: wallet.id, password: again.password });

    const { id } = await WalletAPI.importWalletFromMnemonic({ ...request, path: "m/44'/60'/1'/0/7" });
    await WalletAPI.removeWallet({ id: wallet.id, password: again.password });
    expect(await WalletAPI.existsMnemonic(request)).toBeNull();
    expect(await WalletAPI.exportMnemonic({ id, password: PASSWORD })).toEqual({ mnemonic: PHRASE });
  });

  it('never take the place of an identity', async () => {
    const { WalletAPI } = testKeyStore();
    const identity = await WalletAPI.recoverIdentity({ ...identityRequest, mnemonic: PHRASE });
    const request = { ...labels, ...ethereum, mnemonic: PHRASE, password: 'another battery' };
    expect(await WalletAPI.existsMnemonic(request)).toEqual(identity.wallets[0]);
    await expect(WalletAPI.importWalletFromMnemonic(request)).rejects.toThrow('wallet_exists');
    await WalletAPI.importWalletFromMnemonic({ ...request, overwrite: true });
    expect(await WalletAPI.exportIdentity({ ...identity, password: PASSWORD })).toEqual({ mnemonic: PHRASE });
  });

  it.each([
    ['a word that is none', PHRASE.replace('junk', 'junkyard')],
    ['a wrong checksum', PHRASE.replace('junk', 'test')],
  ])('refuse a phrase with %s', async (_name, mnemonic) => {
    const { WalletAPI, call } = testKeyStore();
    const request = { ...labels, ...ethereum, mnemonic };
    await expect(WalletAPI.importWalletFromMnemonic(request)).rejects.toThrow(/^invalid_mnemonic$/);
    await expect(WalletAPI.recoverIdentity({ ...identityRequest, mnemonic })).rejects.toThrow(
      /^invalid_mnemonic$/,
    );
    await expect(WalletAPI.mnemonicToPublicKey({ mnemonic, path: EOS_PATH })).rejects.toThrow(
      /^invalid_mnemonic$/,
    );
    await expect(
      call('hd_store_import', messages.importPhrase, { mnemonic, password: PASSWORD }),
    ).rejects.toThrow(mnemonic.includes('yard') ? /^invalid word in phrase$/ : /^invalid_mnemonic$/);
  });

  it('switch a Bitcoin wallet between its address types and back', async () => {
    const { WalletAPI } = testKeyStore();
    const wallet = await WalletAPI.importWalletFromMnemonic({
      ...labels,
      ...bitcoin,
      mnemonic: PHRASE,
      path: "m/49'/0'/3'",
    });
    const { id } = wallet;
    expect(wallet.externalAddress).toMatchObject({ derivedPath: '0/1', type: 'EXTERNAL' });
    expect(decryptXpub(wallet.encXPub ?? '', xpubSettings)).toMatch(/^[xy]pub/);
    expect((await WalletAPI.calcExternalAddress({ id, externalIdx: 0 })).address).toBe(wallet.address);

    const legacy = await WalletAPI.switchBTCWalletMode({ id, segWit: 'NONE', password: PASSWORD });
    expect(legacy).toMatchObject({
      id,
      segWit: 'NONE',
      path: "m/44'/0'/0'",
      address: expect.stringMatching(/^1/),
    });
    expect(await WalletAPI.switchBTCWalletMode({ id, segWit: 'P2WPKH', password: PASSWORD })).toEqual(wallet);

    const main = { id, password: PASSWORD, address: wallet.address };
    expect(await WalletAPI.exportPrivateKey({ ...main, derivedPath: '0/0' })).toMatchObject({
      privateKey: expect.stringMatching(/^[KL]/),
    });
    for (const derivedPath of ['0/1', '1/0']) {
      await expect(WalletAPI.exportPrivateKey({ ...main, derivedPath })).rejects.toThrow('wallet_not_found');
    }
  });

  it('are imported from private keys and give them back', async () => {
    const { WalletAPI } = testKeyStore();
    const password = PASSWORD;
    const wif = await WalletAPI.importWalletFromPrivateKey({
      ...labels,
      ...bitcoin,
      source: 'WIF',
      privateKey: WIF,
    });
    expect(await WalletAPI.exportPrivateKey({ id: wif.id, password, derivedPath: '0/0' })).toEqual({
      privateKey: WIF,
    });
    expect(await WalletAPI.exportWalletMetadata({ id: wif.id })).toBeNull();

    const eosRequest = { ...labels, chainType: 'EOS', source: 'WIF', privateKeys: EOS_KEYS, overwrite: true };
    const [first, second] = [
      await WalletAPI.importWalletFromPrivateKey({ ...eosRequest, accountName: 'alice' }),
      await WalletAPI.importWalletFromPrivateKey({ ...eosRequest, accountName: 'bob' }),
    ];
    expect([first.address, second.address]).toEqual(['alice', 'bob']);
    await WalletAPI.removeWallet({ id: first.id, password });
    const publicKey = 'EOS6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5GDW5CV';
    expect(await WalletAPI.exportPrivateKey({ id: second.id, password })).toEqual([
      { publicKey, privateKey: EOS_KEYS[0] },
    ]);
  });
});

describe('keystore files', () => {
  const account = { address: ADDRESS, privateKey: `0x${PRIVATE_KEY}` };
  const scryptFile = encryptKeystoreJsonSync(account, 'pw', { scrypt: { N: 2 } });
  const request = { ...labels, chainType: 'ETHEREUM', password: 'pw', source: 'KEYSTORE' };

  it('of Ethereum are read and written as other wallets do', async () => {
    const { WalletAPI } = testKeyStore();
    const file = { ...request, keystore: scryptFile };
    expect(await WalletAPI.existsKeystore(file)).toBe(false);
    const { id, address } = await WalletAPI.importWalletFromKeystore(file);
    expect(address).toBe(ADDRESS);
    expect(await WalletAPI.existsKeystore(file)).toBe(true);
    const { json } = await WalletAPI.exportKeystore({ id, password: 'pw' });
    expect((await Wallet.fromEncryptedJson(json, 'pw')).privateKey).toBe(account.privateKey);
  });

  it('open with what an iPhone makes of a password that is typed in plain sight', async () => {
    const [typed, plain] = ['It’s “mine”—all', 'It\'s "mine"--all'];
    const { WalletAPI } = testKeyStore();
    const keystore = encryptKeystoreJsonSync(account, plain, { scrypt: { N: 2 } });
    const { id } = await WalletAPI.importWalletFromKeystore({ ...request, keystore, password: typed });
    await WalletAPI.verifyPassword({ id, password: plain });
    const { json } = await WalletAPI.exportKeystore({ id, password: typed });
    expect((await Wallet.fromEncryptedJson(json, plain)).privateKey).toBe(account.privateKey);
  });

  it('whose password was typed in plain sight open where it is hidden', async () => {
    const { WalletAPI } = testKeyStore();
    const keystore = encryptKeystoreJsonSync(account, 'it’s a “horse” — yes', { scrypt: { N: 2 } });
    const file = { ...request, keystore, password: 'it\'s a "horse" -- yes' };
    expect((await WalletAPI.importWalletFromKeystore(file)).address).toBe(ADDRESS);
  });

  // The vectors of the format's definition. They name no address.
  it.each([
    [
      'PBKDF2',
      {
        cipherparams: { iv: '6087dab2f9fdbbfaddc31a909735c1e6' },
        ciphertext: '5318b4d5bcd28de64ee5559e671353e16f075ecae9f99c7a79a38af5f869aa46',
        kdf: 'pbkdf2',
        kdfparams: {
          c: 262144,
          dklen: 32,
          prf: 'hmac-sha256',
          salt: 'ae3cd4e7013836a3df6bd7241b12db061dbe2c6785853cce422d148a624ce0bd',
        },
        mac: '517ead924a9d0dc3124507e3393d175ce3ff7c1e96529c6c555ce9e51205e9b2',
      },
    ],
    [
      'scrypt',
      {
        cipherparams: { iv: '83dbcc02d8ccb40e466191a123791e0e' },
        ciphertext: 'd172bf743a674da9cdad04534d56926ef8358534d458fffccd4e6ad2fbde479c',
        kdf: 'scrypt',
        kdfparams: {
          dklen: 32,
          n: 262144,
          r: 1,
          p: 8,
          salt: 'ab0c7876052600dd703518d6fc3fe8984592145b591fc8fb5c6d43190334ba19',
        },
        mac: '2103ac29920d71da29f15d75b4a16dbe95cfd7ff8faea1056c33131d846e3097',
      },
    ],
  ])('of the published %s vector hold its key', async (_kdf, crypto) => {
    const { WalletAPI } = testKeyStore();
    const keystore = JSON.stringify({ version: 3, crypto: { cipher: 'aes-128-ctr', ...crypto } });
    const file = { ...request, keystore, password: 'testpassword' };
    const { id } = await WalletAPI.importWalletFromKeystore(file);
    expect(await WalletAPI.exportPrivateKey({ id, password: 'testpassword' })).toEqual({
      privateKey: '7a28b5ba57c53603b0b07b56bba752f7784bf506fa95edc395f5cf6c7514fe9d',
    });
  });

  const withScrypt = (cost: object) => {
    const file = JSON.parse(scryptFile);
    Object.assign(file.Crypto.kdfparams, cost);
    return JSON.stringify(file);
  };

  it.each([
    ['a wrong password', scryptFile, 'no', 'password_incorrect'],
    ['the address of another key', scryptFile.replace(/f39fd6/i, 'f39fd7'), 'pw', 'invalid_keystore'],
    ['memory that no phone has', withScrypt({ n: 2 ** 30 }), 'pw', 'invalid_keystore'],
    ['work without end', withScrypt({ p: 2 ** 26 }), 'pw', 'invalid_keystore'],
    [
      'work without end, by PBKDF2',
      withScrypt({ c: 2 ** 31, prf: 'hmac-sha256' }).replace('"scrypt"', '"pbkdf2"'),
      'pw',
      'invalid_keystore',
    ],
    ['nothing inside', '{}', 'pw', 'invalid_keystore'],
  ])('with %s are refused', async (_fault, keystore, password, message) => {
    await expect(testKeyStore().WalletAPI.existsKeystore({ ...request, keystore, password })).rejects.toThrow(
      new Error(message),
    );
  });

  it('of unknown origin are tried', async () => {
    const { WalletAPI } = testKeyStore();
    const attempt = (password: string, keystore = scryptFile) =>
      WalletAPI.tryImportWalletFromUnknownKeystore({ keystore, password });
    await expect(attempt('no')).rejects.toThrow('mac_unmatch');
    await expect(attempt('pw', '{}')).rejects.toThrow('invalid_keystore');
    expect(await attempt('pw')).toMatchObject({
      address: ADDRESS,
      chainType: 'ETHEREUM',
      source: 'KEYSTORE',
    });

    const job = {
      password: Buffer.from('old'),
      salt: Buffer.from('salt'),
      N: 2 ** 14,
      r: 8,
      p: 1,
      dkLen: 32,
    };
    const { encrypted, nonce } = naclEncrypt(Buffer.from('22'.repeat(32), 'hex'), await scryptHere(job));
    const entry = {
      key: Buffer.from(encrypted).toString('base64'),
      nonce: Buffer.from(nonce).toString('base64'),
    };
    const previous = JSON.stringify({ salt: 'salt', ksData: { path: { encPrivKeys: { '15': entry } } } });
    await expect(attempt('no', previous)).rejects.toThrow('mac_unmatch');
    expect((await attempt('old', previous)).address).toBe(computeAddress(`0x${'22'.repeat(32)}`));
  });

  it('of Substrate go both ways', async () => {
    const { call } = testKeyStore();
    const { publicKey, secretKey } = sr25519PairFromSeed(new Uint8Array(32).fill(7));
    const header = [48, 83, 2, 1, 1, 48, 5, 6, 3, 43, 101, 112, 4, 34, 4, 32];
    const pair = Uint8Array.from([...header, ...secretKey, 161, 35, 3, 33, 0, ...publicKey]);
    const { encrypted, nonce } = naclEncrypt(pair, Buffer.concat([Buffer.from('pw'), Buffer.alloc(30)]));
    // The older form, whose key is the password itself.
    const keystore = JSON.stringify({
      encoded: Buffer.concat([nonce, encrypted]).toString('base64'),
      encoding: { content: ['pkcs8', 'sr25519'], type: 'xsalsa20-poly1305', version: '2' },
    });
    const param = { keystore, password: 'pw', chainType: 'POLKADOT' };
    const exists = (changes = {}) =>
      call(
        'substrate_keystore_exists',
        ['transaction.SubstrateKeystoreParam', 'api.KeystoreCommonExistsResult'],
        { ...param, ...changes },
      );
    expect(await exists()).toEqual({ isExists: false, id: '' });
    await expect(exists({ password: 'no' })).rejects.toThrow('password_incorrect');
    await expect(exists({ keystore: keystore.replace('sr25519', 'ed25519') })).rejects.toThrow(
      'only support sr25519',
    );

    const names = ['transaction.SubstrateKeystoreParam', 'api.WalletResult'] as const;
    const { id } = await call('substrate_keystore_import', names, param);
    const derivations = [{ chainType: 'POLKADOT', path: '', network: '', segWit: '', chainId: '' }];
    const { accounts } = await call('keystore_common_derive', messages.derive, {
      id,
      password: 'pw',
      derivations,
    });
    const exported = await call(
      'substrate_keystore_export',
      ['api.ExportPrivateKeyParam', 'transaction.ExportSubstrateKeystoreResult'],
      { id, password: 'pw', chainType: 'POLKADOT', mainAddress: accounts[0]?.address },
    );
    expect(jsonDecrypt(JSON.parse(exported.keystore), 'pw')).toEqual(pair);
    expect(await exists(exported)).toEqual({ isExists: true, id });
  });
});

describe('stores of the newer bridge', () => {
  it('hold a phrase for several chains', async () => {
    const { call } = testKeyStore();
    const existing = () => call('keystore_common_exists', messages.exists, { type: 0, value: PHRASE });
    expect(await existing()).toEqual({ isExists: false, id: '' });
    const param = { mnemonic: PHRASE, password: PASSWORD, name: 'mine', source: 'MNEMONIC' };
    const store = await call('hd_store_import', messages.importPhrase, param);
    expect(store).toMatchObject({ name: 'mine', source: 'MNEMONIC', accounts: [] });
    expect(await existing()).toEqual({ isExists: true, id: store.id });
    await expect(call('hd_store_import', messages.importPhrase, param)).rejects.toThrow(/^wallet_exists$/);

    const derivations = [
      { chainType: 'LITECOIN', path: "m/44'/2'/0'/0/0", network: 'MAINNET', segWit: 'NONE', chainId: '2' },
      { chainType: 'ETHEREUM2', path: 'm/12381/3600/0/0', network: 'MAINNET', curve: 'BLS' },
    ];
    const request = { id: store.id, password: PASSWORD, derivations };
    const { accounts } = await call('keystore_common_derive', messages.derive, request);
    expect(accounts.map(({ chainType, path }) => ({ chainType, path }))).toEqual(
      derivations.map(({ chainType, path }) => ({ chainType, path })),
    );
    expect(decryptXpub(accounts[0]?.extendedXpubKey ?? '', xpubSettings)).toMatch(/^[xL]/);

    // A forgotten password: the phrase is imported again, and what was derived stays usable.
    await call('hd_store_import', messages.importPhrase, { ...param, password: 'new one', overwrite: true });
    const [litecoin, ethereum2] = accounts;
    const key = await call('export_private_key', messages.exportKey, {
      id: store.id,
      password: 'new one',
      chainType: 'LITECOIN',
      mainAddress: litecoin?.address,
    });
    expect(key).toMatchObject({ type: 1, value: expect.stringMatching(/^T/) });
    const { publicKey } = await call('get_public_key', ['api.PublicKeyParam', 'api.PublicKeyResult'], {
      id: store.id,
      chainType: 'ETHEREUM2',
      address: ethereum2?.address,
    });
    expect(publicKey).toMatch(/^[\da-f]{96}$/);

    await expect(
      call('keystore_common_delete', messages.password, { id: store.id, password: PASSWORD }),
    ).rejects.toThrow('password_incorrect');
    await call('keystore_common_delete', messages.password, { id: store.id, password: 'new one' });
    expect(await existing()).toEqual({ isExists: false, id: '' });
  });

  it('hold a new phrase', async () => {
    const { call } = testKeyStore();
    const names = ['api.HdStoreCreateParam', 'api.WalletResult'] as const;
    const { id } = await call('hd_store_create', names, { password: PASSWORD, name: 'new' });
    const { value, type } = await call('hd_store_export', messages.exportStore, { id, password: PASSWORD });
    expect(type).toBe(0);
    expect(await call('keystore_common_exists', messages.exists, { type: 0, value })).toEqual({
      isExists: true,
      id,
    });
  });

  it.each([
    ['TRON', PRIVATE_KEY, '', ''],
    ['LITECOIN', 'T3DjZWHmrXiQ2kazhSEycyBXyzRT4RZ1tauS4ZkQjyQLn5nkwT7o', '', ''],
    ['TEZOS', 'edsk3gUfUPyBSfrS9CCgmCiQsTCHGkviBDusMxDJstFtojtc1zcpsh', 'TEZOS', 'ED25519'],
  ])('hold a private key of %s', async (chainType, privateKey, encoding, curve) => {
    const { call } = testKeyStore();
    const { id } = await call('private_key_store_import', messages.importKey, {
      privateKey,
      password: PASSWORD,
      encoding,
    });
    expect(
      await call('keystore_common_exists', messages.exists, { type: 1, value: privateKey, encoding }),
    ).toEqual({
      isExists: true,
      id,
    });
    const derivations = [{ chainType, network: 'MAINNET', segWit: 'NONE', curve }];
    const { accounts } = await call('keystore_common_derive', messages.derive, {
      id,
      password: PASSWORD,
      derivations,
    });
    expect(accounts[0]).toMatchObject({ chainType, path: '' });
    const exported = await call(
      'private_key_store_export',
      ['api.PrivateKeyStoreExportParam', 'api.KeystoreCommonExportResult'],
      { id, password: PASSWORD, chainType },
    );
    expect(exported.value).toBe(privateKey);
  });

  it('refuse what they do not know', async () => {
    const { call } = testKeyStore();
    const unsupported = 'velmora_does_not_support_this_method';
    await expect(call('constructor', messages.password, {})).rejects.toThrow(unsupported);
    await expect(call('hd_store_import', messages.password, {})).rejects.toThrow(unsupported);
    await expect(
      call('hd_store_export', messages.exportStore, { id: 'none', password: 'x' }),
    ).rejects.toThrow('wallet_not_found');
  });
});
