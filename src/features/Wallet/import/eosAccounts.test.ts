import { beforeEach, expect, it, vi } from 'vitest';
import { DerivedMode } from '@/store/wallets/sources';
import { findStrangers, getAllEosAccountNameItems, handleImport, isValidAccountName } from './eosAccounts';

const app = vi.hoisted(() => ({
  names: {} as Record<string, string[]>,
  failing: [] as string[],
  getAccount: vi.fn(),
}));
vi.mock('@/chains/eos/node', () => ({
  getAccount: app.getAccount,
  getAccountNames: async (key: string) => {
    if (app.failing.includes(key)) throw new Error('network_request_failed');
    if (!app.names[key]) throw new Error('account_name_is_not_exist');
    return app.names[key];
  },
}));

const makeKeys = (mode: DerivedMode, ...keys: string[]) =>
  keys.map((publicKey) => ({ publicKey, derivedMode: mode }));
const wallet = {
  publicKeys: [...makeKeys(DerivedMode.PATH_DIRECTLY, 'A', 'B'), ...makeKeys(DerivedMode.HD_SHA256, 'C')],
};

const permit = (perm_name: string, keys: string[], accounts: unknown[] = [], waits: unknown[] = []) => ({
  perm_name,
  required_auth: { threshold: 2, keys: keys.map((key) => ({ key, weight: 2 })), accounts, waits },
});
const afterAnHour = (weight: number) => [{ wait_sec: 3600, weight }];
const permissions = [permit('active', ['B']), permit('owner', ['A'])];

beforeEach(() => {
  vi.clearAllMocks();
  app.failing = [];
  vi.useFakeTimers({ now: Date.UTC(2026, 0, 1) });
  return () => vi.useRealTimers();
});

it('lists each account that the keys control together', async () => {
  app.names = { A: ['alice', 'bob', 'carol'], B: ['carol', 'alice'], C: ['dave', 'alice'] };
  const [alice, carol] = ['alice', 'carol'].map((accountName) => ({ accountName, isNew: true }));
  const dave = { accountName: 'dave', isNew: false };
  expect(await getAllEosAccountNameItems(wallet)).toEqual({ items: [alice, carol, dave], isComplete: true });
  app.names = { C: ['dave'] };
  expect(await getAllEosAccountNameItems(wallet)).toEqual({ items: [dave], isComplete: true });
  expect((await getAllEosAccountNameItems({ publicKeys: ['C'] })).items).toEqual([{ ...dave, isNew: true }]);
});

it('takes a question that fails for no answer, and keeps what another one has found', async () => {
  app.names = { A: ['alice'], C: ['dave'] };
  app.failing = ['B'];
  const items = [{ accountName: 'dave', isNew: false }];
  expect(await getAllEosAccountNameItems(wallet)).toEqual({ items, isComplete: false });
});

it.each([
  ['the keys of the wallet', permissions, true],
  ['an owner with a second key', [permit('active', ['B']), permit('owner', ['A', 'X'])], false],
  ['another account that may act', [permit('active', ['B'], [{}]), permit('owner', ['A'])], false],
  [
    'an active key that waits replace',
    [permit('active', ['B'], [], afterAnHour(2)), permit('owner', ['A'])],
    false,
  ],
  ['waits that reach nothing', [permit('active', ['B'], [], afterAnHour(1)), permit('owner', ['A'])], true],
  ['a third permission', [...permissions, permit('games', ['B'])], true],
  ['a third permission that waits', [...permissions, permit('games', ['B'], [], afterAnHour(1))], false],
  ['keys in each other’s place', [permit('active', ['A']), permit('owner', ['B'])], false],
])('takes only an account that is in the hands of the wallet alone: %s', (_, found, isValid) => {
  expect(isValidAccountName(wallet, true, found)).toBe(isValid);
});

it('names everybody else who holds a further permission', () => {
  const shop = { permission: { actor: 'shop', permission: 'active' }, weight: 1 };
  const found = [...permissions, permit('claims', ['A', 'C']), permit('games', ['B', 'X'], [shop])];
  expect(findStrangers(wallet, found)).toEqual([
    { permission: 'games', holder: 'X' },
    { permission: 'games', holder: 'shop@active' },
  ]);
});

it('waits for nobody who has left', async () => {
  app.getAccount.mockResolvedValue({ created: new Date().toISOString().slice(0, -1), permissions });
  let isWanted = true;
  const check = handleImport(wallet, { accountName: 'alice', isNew: true }, () => isWanted);
  isWanted = false;
  await vi.advanceTimersByTimeAsync(1000);
  expect(await check).toMatchObject({ result: false });
});

it.each([
  ['as long as the account is young', 10_000, 33_000],
  ['never longer than the account can need, on a clock that runs behind', -3_600_000, 42_000],
])('waits %s', async (_, age, duration) => {
  const created = new Date(Date.now() - age).toISOString().slice(0, -1);
  app.getAccount.mockResolvedValue({ created, permissions });
  const done = vi.fn();
  void handleImport(wallet, { accountName: 'alice', isNew: true }).then(done);
  await vi.advanceTimersByTimeAsync(duration - 1);
  expect(done).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(done).toHaveBeenCalledWith(expect.objectContaining({ result: true, accountName: 'alice' }));
  expect(app.getAccount).toHaveBeenCalledTimes(2);
});
