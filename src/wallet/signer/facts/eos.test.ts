import { PrivateKey } from '@wharfkit/antelope';
import { beforeEach, expect, test } from 'vitest';
import { createEosTransactionApi, type EosAction } from '@/chains/providers/eosTransactions';
import { eosApi } from '@/chains/providers/providers';
import { dispatch } from '@/store/storeAccessor';
import { eos, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import type { TransactionOf } from '@/wallet/signer/requests';
import { seal } from '@/wallet/signer/seal';
import { findMainPayment, findReceivers, formatPayment } from './facts';
import { readFacts } from './readFacts';

const ALICE = 'alice1234512';
const BOB = 'bob123451234';
const makeKey = () => String(PrivateKey.generate('K1').toPublic().toLegacyString());
const [own, partner, thief] = [makeKey(), makeKey(), makeKey()] as [string, string, string];

/** What the chain's contracts say of actions that the app builds none of. */
const actions = {
  linkauth: ['account', 'code', 'type', 'requirement'],
  approve: ['proposer', 'proposal_name'],
};
const abi = {
  structs: Object.entries(actions).map(([name, fields]) => ({
    name,
    base: '',
    fields: fields.map((field) => ({ name: field, type: 'name' })),
  })),
  actions: Object.keys(actions).map((name) => ({ name, type: name, ricardian_contract: '' })),
};

const ofKeys = (...keys: string[]) => ({
  threshold: 1,
  keys: keys.map((key) => ({ key, weight: 1 })).sort((one, other) => (one.key < other.key ? -1 : 1)),
  accounts: [],
  waits: [],
});

beforeEach(() => {
  startWalletStore();
  eosApi.api = createEosTransactionApi({ get_abi: async () => ({ abi }) } as never);
  const permissions = [
    { perm_name: 'active', required_auth: ofKeys(own, partner) },
    { perm_name: 'owner', required_auth: ofKeys(own) },
    { perm_name: 'game', required_auth: ofKeys(thief) },
  ];
  const wallet = { chainType: 'EOS' as const, address: ALICE, publicKeys: [own], permissions };
  dispatch(createWallet({ wallet, network: eos }));
});

const authorization = [{ actor: ALICE, permission: 'active' }];
const act = (name: string, data: object, account = 'eosio'): EosAction => ({
  ...{ account, name, authorization },
  data: data as EosAction['data'],
});
const pay = (quantity: string, to = BOB, account = 'eosio.token') =>
  act('transfer', { from: ALICE, to, quantity, memo: `for ${to}` }, account);

async function read(actions: EosAction[], told = actions) {
  const header = { expiration: '2026-01-01T00:00:00', ref_block_num: 1, ref_block_prefix: 1 };
  const txHex = (await eosApi.api?.serializeTransaction({ ...header, actions })) ?? '';
  const request = {
    chainType: 'EOS',
    address: ALICE,
    chainId: eos.chainId,
    transactions: [{ txHex }],
    txHex,
  };
  return readFacts(seal({ ...request, tr: { ...header, actions: told } } as unknown as TransactionOf));
}

test('all transfers of an EOS transaction are named, with payee and memo', async () => {
  const facts = await read([
    pay('1.0000 EOS'),
    pay('25.50 GEM', 'carol1234512', 'gemtokens123'),
    pay('2.0000 EOS'),
  ]);
  const shown = facts.deeds.map((deed) => deed.kind === 'payment' && [formatPayment(deed), deed.to]);
  expect(shown).toEqual([
    ['1.0000 EOS', BOB],
    ['25.50 GEM', 'carol1234512'],
    ['2.0000 EOS', BOB],
  ]);
  expect(facts.deeds[1]).toMatchObject({
    operation: {
      rows: expect.arrayContaining([
        ['memo', 'for carol1234512'],
        ['contract', 'gemtokens123'],
      ]),
    },
  });
  expect(findMainPayment(facts)).toMatchObject({ amount: '30000', to: BOB });
});

test('an EOS transaction that is told otherwise than it is signed is refused', async () => {
  await expect(read([pay('1.0000 EOS')], [pay('0.0001 EOS')])).rejects.toThrow('invalid_tx');
  await expect(read([pay('1.0000 EOS'), pay('1.0000 EOS')], [pay('1.0000 EOS')])).rejects.toThrow(
    'invalid_tx',
  );
});

test('who gets a collectible counts as its receiver', async () => {
  const fields = [
    { name: 'from', type: 'name' },
    { name: 'to', type: 'name' },
    { name: 'asset_ids', type: 'uint64[]' },
    { name: 'memo', type: 'string' },
  ];
  const abi = {
    structs: [{ name: 'transfer', base: '', fields }],
    actions: [{ name: 'transfer', type: 'transfer', ricardian_contract: '' }],
  };
  eosApi.api = createEosTransactionApi({ get_abi: async () => ({ abi }) } as never);
  const data = { from: ALICE, to: BOB, asset_ids: ['7'], memo: '' };
  const facts = await read([act('transfer', data, 'atomicassets')]);
  expect(facts.deeds).toMatchObject([{ kind: 'action', name: 'transfer' }]);
  expect(findReceivers(facts)).toEqual([BOB]);
});

test('coins that buy memory or are staked count as paid', async () => {
  const stake = { stake_net_quantity: '0.5000 EOS', stake_cpu_quantity: '1.0000 EOS', transfer: true };
  const facts = await read([
    act('buyram', { payer: ALICE, receiver: BOB, quant: '2.0000 EOS' }),
    act('delegatebw', { from: ALICE, receiver: BOB, ...stake }),
  ]);
  expect(findMainPayment(facts)).toMatchObject({
    amount: '35000',
    to: BOB,
    asset: { contract: 'EOS@eosio.token' },
  });
});

const update = (auth: object, permission = 'active') =>
  act('updateauth', { account: ALICE, permission, parent: 'owner', auth });
const toAccount = (actor: string, permission = 'active') => ({
  ...ofKeys(own),
  accounts: [{ permission: { actor, permission }, weight: 1 }],
});
const link = (requirement: string) =>
  act('linkauth', { account: ALICE, code: 'eosio.token', type: 'transfer', requirement });
test.each<[string, EosAction, number | undefined]>([
  ['the same keys', update(ofKeys(own, partner)), undefined],
  ['a key of somebody else', update(ofKeys(own, thief)), 1],
  ['a key that had only another permission', update(ofKeys(own, partner), 'owner'), 1],
  ['the partner alone', update(ofKeys(partner)), 1],
  ['fewer keys than before', update({ ...ofKeys(own, partner), threshold: 2 }), undefined],
  ['another account', update(toAccount(BOB)), 1],
  ['the account itself', update(toAccount(ALICE)), undefined],
  ['the code of a contract', update(toAccount(ALICE, 'eosio.code')), 1],
  ['its own permission', link('owner'), undefined],
  ['a permission of somebody else', link('game'), 1],
  ['a permission that the wallet does not know', link('unknown'), 0],
  [
    'whatever somebody proposes in its name',
    act('approve', { proposer: BOB, proposal_name: 'airdrop' }, 'eosio.msig'),
    1,
  ],
  [
    'nobody by a contract of its own',
    act('approve', { proposer: BOB, proposal_name: 'a' }, 'game'),
    undefined,
  ],
])('an EOS account that is opened to %s', async (_name, action, count) => {
  const { deeds } = await read([action]);
  const [deed] = deeds;
  expect(deed?.kind === 'action' && deed.holders?.length).toBe(count);
});
