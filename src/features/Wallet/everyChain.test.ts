/*
 * Takes a wallet of each chain through its whole life: it is drafted, recorded, exported in each
 * way on offer, removed, and imported back from each export with the same address. The app's own
 * functions do the work on top of test key stores and a store started anew for each test. EOS is
 * tested apart, because its wallet needs a registered account, and a local network answers which
 * accounts belong to a key. Wallets are removed between imports, so an address found afterwards
 * comes from the import and not from an earlier step.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { decodeFromCAIP2 } from '@/base/caip2';
import { type ChainType, isBitcoin } from '@/base/chainTypes';
import { eosApi } from '@/chains/providers/providers';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { EosKeyPair } from '@/native/keyStore/legacy/types';
import { PASSWORD, PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { getChainPath, HW_EOS_DEFAULT_PATH, WALLET_TYPES } from '@/store/wallets/paths';
import type { NewWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { removeWallet } from '@/wallet/accounts/deleteWallet';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { createEosAccount } from '../../../local/services/eosAccounts';
import { draftWallet } from './create/newWallet';
import { type EosKey, fromMnemonic, fromPrivateKey, importAccount } from './import/eosKeys';
import { importKeystore, importMnemonic, importPrivateKey } from './import/importKey';
import { exportKey, getExports, type KeyKind } from './manage/exportKey';
import { recordWallet } from './recordWallet';

/**
 * Hoisted for the vi.mock factories, which run before the imports. The key stores are put in
 * before each test and looked up by name at each call.
 */
const app = vi.hoisted(() => ({ parts: {} as Record<string, unknown> }));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));

const EOS = 'EOS';
const values = { name: 'savings', password: PASSWORD, passwordHint: 'a horse' };
/**
 * Entries without a chain turn into an empty array, which flatMap leaves out.
 */
const chains = WALLET_TYPES.flatMap(({ chainType }) => chainType || []);

beforeEach(() => {
  Object.assign(app.parts, testKeyStore());
  startStore(
    networks.map((network) => {
      // The built-in networks get their id and chain id from the CAIP-2 name: eip155:1 gives that
      // whole text as id and 1 as chain id. Without the chain id, the lookups of derivation paths
      // below would have nothing to go by.
      const place = { id: network.caip2, chainId: decodeFromCAIP2(network.caip2)?.chainId };
      return { ...network, ...place } as NetworkRecord;
    }),
  );
});

/**
 * Stores the wallet as the app does and returns the record made from it. It takes the last of the
 * list, so it relies on new wallets being added at the end. The throws also narrow the types for
 * the callers.
 */
function record(wallet: NewWallet | undefined): WalletRecord {
  if (!wallet) throw new Error('Nothing was imported');
  recordWallet(wallet);
  const stored = selectAllWallets().at(-1);
  if (!stored) throw new Error('Nothing was stored');
  return stored;
}

/**
 * Sends a secret to the import that fits its kind. Only the mnemonic import needs the path, since
 * a phrase yields many keys. For Bitcoin, path and isP2WPKH have to match the address type the
 * wallet was drafted with, or the same phrase would give a different address.
 */
function importBack(chainType: ChainType, kind: KeyKind, secret: string) {
  const order = { chainType, password: PASSWORD, passwordHint: '', isP2WPKH: true };
  const chainId = selectDefaultNetworkByEnv(chainType)?.chainId ?? '';
  const path = getChainPath(chainId, chainType, isBitcoin(chainType) ? 'P2WPKH' : 'NONE') ?? '';
  if (kind === 'keystore') return importKeystore({ ...order, keystore: secret }, () => {});
  return kind === 'mnemonic'
    ? importMnemonic({ ...order, mnemonic: secret, path }, () => {})
    : importPrivateKey({ ...order, privateKey: secret }, () => {});
}

/**
 * What each chain is expected to export, with the backup first. Chains not named here must offer
 * mnemonic and privatekey, and the order counts in the comparison.
 */
const backups: Partial<Record<ChainType, KeyKind[]>> = {
  ETHEREUM: ['mnemonic', 'keystore', 'privatekey'],
  BITCOIN: ['mnemonic'],
  COSMOS: ['mnemonic'],
  NERVOS: ['mnemonic'],
  KUSAMA: ['mnemonic'],
  POLKADOT: ['mnemonic'],
};

it.each(chains.filter((chainType) => chainType !== EOS))(
  'a new %s wallet comes back with its address from all that it exports',
  async (chainType) => {
    const { mnemonic, complete } = await draftWallet(chainType, values);
    const wallet = record(await complete());
    expect(wallet).toMatchObject({ name: 'savings', source: 'MNEMONIC', meta: 'SourceInit' });
    const { backup, others } = getExports(wallet);
    // The backup is put first, so secrets[0] below is the phrase and can be compared with the
    // draft's.
    const kinds = [...(backup ? [backup] : []), ...others];
    expect(kinds).toEqual(backups[chainType] ?? ['mnemonic', 'privatekey']);
    // All secrets are read while the wallet still exists, as they are needed after its removal.
    const secrets = await Promise.all(
      kinds.map(async (kind) => String(await exportKey(kind, wallet, PASSWORD))),
    );
    expect(secrets[0]).toBe(mnemonic);

    // A wrong password must leave the wallet in place, which the removal with the right one then
    // confirms.
    await expect(removeWallet(wallet, 'wrong')).rejects.toThrow('password_incorrect');
    expect(await removeWallet(wallet, PASSWORD)).toBe(false);
    expect(selectAllWallets()).toEqual([]);
    // Each kind is tried alone. The index pairs it with its secret, as Promise.all keeps the order
    // of kinds.
    for (const [index, kind] of kinds.entries()) {
      const back = record(await importBack(chainType, kind, secrets[index] ?? ''));
      expect(back.address).toBe(wallet.address);
      await removeWallet(back, PASSWORD);
    }
  },
);

describe('an EOS wallet', () => {
  const ACCOUNT = 'alice1234512';
  let local: LocalNetwork;
  beforeAll(async () => {
    // Port 0 lets the system pick a free port, so the address of the node can be put together only
    // after the start.
    local = await startLocalNetwork({ port: 0 });
    eosApi.setProvider(`${local.url}/nodes/eosio-aca376f206b8fc25a6ed44dbdc66547c`);
  });
  afterAll(() => local.close());

  it('begins with a registered account and comes back with it from all that it exports', async () => {
    const place = { mnemonic: PHRASE, path: HW_EOS_DEFAULT_PATH };
    // Derived from the same phrase and path as the import below, so the account registered next is
    // the one that import has to find.
    const key = await legacyKeyStore.mnemonicToPublicKey({ ...place, encodeTo: 'eos' });
    // Owner and active share one key, which is why the export further down must give exactly one
    // pair.
    createEosAccount(local.state, ACCOUNT, { owner: key ?? '', active: key ?? '' });
    const password = { password: PASSWORD, passwordConfirm: PASSWORD, passwordHint: '' };
    // Hides the outer importBack within this test. An EOS import first asks the node for the
    // accounts of the key, then imports the one chosen by name.
    const importBack = async (eosKey: EosKey) => {
      expect(await eosKey.findNames()).toEqual([ACCOUNT]);
      return record(await importAccount(eosKey, ACCOUNT, password, () => {}));
    };

    const wallet = await importBack(fromMnemonic(PHRASE, HW_EOS_DEFAULT_PATH));
    expect(getExports(wallet)).toEqual({ backup: 'mnemonic', others: ['privatekey'] });
    const phrase = String(await exportKey('mnemonic', wallet, PASSWORD));
    const pairs = await exportKey('privatekey', wallet, PASSWORD);
    expect(pairs).toEqual([{ publicKey: key, privateKey: expect.any(String) }]);
    // The cast holds because the line before has checked that there is exactly one pair.
    const [{ privateKey }] = pairs as [EosKeyPair];
    await removeWallet(wallet, PASSWORD);

    // Uses the exported phrase and private key, not the constants the test began with, so a wrong
    // export would fail here.
    for (const eosKey of [fromMnemonic(phrase, HW_EOS_DEFAULT_PATH), fromPrivateKey(privateKey)]) {
      const back = await importBack(eosKey);
      // The address of an EOS wallet is its account name. The permissions must equal those of the
      // first import, whichever secret was used.
      expect(back).toMatchObject({ address: ACCOUNT, permissions: wallet.permissions });
      await removeWallet(back, PASSWORD);
      expect(selectAllWallets()).toEqual([]);
    }
  });
});
