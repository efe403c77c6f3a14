import { expect, it, vi } from 'vitest';
import { getMigration, settleMigration } from './migration';

const app = vi.hoisted(() => ({
  dispatched: [] as { type?: string }[],
  permissions: [] as { perm_name: string; required_auth: { keys: { key: string }[] } }[],
}));
vi.mock('@/i18n/translate', () => ({ t: (key: string) => key }));
vi.mock('@/store/storeAccessor', () => ({ dispatch: (action: object) => app.dispatched.push(action) }));
vi.mock('@/chains/eos/node', () => ({ getAccount: async () => ({ permissions: app.permissions }) }));
vi.mock('@/store/wallets/walletActions', () => ({
  migrateEOSAccount: (id: string, mode: string) => ({ id, mode }),
  updateWallet: (fields: object) => fields,
}));

const imported = { publicKey: 'OLD', derivedMode: 'IMPORTED' };
const derived = (publicKey: string) => ({ publicKey, derivedMode: 'PATH_DIRECTLY' });
const wallet = {
  id: 'EOS-alice',
  chainType: 'EOS' as const,
  address: 'alice',
  publicKeys: [imported, derived('NEW1'), derived('NEW2')],
};
const hold = (owner: string, active: string) => {
  app.permissions = Object.entries({ active, owner }).map(([perm_name, key]) => ({
    perm_name,
    required_auth: { keys: [{ key }] },
  }));
};

it('hands the account over to the keys of the phrase, the owner first', () => {
  const { actions = [], payinfo } = getMigration(wallet) ?? {};
  const told = actions.map(({ data }) => [data.permission, data.parent, data.auth]);
  const auth = (key: string) => ({ threshold: 1, keys: [{ key, weight: 1 }], accounts: [], waits: [] });
  expect(told).toEqual([
    ['owner', '', auth('NEW1')],
    ['active', 'owner', auth('NEW2')],
  ]);
  expect(payinfo?.permission).toBe('owner');
});

it.each([[['TEXT']], [[imported]], [[]]])(
  'sends nothing while the new keys are unknown: %j',
  (publicKeys) => {
    expect(getMigration({ ...wallet, publicKeys })).toBeUndefined();
  },
);

it('uses the new keys only when the chain shows both', async () => {
  hold('NEW1', 'OLD');
  expect(await settleMigration(wallet)).toBe(false);
  expect(app.dispatched).toEqual([]);
  hold('NEW1', 'NEW2');
  expect(await settleMigration(wallet)).toBe(true);
  expect(app.dispatched).toEqual([
    { id: 'EOS-alice', mode: 'PATH_DIRECTLY' },
    { id: 'EOS-alice', chainType: 'EOS', permissions: app.permissions },
  ]);
});
