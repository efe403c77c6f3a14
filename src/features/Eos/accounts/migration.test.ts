/*
 * Tests the move of an EOS account from an imported key to keys derived from the phrase, against a
 * local node that checks signatures. A migration request is built by getMigration, signed and
 * pushed by send, and then confirmed by settleMigration, which also updates the stored wallet. The
 * tests share one node, one store and one set of keys. The main test changes ALICE's permissions
 * on the node for good, so the last one creates an account of its own.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { PrivateKey } from '@wharfkit/antelope';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { getAccount } from '@/chains/eos/node';
import { eosApi } from '@/chains/providers/providers';
import { openFreshRealm } from '@/store/database/testRealm';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { eos, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { type EosTxPayload, handleAuthority } from '@/wallet/eos/transactions';
import { type LocalNetwork, startLocalNetwork } from '../../../../local/network';
import { createEosAccount } from '../../../../local/services/eosAccounts';
import { getMigration, settleMigration } from './migration';

// Vitest lifts these mocks above the imports, so the real signing, dialog and navigation modules
// are not loaded. The tests call none of them.
vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: {} }));
vi.mock('@/wallet/transfer/transfer', () => ({ getWalletAndAssetToken: () => ({}) }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: () => {} }));
vi.mock('@/ui/dialog/showBottomConfirm', () => ({ showBottomConfirm: () => {} }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: {} }));

/**
 * Part of each signed digest, so it has to match the chain the node checks against. Its first 32
 * digits also end the node's path in beforeAll.
 */
const CHAIN_ID = 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906';
const ALICE = 'alice1234512';

/**
 * Finds the secret for a public key, so that send can sign with whichever key the wallet chose.
 */
const keys = new Map<string, PrivateKey>();
const makeKey = () => {
  const secret = PrivateKey.generate('K1');
  const publicKey = String(secret.toPublic().toLegacyString());
  keys.set(publicKey, secret);
  return publicKey;
};
const [oldKey, newOwner, newActive] = [makeKey(), makeKey(), makeKey()];

const imported = { publicKey: oldKey, derivedMode: 'IMPORTED' };
/**
 * The derived mode is what sets the new keys apart from the imported one.
 */
const derive = (publicKey: string) => ({ publicKey, derivedMode: 'PATH_DIRECTLY' });
/**
 * The order of the derived keys matters: the first is expected to become the owner key and the
 * second the active key.
 */
const wallet = {
  id: `EOS-${ALICE}`,
  chainType: 'EOS',
  address: ALICE,
  publicKeys: [imported, derive(newOwner), derive(newActive)],
} as unknown as WalletRecord;

let local: LocalNetwork;
beforeAll(async () => {
  // Port 0 lets the system pick a free port, so the provider's address can be built only after the
  // start.
  local = await startLocalNetwork({ port: 0 });
  await openFreshRealm();
  eosApi.setProvider(`${local.url}/nodes/eosio-aca376f206b8fc25a6ed44dbdc66547c`);
  createEosAccount(local.state, ALICE, { owner: oldKey, active: oldKey }, 5);
  // The recipient of the transfer that ALICE signs later.
  createEosAccount(local.state, 'bob123451234', { owner: oldKey, active: oldKey });
});
afterAll(() => local.close());

/** Signs with the key that the wallet chooses by the permissions that it knows; answers that key. */
async function send(request: EosTxPayload, permissions: WalletRecord['permissions'], sender = wallet) {
  // The given permissions replace the wallet's own, so a test decides what the wallet believes,
  // whether or not it still holds on the chain.
  const { actions, publicKeys } = handleAuthority(request, { ...sender, permissions });
  const serializedTransaction = (await eosApi.api?.buildTransaction(actions)) ?? '';
  // An EOSIO signature covers the chain id, the serialized transaction and 32 bytes for the
  // context-free data, which are zero when there is none.
  const content = concatBytes(hexToBytes(CHAIN_ID), hexToBytes(serializedTransaction), new Uint8Array(32));
  const signatures = publicKeys.map((key) => String(keys.get(key)?.signDigest(sha256(content))));
  await eosApi.jsonRpc?.push_transaction({ signatures, serializedTransaction });
  return publicKeys;
}

/**
 * Collects the dispatched actions, so that a test can tell whether anything was written to the
 * store.
 */
const actions = startWalletStore();
dispatch(createWallet({ wallet, network: eos }));

// Each row is a list of arguments holding one list of keys: a bare text, only the imported key,
// and no key at all.
it.each([[['TEXT']], [[imported]], [[]]])(
  'sends nothing while the new keys are unknown: %j',
  async (publicKeys) => {
    expect(await getMigration({ ...wallet, publicKeys })).toBeUndefined();
  },
);

it('hands the account from an imported key to those of the phrase, which sign from then on', async () => {
  // Kept so that the old permissions can be tried again once the chain has new ones.
  const before = await getAccount(ALICE);
  // Drops earlier actions such as createWallet, so that the empty list below speaks for
  // settleMigration alone: with the old keys still on the chain it answers false and writes
  // nothing.
  actions.length = 0;
  expect(await settleMigration(wallet)).toBe(false);
  expect(actions).toEqual([]);

  const request = await getMigration(wallet);
  const auth = (key: string | undefined) => ({
    threshold: 1,
    keys: [{ key, weight: 1 }],
    accounts: [],
    waits: [],
  });
  expect(request?.previewType).toBeUndefined();
  expect(request?.actions.map(({ data }) => data)).toEqual([
    { account: ALICE, permission: 'owner', parent: '', auth: auth(newOwner) },
    { account: ALICE, permission: 'active', parent: 'owner', auth: auth(newActive) },
  ]);
  // Only the old key holds the permissions at this point, so it has to sign its own replacement.
  expect(await send(request as EosTxPayload, before.permissions)).toEqual([oldKey]);
  expect(await settleMigration(wallet)).toBe(true);
  const { permissions } = await getAccount(ALICE);
  expect(selectWalletById(wallet.id)).toMatchObject({ derivedMode: 'PATH_DIRECTLY', permissions });

  const data = { from: ALICE, to: 'bob123451234', quantity: '1.0000 EOS', memo: '' };
  const payment = {
    payinfo: { from: ALICE, contractAddress: '' },
    actions: [{ account: 'eosio.token', name: 'transfer', data }],
  };
  // With the old permissions the wallet still picks oldKey, which the node no longer accepts. With
  // the fresh ones it picks newActive.
  await expect(send(payment, before.permissions)).rejects.toThrow('does not have signatures');
  expect(await send(payment, permissions)).toEqual([newActive]);
});

it("puts the new keys in the places of the wallet's old ones and leaves others theirs", async () => {
  // Eight keys of weight 1 beside the wallet's own key, which the migration must leave alone.
  const partners = Array.from({ length: 8 }, () => ({ key: makeKey() ?? '', weight: 1 }));
  const carol = { ...wallet, id: 'EOS-carol1234512', address: 'carol1234512' };
  const { permissions } = createEosAccount(local.state, carol.address, { owner: oldKey, active: oldKey });
  const contract = { permission: { actor: carol.address, permission: 'eosio.code' }, weight: 1 };
  const wait = { wait_sec: 86_400, weight: 1 };
  // Object.assign changes the returned permissions in place. The active one gets a contract as a
  // further holder; the owner one becomes a shared authority with a waiting time.
  for (const { perm_name, required_auth } of permissions) {
    if (perm_name === 'active') Object.assign(required_auth, { accounts: [contract] });
    else {
      // oldKey weighs 2 against a threshold of 2, so it can sign the change without the partners.
      // The new owner key has to inherit that weight.
      const keys = [...partners, { key: oldKey, weight: 2 }];
      Object.assign(required_auth, { threshold: 2, keys, waits: [wait] });
    }
  }

  const request = await getMigration(carol);
  // ALICE's plain authorities gave no preview type; these shared ones ask for a preview of the
  // action.
  expect(request?.previewType).toBe('PreviewEosAction');
  await send(request as EosTxPayload, permissions, carol);
  const after = await getAccount(carol.address);
  const read = (name: string) => after.permissions.find(({ perm_name }) => perm_name === name)?.required_auth;
  expect(read('active')).toEqual({
    threshold: 1,
    keys: [{ key: newActive, weight: 1 }],
    accounts: [contract],
    waits: [],
  });
  expect(read('owner')).toMatchObject({ threshold: 2, accounts: [], waits: [wait] });
  // Compared as sets because the order of the keys within the authority is not what is tested.
  expect(new Set(read('owner')?.keys)).toEqual(new Set([...partners, { key: newOwner, weight: 2 }]));
  expect(await settleMigration(carol)).toBe(true);
});
