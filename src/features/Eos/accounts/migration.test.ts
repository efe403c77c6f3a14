import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { PrivateKey } from '@wharfkit/antelope';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { getAccount } from '@/chains/eos/node';
import { eosApi } from '@/chains/providers/providers';
import type { WalletRecord } from '@/store/models/types';
import { type EosTxPayload, handleAuthority } from '@/wallet/eos/transactions';
import { type LocalNetwork, startLocalNetwork } from '../../../../local/network';
import { createEosAccount } from '../../../../local/services/eosAccounts';
import { getMigration, settleMigration } from './migration';

const app = vi.hoisted(() => ({ dispatched: [] as object[] }));
vi.mock('@/i18n/translate', () => ({ t: (key: string) => key, tt: (key: string) => key }));
vi.mock('@/store/storeAccessor', () => ({ dispatch: (action: object) => app.dispatched.push(action) }));
vi.mock('@/store/localData/globalSelectors', () => ({ selectIsOffline: () => false }));
vi.mock('@/store/wallets/walletActions', () => ({
  migrateEOSAccount: (id: string, mode: string) => ({ id, mode }),
  updateWallet: (fields: object) => fields,
}));
vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: {} }));
vi.mock('@/wallet/transfer/transfer', () => ({ getWalletAndAssetToken: () => ({}) }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: () => {} }));
vi.mock('@/ui/dialog/showBottomConfirm', () => ({ showBottomConfirm: () => {} }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: {} }));

const CHAIN_ID = 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906';
const ALICE = 'alice1234512';

const keys = new Map<string, PrivateKey>();
const makeKey = () => {
  const secret = PrivateKey.generate('K1');
  const publicKey = String(secret.toPublic().toLegacyString());
  keys.set(publicKey, secret);
  return publicKey;
};
const [oldKey, newOwner, newActive] = [makeKey(), makeKey(), makeKey()];

const imported = { publicKey: oldKey, derivedMode: 'IMPORTED' };
const derive = (publicKey: string) => ({ publicKey, derivedMode: 'PATH_DIRECTLY' });
const wallet = {
  id: `EOS-${ALICE}`,
  chainType: 'EOS',
  address: ALICE,
  publicKeys: [imported, derive(newOwner), derive(newActive)],
} as unknown as WalletRecord;

let local: LocalNetwork;
beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  eosApi.setProvider(`${local.url}/nodes/eosio-aca376f206b8fc25a6ed44dbdc66547c`);
  createEosAccount(local.state, ALICE, { owner: oldKey, active: oldKey }, 5);
  createEosAccount(local.state, 'bob123451234', { owner: oldKey, active: oldKey });
});
afterAll(() => local.close());

/** Signs with the key that the wallet chooses by the permissions that it knows; answers that key. */
async function send(request: EosTxPayload, permissions: WalletRecord['permissions']) {
  const { actions, publicKeys } = handleAuthority(request, { ...wallet, permissions });
  const serializedTransaction = (await eosApi.api?.buildTransaction(actions)) ?? '';
  const content = concatBytes(hexToBytes(CHAIN_ID), hexToBytes(serializedTransaction), new Uint8Array(32));
  const signatures = publicKeys.map((key) => String(keys.get(key)?.signDigest(sha256(content))));
  await eosApi.jsonRpc?.push_transaction({ signatures, serializedTransaction });
  return publicKeys;
}

it.each([[['TEXT']], [[imported]], [[]]])(
  'sends nothing while the new keys are unknown: %j',
  (publicKeys) => {
    expect(getMigration({ ...wallet, publicKeys })).toBeUndefined();
  },
);

it('hands the account from an imported key to those of the phrase, which sign from then on', async () => {
  const before = await getAccount(ALICE);
  expect(await settleMigration(wallet)).toBe(false);
  expect(app.dispatched).toEqual([]);

  expect(await send(getMigration(wallet) as EosTxPayload, before.permissions)).toEqual([oldKey]);
  expect(await settleMigration(wallet)).toBe(true);
  const { permissions } = await getAccount(ALICE);
  expect(app.dispatched).toEqual([
    { id: wallet.id, mode: 'PATH_DIRECTLY' },
    { id: wallet.id, chainType: 'EOS', permissions },
  ]);

  const data = { from: ALICE, to: 'bob123451234', quantity: '1.0000 EOS', memo: '' };
  const payment = {
    payinfo: { from: ALICE, contractAddress: '' },
    actions: [{ account: 'eosio.token', name: 'transfer', data }],
  };
  await expect(send(payment, before.permissions)).rejects.toThrow('does not have signatures');
  expect(await send(payment, permissions)).toEqual([newActive]);
});
