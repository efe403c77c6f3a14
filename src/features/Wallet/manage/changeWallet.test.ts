/*
 * Runs the address type change, the exports, the removal and the sub-addresses of wallets against
 * a test key store and a real wallet store. The native modules are replaced by that key store, and
 * the Bitcoin server by a list that a test fills in. Most cases compare both sides after an
 * action, because a key and the records that refer to it by fileId must change together or be
 * brought back in line later.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE, testKeyStore, xpubSettings } from '@/native/keyStore/testKeyStore';
import { decryptXpub, encryptXpub, readXpubSettings } from '@/native/keyStore/xpub';
import type { SubAddress, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { getExportMode } from '@/store/wallets/sources';
import { bitcoin, mainnet, startWalletStore, tron } from '@/store/wallets/testStore';
import { createWallet, type NewWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { selectAllWallets, selectCurrentWalletId } from '@/store/wallets/walletSelectors';
import { removeWallet } from '@/wallet/accounts/deleteWallet';
import { deriveWalletByMnemonicUseKPX } from '@/wallet/accounts/identityWallets';
import { deriveInKeyStore, finishAddressTypes, switchAddressType } from './addressType';
import { cacheDerivedKey } from './derivedKey';
import { getExports } from './exportKey';
import { canAddAddress, fetchSubAddresses, findNextIndex, getChosenAddress } from './subAddresses';

/**
 * Both fields are read at the time of a call, so a test may replace parts or served as a whole
 * after the mocks are in place.
 */
const app = vi.hoisted(() => ({ parts: {} as Record<string, unknown>, served: [] as unknown[] }));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));
vi.mock('@/features/HardWallet/hardWalletService', () => ({}));
vi.mock('@/chains/bitcoin/walletServer', () => ({
  bitcoinClient: { getWalletAddresses: async () => app.served },
}));

beforeEach(() => {
  Object.assign(app.parts, testKeyStore());
  // Tezos borrows the Tron network with its own id and chain, so that two chains can share one
  // phrase in the removal test.
  startWalletStore([mainnet, bitcoin, tron, { ...tron, id: 'tezos', chainType: 'TEZOS', caip2: 'tezos:x' }]);
});

/**
 * Relies on the store appending new wallets at the end.
 */
const last = () => selectAllWallets().at(-1) as WalletRecord;

function record(wallet: NewWallet): WalletRecord {
  dispatch(createWallet({ wallet, network: wallet.chainType === 'BITCOIN' ? bitcoin : mainnet }));
  return last();
}

/**
 * Imports the phrase into the key store and then files the record, as two steps. The id in the
 * answer is that of the key, which the record keeps as fileId. Name, avatar and hint are set to
 * recognisable values so that a test can see them survive a change.
 */
async function makeBitcoinWallet(segWit: string): Promise<WalletRecord> {
  const path = segWit === 'NONE' ? "m/44'/0'/0'" : "m/49'/0'/0'";
  const spec = { chainType: 'BITCOIN', network: 'MAINNET', mnemonic: PHRASE, path, segWit };
  const labels = { name: '', password: PASSWORD, source: 'MNEMONIC', overwrite: false };
  const answer = await legacyKeyStore.importWalletFromMnemonic({ ...spec, ...labels });
  return record({ ...answer, fileId: answer.id, name: 'coins', avatar: '4', passwordHint: 'a horse' });
}

describe('the address type of a Bitcoin wallet', () => {
  it('changes for the right password alone, which ends biometric signing', async () => {
    const made = await makeBitcoinWallet('P2WPKH');
    await cacheDerivedKey(made, PASSWORD);
    // The flag is set on this copy alone; the stored record stays as made. switchAddressType reads
    // it from the wallet it is given, and without it would not delete the derived key.
    const wallet = { ...made, enableDK: true };
    const getDerivedKey = () => legacyKeyStore.getDerivedKey({ id: String(wallet.fileId) });

    await expect(switchAddressType(wallet, 'NONE', deriveInKeyStore(wallet, 'wrong'))).rejects.toThrow(
      'password_incorrect',
    );
    // Passes by not rejecting: after the wrong password the derived key is still held.
    await getDerivedKey();
    expect(selectAllWallets()).toEqual([made]);

    // The new address yields a new wallet id, so one record is created and the old one deleted.
    // The count stays at one, and the fileId still points to the same key.
    expect(await switchAddressType(wallet, 'NONE', deriveInKeyStore(wallet, PASSWORD))).toBe(true);
    await expect(getDerivedKey()).rejects.toThrow('keychain_item_not_found');
    expect(selectAllWallets()).toHaveLength(1);
    expect(last()).toMatchObject({
      address: expect.stringMatching(/^1/),
      fileId: wallet.fileId,
      segWit: 'NONE',
      exportMode: 'MNEMONIC',
      enableDK: false,
      ...{ name: 'coins', avatar: '4', passwordHint: 'a horse' },
    });
    expect(selectCurrentWalletId()).toBe(last().id);
  });

  it('is completed at the start after a change that was cut short', async () => {
    const wallet = await makeBitcoinWallet('P2WPKH');
    const current = record({ chainType: 'ETHEREUM', address: '0x1', source: 'WATCHING' });
    dispatch(switchCurrentWallet(current.id));
    // The key store and the record agree on the address at this point, so nothing may change.
    await finishAddressTypes();
    expect(selectAllWallets()).toEqual([wallet, current]);

    // Calling the derive function directly changes the key store and leaves the record behind,
    // which is the state after an app that ended halfway.
    const held = await deriveInKeyStore(wallet, PASSWORD)('NONE');
    await finishAddressTypes();
    expect(last()).toMatchObject({
      address: held?.address,
      segWit: 'NONE',
      fileId: wallet.fileId,
      name: 'coins',
    });
    // The completed wallet doesn't become the current one, because nobody awaits it and the user
    // had chosen another.
    expect([selectAllWallets().length, selectCurrentWalletId()]).toEqual([2, current.id]);
  });

  it('stays when another wallet already has the other address', async () => {
    // Both wallets come from the same phrase, so the first one, switched to NONE, arrives at the
    // address of the second, which has a different fileId.
    const wallet = await makeBitcoinWallet('P2WPKH');
    const other = await makeBitcoinWallet('NONE');
    const derive = deriveInKeyStore(wallet, PASSWORD);
    await expect(switchAddressType(wallet, 'NONE', derive)).rejects.toThrow('wallet_exists');
    expect(selectAllWallets()).toEqual([wallet, other]);
    const request = { id: String(wallet.fileId), externalIdx: 0 };
    // The key store had already switched when the clash was found. Its first external address
    // shows that it was switched back with the wallet's former type.
    expect((await legacyKeyStore.calcExternalAddress(request)).address).toBe(wallet.address);
  });
});

// toEqual treats a missing property and an undefined one alike, so the rows without backup also
// accept backup: undefined.
it.each<[ChainType, string, ReturnType<typeof getExports>]>([
  // The identity is backed up as a whole.
  ['ETHEREUM', 'NEW_IDENTITY', { others: ['keystore', 'privatekey'] }],
  ['ETHEREUM', 'PRIVATE', { backup: 'privatekey', others: ['keystore'] }],
  ['BITCOIN', 'WIF', { backup: 'privatekey', others: [] }],
  ['POLKADOT', 'KEYSTORE', { backup: 'keystore', others: [] }],
  ['ETHEREUM', 'WATCHING', { others: [] }],
  ['BITCOIN', 'TORVI', { others: [] }],
])('what a wallet of %s and %s exports', (chainType, source, exports) => {
  const wallet = { chainType, source, exportMode: getExportMode(chainType, source) } as WalletRecord;
  expect(getExports(wallet)).toEqual(exports);
});

describe('the removal of a wallet', () => {
  it('leaves a key that other wallets live from, and takes it with the last of them', async () => {
    const source = { mnemonic: PHRASE, password: PASSWORD, source: 'MNEMONIC' };
    // One phrase for two chains gives two records that depend on a single key.
    await deriveWalletByMnemonicUseKPX({ ...source, kpxChains: ['TRON', 'TEZOS'] });
    const [one, two] = selectAllWallets() as [WalletRecord, WalletRecord];
    dispatch(switchCurrentWallet(one.id));
    // Asks the key store by the phrase itself, so the answer doesn't depend on the records.
    const isHeld = async () =>
      (await callKeyStore('keystore_common_exists', { type: 0, value: PHRASE })).isExists;

    await expect(removeWallet(one, 'wrong')).rejects.toThrow('password_incorrect');
    expect(selectAllWallets()).toHaveLength(2);
    expect(await removeWallet(one, PASSWORD)).toBe(true);
    // The phrase must outlive the first removal, or the second wallet could no longer sign. The
    // current wallet moves on to the one that is left, and becomes null after the last.
    expect([selectCurrentWalletId(), await isHeld()]).toEqual([two.id, true]);
    expect(await removeWallet(two, PASSWORD)).toBe(false);
    expect([selectCurrentWalletId(), await isHeld()]).toEqual([null, false]);
  });

  it('asks no key store about a watched address', async () => {
    // No native module can be found now, so a call to the key store would fail the test.
    app.parts = {};
    const wallet = record({ chainType: 'ETHEREUM', address: '0x1', source: 'WATCHING' });
    expect(await removeWallet(wallet, '')).toBe(false);
  });

  it('completes one that was cut short, and takes the staking wallet of the address along', async () => {
    const address = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
    // No key has this fileId, as after a removal that took the key but not the record.
    const wallet = record({ chainType: 'ETHEREUM', address, source: 'PRIVATE', fileId: 'gone' });
    // The staking wallet has a key of its own and is tied to the first wallet by relatedAddress
    // alone. Removing the first must take both records and that key.
    await deriveWalletByMnemonicUseKPX(
      { mnemonic: PHRASE, password: PASSWORD, source: 'MNEMONIC', kpxChains: ['ETHEREUM2'] },
      (wallets) => wallets.map((staking) => ({ ...staking, relatedAddress: address })),
    );
    expect(selectAllWallets()).toHaveLength(2);
    expect(await removeWallet(wallet, PASSWORD)).toBe(false);
    expect(selectAllWallets()).toEqual([]);
    const phrase = { type: 0, value: PHRASE };
    expect((await callKeyStore('keystore_common_exists', phrase)).isExists).toBe(false);
  });
});

describe('the sub-addresses of a Bitcoin wallet', () => {
  it('are those that its own key gives', async () => {
    const wallet = await makeBitcoinWallet('P2WPKH');
    // Gives what an honest server would list: the address that the wallet's key really has at the
    // index.
    const derive = async (externalIdx: number) => ({
      ...(await legacyKeyStore.calcExternalAddress({ id: String(wallet.fileId), externalIdx })),
      used: false,
    });
    const [first, second] = [await derive(0), await derive(1)];
    // The address of index 0 under the path of index 2, so deriving 0/2 gives something else.
    const foreign = { ...first, derivedPath: '0/2' };
    // Beside the two above, the server names an empty entry, an address of another type and a path
    // without a usable index. Of the five, just the first passes.
    app.served = [first, foreign, null, { ...second, type: 'INTERNAL' }, { ...second, derivedPath: '0/x' }];
    expect(await fetchSubAddresses(wallet)).toEqual([first]);

    // The extended public key is encrypted anew with the settings that readXpubSettings returns,
    // so that a wallet with its keys on a device can be checked on the phone.
    const xpub = decryptXpub(wallet.encXPub ?? '', xpubSettings);
    const onDevice = { ...wallet, source: 'TORVI', encXPub: encryptXpub(xpub, readXpubSettings()) };
    expect(await fetchSubAddresses(onDevice)).toEqual([first]);
    // An earlier version has let the user choose whatever the server named.
    const choose = (externalAddress: SubAddress, fields = {}) =>
      getChosenAddress({ ...onDevice, externalAddress, ...fields });
    // The stored choice is checked again when it is read: index 1 holds, the mismatched address
    // gives undefined.
    expect([choose(second), choose(foreign)]).toEqual([second.address, undefined]);
    // Where the phone can't tell, the server's word stands.
    const unreadable = { encXPub: 'unreadable' };
    // Without a readable key the comparison falls away, so the mismatched entry comes through, but
    // the empty one, the INTERNAL one and the one with the bad path are still dropped.
    expect(await fetchSubAddresses({ ...onDevice, ...unreadable })).toEqual([first, foreign]);
    expect(choose(foreign, unreadable)).toBe(foreign.address);
  });

  const list = (indexes: number[], used = false): SubAddress[] =>
    indexes.map((index) => ({
      address: `a${index}`,
      derivedPath: `0/${index}`,
      type: 'EXTERNAL',
      used,
    }));
  // upTo(3) gives [0, 1, 2].
  const upTo = (length: number) => Array.from({ length }, (_, index) => index);

  // The next index follows the highest one listed and fills no gap: 0, 1 and 3 lead to 4. Twenty
  // unused addresses, 0 to 19, block a further one, while the same twenty once used do not.
  it.each([
    { listed: [], next: 0, isAllowed: true },
    { listed: list([0, 1, 3]), next: 4, isAllowed: true },
    { listed: list(upTo(20)), next: 20, isAllowed: false },
    { listed: list(upTo(20), true), next: 20, isAllowed: true },
    { listed: list(upTo(21)), next: 21, isAllowed: true },
  ])('grow by index $next', ({ listed, next, isAllowed }) => {
    expect([findNextIndex(listed), canAddAddress(listed)]).toEqual([next, isAllowed]);
  });
});
