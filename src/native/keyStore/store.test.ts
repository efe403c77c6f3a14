/*
 * Tests what the key store keeps on disk and in the device's secure storage. Writes are cut off
 * after a chosen number, stored text is altered between calls, and calls run at once, to see that
 * stores still open or report a fitting error. Further tests look for secrets in stored text and
 * in errors, and go through the biometric caching of a wallet's key. Many start from
 * `filledKeyStore`, and `readState` condenses a disk into a value that can be compared.
 */
import { createHash } from 'node:crypto';
import { describe, expect, it } from 'vitest';
import { memorySecureStorage, memoryStorage, messages, PASSWORD, PHRASE, testKeyStore } from './testKeyStore';

const NEW_PASSWORD = 'another battery';
const labels = { name: 'ETH', passwordHint: 'horse', source: 'MNEMONIC' };
const ethereum = { chainType: 'ETHEREUM', network: 'MAINNET', path: "m/44'/60'/0'/0/0" };
const identityRequest = {
  name: 'me',
  password: PASSWORD,
  passwordHint: '',
  network: 'MAINNET',
  source: 'RECOVERED_IDENTITY',
  segWit: 'P2WPKH',
};
const tron = { chainType: 'TRON', path: "m/44'/195'/0'/0/0" };

const importPhrase = ({ call }: ReturnType<typeof testKeyStore>, password = PASSWORD, overwrite = false) =>
  call('hd_store_import', messages.importPhrase, { mnemonic: PHRASE, password, overwrite });

/** An identity, its phrase on the newer bridge, and an imported wallet. */
async function filledKeyStore() {
  const keyStore = testKeyStore();
  const identity = await keyStore.WalletAPI.recoverIdentity({ ...identityRequest, mnemonic: PHRASE });
  const { id: hdStore } = await importPhrase(keyStore);
  await keyStore.call('keystore_common_derive', messages.derive, {
    id: hdStore,
    password: PASSWORD,
    derivations: [tron],
  });
  const wallet = await keyStore.WalletAPI.importWalletFromPrivateKey({
    ...ethereum,
    ...labels,
    password: PASSWORD,
    overwrite: false,
    privateKey: '11'.repeat(32),
  });
  return { ...keyStore, identity, hdStore, wallet };
}

/** Which password opens each store, and whether the secret behind it is whole. */
async function readState(
  { call, WalletAPI }: ReturnType<typeof testKeyStore>,
  ids: string[],
  identifier: string,
) {
  // A rejection counts as false, whatever its cause, so the result is plain data. The identity
  // counts as open only if the exported phrase is whole.
  const open = async (password: string) =>
    Promise.all([
      WalletAPI.exportIdentity({ identifier, password }).then(
        ({ mnemonic }) => mnemonic === PHRASE,
        () => false,
      ),
      ...ids.map((id) =>
        WalletAPI.verifyPassword({ id, password }).then(
          () => true,
          () => false,
        ),
      ),
    ]);
  const accounts = await call('keystore_common_accounts', messages.accounts, { id: ids[0] }).then(
    ({ accounts: { length } }) => length,
    () => undefined,
  );
  // The untouched fixture reads `{ old: [true, true, true], new: [false, false, false], accounts:
  // 1 }`, in the order identity, phrase, imported wallet.
  return { old: await open(PASSWORD), new: await open(NEW_PASSWORD), accounts };
}

describe('a write that breaks off', () => {
  type Change = (keyStore: Awaited<ReturnType<typeof filledKeyStore>>) => Promise<unknown>;
  // Each change has to show in `readState`. The derivation, for example, takes the account count
  // from 1 to 2 and leaves the passwords alone.
  const changes: [string, Change][] = [
    [
      'password change of the identity and its phrase',
      ({ WalletAPI, identity }) =>
        WalletAPI.changePassword({
          id: identity.wallets[0]?.id ?? '',
          oldPassword: PASSWORD,
          newPassword: NEW_PASSWORD,
        }),
    ],
    ['import over a held phrase', (keyStore) => importPhrase(keyStore, NEW_PASSWORD, true)],
    [
      'derivation',
      ({ call, hdStore }) =>
        call('keystore_common_derive', messages.derive, {
          id: hdStore,
          password: PASSWORD,
          derivations: [{ chainType: 'LITECOIN', path: "m/44'/2'/0'/0/0", segWit: 'NONE' }],
        }),
    ],
    [
      'removal of the identity with all that the app held',
      ({ WalletAPI, identity }) => WalletAPI.removeIdentity({ ...identity, password: PASSWORD }),
    ],
  ];

  it.each(changes)('leaves the old or the new state: %s', async (_name, change) => {
    const { disk, safe, hdStore, wallet, identity, ...keyStore } = await filledKeyStore();
    // A copy, since the disk's map is live and the change below edits it. The rounds of the loop
    // start from this state too.
    const before = new Map(disk.entries);
    const context = { disk, safe, hdStore, wallet, identity, ...keyStore };
    // `memoryStorage` works on the very map it is given, and a new key store could write to it.
    // Callers pass a copy where the entries are still needed.
    const read = (entries: Map<string, string>) =>
      readState(testKeyStore({ disk: memoryStorage(entries) }), [hdStore, wallet.id], identity.identifier);
    const oldState = await read(new Map(before));
    await change(context);
    const newState = await read(new Map(disk.entries));
    // If both states read alike, the comparisons in the loop would prove nothing.
    expect(newState).not.toEqual(oldState);

    const outcomes = new Set<string>();
    // With 0 the very first write fails; with 3, three succeed and the fourth fails. The range has
    // to include a change that gets through, which the last expectation checks.
    for (let writes = 0; writes < 6; writes += 1) {
      const broken = memoryStorage(new Map(before));
      broken.failAfter(writes);
      // The second spread replaces the storages and the APIs by ones over the broken disk. The ids
      // stay valid because the entries were copied from the fixture.
      const failed = await change({ ...context, ...testKeyStore({ disk: broken }) }).then(
        () => false,
        () => true,
      );
      // What the caller is told has to match the disk: a rejected change must have left the old
      // state and a resolved one the new, with no mixture in between.
      const expected = failed ? oldState : newState;
      // In the running app, after a restart on a full disk, and after a restart that completes what was begun.
      expect(await read(new Map(broken.entries))).toEqual(expected);
      const restarted = memoryStorage(new Map(broken.entries));
      // The answer doesn't matter. The call makes the restarted store work once on a disk that
      // accepts writes, after which no journal may be left.
      await testKeyStore({ disk: restarted }).KpxAPI.callKpxApi('0a0e7363616e5f6b657973746f726573');
      expect([...restarted.entries.keys()]).not.toContain('keyStoreJournal');
      expect(await read(restarted.entries)).toEqual(expected);
      outcomes.add(String(failed));
    }
    expect(outcomes).toEqual(new Set(['true', 'false']));
  });
});

it('notices every changed character', async () => {
  const keyStore = testKeyStore();
  const { id } = await importPhrase(keyStore);
  const [[key, text] = ['', '']] = [...keyStore.disk.entries];
  for (let index = 0; index < text.length; index += 1) {
    // '7' becomes '8' and any other character becomes '7', so the text differs at every index.
    // Each round starts from the untouched `text`, which keeps it to one wrong character.
    const changed = text[index] === '7' ? '8' : '7';
    keyStore.disk.entries.set(key, text.slice(0, index) + changed + text.slice(index + 1));
    await expect(
      keyStore.call('hd_store_export', messages.exportStore, { id, password: PASSWORD }),
    ).rejects.toThrow(/^your_wallet_data_damaged$/);
  }
});

it('notices an address that was exchanged with its checksum', async () => {
  const { createVault } = await import('./vault/vault');
  const { scryptHere } = await import('./vault/scrypt');
  const { disk, WalletAPI, wallet } = await filledKeyStore();
  const vault = createVault({
    ...disk,
    randomBytes: (length) => new Uint8Array(length),
    runScrypt: scryptHere,
    cost: { N: 2, r: 8, p: 1 },
  });
  const store = await vault.find(wallet.id);
  const accounts = store.info.accounts.map((account) => ({ ...account, address: `0x${'ee'.repeat(20)}` }));
  // Saving through the vault gives the altered data a fitting checksum, so the damage check finds
  // nothing. The export still fails with the right password: the secret doesn't open beside a
  // foreign address.
  await vault.save({ ...store, info: { ...store.info, accounts } });
  await expect(WalletAPI.exportPrivateKey({ id: wallet.id, password: PASSWORD })).rejects.toThrow(
    'password_incorrect',
  );
});

describe('storage that others have written to', () => {
  const entryOf = (entries: Map<string, string>, id: string) =>
    [...entries.keys()].find((key) => key.endsWith(id)) ?? '';

  it('gives out no phrase under the name of another wallet', async () => {
    const { disk, WalletAPI, call, hdStore, identity } = await filledKeyStore();
    // The entry is copied whole, with its own valid checksum. Only the mismatch with the id it is
    // stored under can give it away.
    const other = disk.entries.get(entryOf(disk.entries, identity.identifier)) ?? '';
    disk.entries.set(entryOf(disk.entries, hdStore), other);
    const request = { id: hdStore, password: PASSWORD };
    await expect(call('hd_store_export', messages.exportStore, request)).rejects.toThrow(
      'your_wallet_data_damaged',
    );
    expect(await WalletAPI.exportIdentity({ ...identity, password: PASSWORD })).toEqual({ mnemonic: PHRASE });
  });

  it('lends an import over a held phrase no address', async () => {
    const keyStore = await filledKeyStore();
    const { disk, call, hdStore } = keyStore;
    const readAccounts = () => call('keystore_common_accounts', messages.accounts, { id: hdStore });
    const accounts = await readAccounts();
    const entry = entryOf(disk.entries, hdStore);
    // The stored text is 16 characters of checksum followed by JSON. After the edit, the first 16
    // hex digits of the new SHA-256 go in front, so that the entry counts as intact.
    const json = (disk.entries.get(entry) ?? '')
      .slice(16)
      .replaceAll(accounts.accounts[0]?.address ?? '', 'T-foreign');
    const checksum = createHash('sha256').update(json).digest('hex').slice(0, 16);
    disk.entries.set(entry, checksum + json);
    // This proves that the edit took effect and the forged address is read back. The import must
    // then compute the addresses from the phrase and not take over the stored ones.
    expect(await readAccounts()).not.toEqual(accounts);
    await importPhrase(keyStore, NEW_PASSWORD, true);
    expect(await readAccounts()).toEqual(accounts);
  });

  it('locks no wallet with a broken journal', async () => {
    const keyStore = await filledKeyStore();
    keyStore.disk.entries.set('keyStoreJournal', 'half a jour');
    // No expectation is needed, as a rejection fails the test. The import that follows writes, and
    // must also clear the unreadable journal away.
    await keyStore.WalletAPI.verifyPassword({ id: keyStore.wallet.id, password: PASSWORD });
    await importPhrase(keyStore, NEW_PASSWORD, true);
    expect([...keyStore.disk.entries.keys()]).not.toContain('keyStoreJournal');
  });
});

it('keeps the changes of calls that run at once', async () => {
  const keyStore = testKeyStore();
  const [first, second] = await Promise.all([
    importPhrase(keyStore, PASSWORD, true),
    importPhrase(keyStore, PASSWORD, true),
  ]);
  expect(first.id).toBe(second.id);
  const derivations = [
    tron,
    { chainType: 'NERVOS', path: "m/44'/309'/0'/0/0", network: 'MAINNET' },
    { chainType: 'TEZOS', path: "m/44'/1729'/0'/0'", curve: 'ED25519' },
  ];
  // Three calls change one store at the same time. If one read it before another had saved, the
  // later save would drop an account. The expected order also shows that they are served in turn.
  await Promise.all(
    derivations.map((derivation) =>
      keyStore.call('keystore_common_derive', messages.derive, {
        id: first.id,
        password: PASSWORD,
        derivations: [derivation],
      }),
    ),
  );
  const { accounts } = await keyStore.call('keystore_common_accounts', messages.accounts, { id: first.id });
  expect(accounts.map(({ chainType }) => chainType)).toEqual(['TRON', 'NERVOS', 'TEZOS']);
});

it('stores and reports no secret in clear', async () => {
  const { disk, safe, WalletAPI, KpxAPI, identity, hdStore, wallet } = await filledKeyStore();
  await WalletAPI.cacheDerivedKey({ id: wallet.id, password: PASSWORD });
  const stored = [...disk.entries.values(), ...[...safe.entries.values()].map(({ value }) => value)].join();
  // 'junk' is the one word that the phrase doesn't repeat. 'ERER' is three bytes 0x11 in Base64,
  // so the private key would be found in that form as well as in hex.
  const secrets = ['junk', '11'.repeat(32), PASSWORD, Buffer.from(PASSWORD).toString('hex'), 'ERER'];
  for (const secret of secrets) expect(stored).not.toContain(secret);

  const failures = await Promise.allSettled([
    WalletAPI.importWalletFromMnemonic({
      ...ethereum,
      ...labels,
      mnemonic: `${PHRASE} secretword`,
      password: 'x',
      overwrite: true,
    }),
    WalletAPI.existsPrivateKey({ ...ethereum, privateKey: 'secretword' }),
    WalletAPI.importWalletFromKeystore({
      ...ethereum,
      ...labels,
      keystore: '{"secretword',
      password: 'x',
      overwrite: true,
    }),
    WalletAPI.exportIdentity({ identifier: identity.identifier, password: 'secretword' }),
    WalletAPI.signTransaction({ id: wallet.id, password: PASSWORD, chainId: 1, data: 'secretword' }),
    KpxAPI.callKpxApi('secretword'),
    WalletAPI.verifyPassword({ id: hdStore, password: 'secretword' }),
  ]);
  for (const failure of failures) {
    expect(failure.status).toBe('rejected');
    // The stack includes the message. The hex form is checked too because the newer bridge rejects
    // with a hex-encoded message.
    const text = failure.status === 'rejected' ? String(failure.reason.stack) : '';
    expect(text).not.toContain('secretword');
    expect(text).not.toContain(Buffer.from('secretword').toString('hex'));
  }
});

describe('biometric signing', () => {
  const message = { data: 'hello', isHex: false, password: '' };

  it('signs with the key that the prompt releases', async () => {
    const { WalletAPI, safe, wallet } = await filledKeyStore();
    const bySecret = await WalletAPI.personalSign({ ...message, id: wallet.id, password: PASSWORD });
    const cached = await WalletAPI.cacheDerivedKey({ id: wallet.id, password: PASSWORD });
    expect(cached).toEqual({ id: wallet.id, enableDerivedKey: true, mode: 'fingerprint' });
    const { derivedKey } = await WalletAPI.getDerivedKey({ id: wallet.id });
    // One prompt for storing the key and one for reading it back.
    expect(safe.device.prompts).toBe(2);
    expect(await WalletAPI.personalSign({ ...message, id: wallet.id, derivedKey })).toBe(bySecret);
  });

  it('names what is wrong', async () => {
    const { WalletAPI, safe, wallet } = await filledKeyStore();
    const { id } = wallet;
    const cache = (password = PASSWORD) => WalletAPI.cacheDerivedKey({ id, password });
    await expect(WalletAPI.getDerivedKey({ id })).rejects.toThrow('keychain_item_not_found');
    await expect(cache('wrong')).rejects.toThrow('password_incorrect');
    safe.device.answer = 'biometrics_cancel';
    await expect(cache()).rejects.toThrow('biometrics_cancel');
    safe.device.answer = '';
    await cache();
    // The cancelled attempt left nothing behind, or the `cache()` before this line would already
    // have failed as a duplicate.
    await expect(cache()).rejects.toThrow('keychain_duplicate');
    safe.device.answer = 'biometrics_timeout';
    await expect(WalletAPI.getDerivedKey({ id })).rejects.toThrow('biometrics_timeout');
    safe.device.answer = 'Key permanently invalidated';
    await expect(WalletAPI.getDerivedKey({ id })).rejects.toThrow('keystore_key_error');
    safe.device.answer = '';
    // Caching works again without a duplicate error, so the invalidated key must have been dropped
    // when reading it failed.
    await cache();

    const { derivedKey } = await WalletAPI.getDerivedKey({ id });
    // A derived key is bound to the password it came from. After the change the cached one is
    // gone, and even the copy held here no longer signs.
    await WalletAPI.changePassword({ id, oldPassword: PASSWORD, newPassword: NEW_PASSWORD });
    await expect(WalletAPI.getDerivedKey({ id })).rejects.toThrow('keychain_item_not_found');
    await expect(WalletAPI.personalSign({ ...message, id, derivedKey })).rejects.toThrow(
      'keystore_key_error',
    );
    await cache(NEW_PASSWORD);
    await WalletAPI.deleteDerivedKey(id);
    await expect(WalletAPI.getDerivedKey({ id })).rejects.toThrow('keychain_item_not_found');
  });

  it('starts anew where the device still has the key of an earlier installation', async () => {
    const safe = memorySecureStorage();
    // Each call builds a key store on a new disk over the same secure storage, as after a
    // reinstallation. The leftover key must neither block the caching nor be given out.
    const cache = async (password: string) => {
      const keyStore = testKeyStore({ safe });
      const { id } = await importPhrase(keyStore, password);
      await keyStore.WalletAPI.cacheDerivedKey({ id, password });
      return keyStore.WalletAPI.getDerivedKey({ id });
    };
    const { derivedKey } = await cache(PASSWORD);
    expect((await cache(PASSWORD)).derivedKey).not.toBe(derivedKey);
  });

  it('is refused on a device without biometrics', async () => {
    const safe = memorySecureStorage();
    safe.device.mode = 'none';
    const keyStore = testKeyStore({ safe });
    const { id } = await importPhrase(keyStore);
    expect(await keyStore.WalletAPI.checkBiometricMode()).toBe('');
    await expect(
      keyStore.call('cache_derived_key', ['api.WalletKeyParam', 'api.CacheDerivedKeyResult'], {
        id,
        password: PASSWORD,
      }),
    ).rejects.toThrow('biometrics_auth_failed');
  });
});
