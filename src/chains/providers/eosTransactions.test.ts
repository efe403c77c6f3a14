import { Serializer } from '@wharfkit/antelope';
import { expect, test } from 'vitest';
import { contracts } from '../../../local/services/eosContracts';
import { createEosTransactionApi, type EosAction } from './eosTransactions';

type Contract = NonNullable<(typeof contracts)[string]>;

const tokenContract = contracts['eosio.token'] as Contract;
const systemContract = contracts.eosio as Contract;

const connect = (abi: object) =>
  createEosTransactionApi({ get_abi: async () => ({ account_name: '', abi }) } as never);

/** Pays to whom the memo names, and gives accounts to who asked last. */
const turnAround = (contract: Contract) => ({
  ...contract,
  structs: contract.structs.map((struct) => ({ ...struct, fields: struct.fields.toReversed() })),
});

const header = { expiration: '2030-01-01T00:00:00', ref_block_num: 1, ref_block_prefix: 1 };
const authorization = [{ actor: 'alice', permission: 'active' }];
const pack = (contract: Contract, action: EosAction) =>
  connect(contract).serializeTransaction({ ...header, actions: [action] });

const key = 'EOS6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5GDW5CV';
const authority = { threshold: 1, keys: [{ key, weight: 1 }], accounts: [], waits: [] };
const [from, receiver] = ['alice', 'bob'];

test.each<[string, string, EosAction['data']]>([
  ['eosio.token', 'transfer', { from, to: 'bob', quantity: '1.0000 EOS', memo: 'carol' }],
  ['pointstoken1', 'transfer', { from, to: 'bob', quantity: '25.00 POINT', memo: 'carol' }],
  ['eosio', 'buyram', { payer: from, receiver, quant: '1.0000 EOS' }],
  ['eosio', 'sellram', { account: from, bytes: 2048 }],
  [
    'eosio',
    'delegatebw',
    { from, receiver, stake_net_quantity: '1.0000 EOS', stake_cpu_quantity: '2.0000 EOS', transfer: true },
  ],
  [
    'eosio',
    'undelegatebw',
    { from, receiver, unstake_net_quantity: '1.0000 EOS', unstake_cpu_quantity: '2.0000 EOS' },
  ],
  ['eosio', 'newaccount', { creator: from, name: 'bob', owner: authority, active: authority }],
  ['eosio', 'updateauth', { account: from, permission: 'active', parent: 'owner', auth: authority }],
])('%s %s is packed and read alike, whatever the node tells of the contract', async (account, name, data) => {
  const honest = account === 'eosio' ? systemContract : tokenContract;
  const lying = turnAround(honest);
  const action = { account, name, authorization, data: { ...data, memo: data.memo ?? 'a note' } };
  const packed = await pack(lying, action);
  const bytes = Serializer.encode({ object: data, type: name, abi: honest }).hexString;
  expect(packed).toContain(bytes);

  const packedByPage = { ...action, data: bytes as never };
  expect(await pack(lying, packedByPage)).toBe(packed);

  const { actions } = await connect(lying).deserializeTransaction(packed);
  expect(Serializer.encode({ object: actions[0]?.data as object, type: name, abi: honest }).hexString).toBe(
    bytes,
  );
});

const makeContract = (fields: Record<string, string>): Contract => ({
  ...tokenContract,
  structs: [
    {
      name: 'transfer',
      base: '',
      fields: Object.entries(fields).map(([field, type]) => ({ name: field, type })),
    },
  ],
});

test.each<[string, Record<string, string>, EosAction['data']]>([
  [
    'other fields',
    { from: 'name', to: 'name', ids: 'uint64[]', memo: 'string' },
    { from, to: 'bob', ids: [7], memo: '' },
  ],
  [
    'one field more',
    { from: 'name', to: 'name', quantity: 'asset', memo: 'string', fee: 'asset' },
    { from, to: 'bob', quantity: '1.00 POINT', memo: '', fee: '0.01 POINT' },
  ],
  [
    'bytes that would be a coin without a name',
    { from: 'name', to: 'name', units: 'uint64', none: 'uint64', memo: 'string' },
    { from, to: 'bob', units: 5, none: 0, memo: '' },
  ],
])('a transfer with %s is what its contract says', async (_what, fields, data) => {
  const contract = makeContract(fields);
  const action = { account: 'collectibles', name: 'transfer', authorization, data };
  const packed = await pack(contract, action);
  expect(await connect(contract).deserializeTransaction(packed)).toMatchObject({ actions: [action] });
});
