import { beforeEach, expect, test, vi } from 'vitest';
import { makeTronTransaction, type TronTransaction } from '@/chains/providers/tronTransactions';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { startWalletStore, tron } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { packTransaction } from '@/wallet/decoding/tronPacking';
import { seal } from '@/wallet/signer/seal';
import { findReceivers } from './facts';
import { readFacts } from './readFacts';

const tokens = vi.hoisted(
  (): Record<string, object> => ({
    1002000: { symbol: 'BTT', decimal: 6, tokenType: 'trc10' },
    TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t: { symbol: 'U\nSDT', decimal: 6, tokenType: 'trc20' },
    TNPeeaaFB7K9cmo4uQpcU32zGK8G1NYqeL: { symbol: 'CAT', decimal: 0, tokenType: 'trc721' },
  }),
);
vi.mock('@/chains/tron/assets', () => {
  const find = async (address: string) => tokens[address] ?? Promise.reject(new Error('token_not_found'));
  return { getTRC10TokenByAddress: find, getTRC20TokenByAddress: find };
});

const USDT = {
  hex: '41a614f803b6fd780986a42c78ec9c7f77e6ded13c',
  text: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
};
const CAT = { hex: '418840e6c55b9ada326d211d818c34a994aeced808', text: 'TNPeeaaFB7K9cmo4uQpcU32zGK8G1NYqeL' };
const OWNER = {
  hex: '41d0b2b0ee2f8b4ab8bfa5c1ea5a8ee3b1c44d2a11',
  text: 'TUzhcdvVcfUfahi9zJxTnjP7pGMT9og2CY',
};
const EVE = { hex: `41${'12'.repeat(20)}`, text: 'TBckp5W67rgZ8kE5CArzqWgCpBHPqarGht' };

beforeEach(() => {
  startWalletStore();
  dispatch(createWallet({ wallet: { chainType: 'TRON', address: OWNER.text }, network: tron }));
});

const reference = { ref_block_bytes: '0001', ref_block_hash: '00'.repeat(8), expiration: 1, timestamp: 1 };
const build = (type: Parameters<typeof makeTronTransaction>[0], value: object) =>
  makeTronTransaction(type, { owner_address: OWNER.hex, ...value }, reference);
const pad = (text: string) => text.padStart(64, '0');
const call = (contract: string, methodId: string, ...words: (string | number)[]) =>
  build('TriggerSmartContract', {
    contract_address: contract,
    data:
      methodId +
      words.map((word) => pad(typeof word === 'number' ? word.toString(16) : word.slice(2))).join(''),
  });

const read = async (rawTx: TronTransaction) =>
  readFacts(seal({ chainType: 'TRON', address: OWNER.text, rawTx }));
const usdt = { symbol: 'U SDT', decimal: 6, contract: USDT.text };

test.each<[string, TronTransaction, object]>([
  [
    'TRX',
    build('TransferContract', { to_address: EVE.hex, amount: 1_500_000 }),
    { kind: 'payment', asset: { symbol: 'TRX', decimal: 6 }, amount: '1500000', to: EVE.text },
  ],
  [
    'a numbered token',
    build('TransferAssetContract', { to_address: EVE.hex, amount: 25, asset_name: '31303032303030' }),
    { kind: 'payment', asset: { symbol: 'BTT', decimal: 6 }, amount: '25', to: EVE.text },
  ],
  [
    'a token',
    call(USDT.hex, 'a9059cbb', EVE.hex, 7),
    { kind: 'payment', asset: usdt, amount: '7', to: EVE.text },
  ],
  [
    'a token, to an address with its mark, as nodes take it from pages',
    build('TriggerSmartContract', {
      contract_address: USDT.hex,
      data: `a9059cbb${pad(EVE.hex)}${pad('7')}`,
    }),
    { kind: 'payment', asset: usdt, amount: '7', to: EVE.text },
  ],
  [
    "another account's token",
    call(USDT.hex, '23b872dd', CAT.hex, EVE.hex, 7),
    { kind: 'payment', asset: usdt, amount: '7', from: CAT.text, to: EVE.text },
  ],
  [
    'a collectible',
    call(CAT.hex, '42842e0e', OWNER.hex, EVE.hex, 4711),
    { kind: 'payment', asset: { symbol: 'CAT' }, tokenId: '4711', to: EVE.text },
  ],
  [
    'a token that nobody knows',
    call(EVE.hex, 'a9059cbb', EVE.hex, 7),
    { kind: 'payment', asset: { symbol: EVE.text, contract: EVE.text }, amount: '7' },
  ],
  [
    'the right to a token',
    call(USDT.hex, '095ea7b3', EVE.hex, 7),
    { kind: 'right', asset: usdt, amount: '7', holder: EVE.text, isEnd: false },
  ],
  [
    'the right to a whole collection',
    call(CAT.hex, 'a22cb465', EVE.hex, 1),
    { kind: 'right', asset: { symbol: 'CAT' }, holder: EVE.text, isEnd: false },
  ],
  [
    'a call of another contract',
    call(EVE.hex, 'd505accf'),
    { kind: 'action', name: 'TriggerSmartContract', contract: EVE.text },
  ],
])('the bytes of a Tron transaction tell that it moves %s', async (_name, rawTx, deed) => {
  const { deeds } = await read(rawTx);
  expect(deeds).toMatchObject([deed]);
});

test("a token is named by the wallet's own record before the chain is asked", async () => {
  const place = { chainType: 'TRON', chainId: tron.chainId, walletAddress: OWNER.text } as const;
  dispatch(createAssetToken({ ...place, address: USDT.text, symbol: 'MINE', decimal: 2 }));
  const { deeds } = await read(call(USDT.hex, 'a9059cbb', EVE.hex, 7));
  expect(deeds).toMatchObject([{ asset: { symbol: 'MINE', decimal: 2 } }]);
});

/** A field of bytes in hexadecimal. */
const field = (number: number, hex: string) => {
  const toHex = (byte: number) => byte.toString(16).padStart(2, '0');
  const length = hex.length / 2;
  const size = length < 128 ? toHex(length) : toHex((length & 127) | 128) + toHex(length >> 7);
  return toHex((number << 3) | 2) + size + hex;
};

test('a memo is part of what a Tron transaction says', async () => {
  const rawTx = build('TransferContract', { to_address: EVE.hex, amount: 1 });
  const withMemo = (memo: string) =>
    read({ ...rawTx, raw_data_hex: rawTx.raw_data_hex + field(10, memo) }).then((facts) => facts.memo);
  expect(await withMemo(Buffer.from('order 12\nthanks').toString('hex'))).toBe('order 12\nthanks');
  expect(await withMemo('ff00')).toBe('ff00');
});

test('what the contracts that a Tron transaction calls may burn is its highest fee', async () => {
  const rawTx = build('TransferContract', { to_address: EVE.hex, amount: 1 });
  const { fee } = await read({ ...rawTx, raw_data_hex: `${rawTx.raw_data_hex}9001c0843d` });
  expect(fee).toMatchObject({ amount: '1000000', asset: { symbol: 'TRX' } });
});

test.each([
  ['to somebody else', [OWNER, EVE], [EVE.text]],
  ['to nobody else', [OWNER], undefined],
])('new permissions give a Tron account away %s', async (_name, members, holders) => {
  const keys = members.map(({ hex }) => field(7, `${field(1, hex)}1001`)).join('');
  const value = field(1, OWNER.hex) + field(2, `2001${keys}`);
  const contract = `082e${field(2, field(2, value))}`;
  const told = {
    type: 'AccountPermissionUpdateContract',
    parameter: { value: { owner_address: OWNER.hex } },
  };
  const rawTx = { raw_data: { contract: [told] }, raw_data_hex: field(11, contract) };
  const facts = await read(rawTx as unknown as TronTransaction);
  expect(facts.deeds).toMatchObject([{ name: told.type, ...(holders && { holders }) }]);
  expect(findReceivers(facts)).toEqual(holders ?? []);
});

const payment = build('TransferContract', { to_address: EVE.hex, amount: 1_000_000 });
const tell = (value: object, type = 'TransferContract') => ({
  type,
  parameter: { value: { owner_address: OWNER.hex, to_address: EVE.hex, amount: 1_000_000, ...value } },
});
test.each<[string, object[], boolean]>([
  ['as it is', [tell({})], true],
  ['with addresses for people', [tell({ to_address: EVE.text })], true],
  ['with another amount', [tell({ amount: 1 })], false],
  ['with another receiver', [tell({ to_address: USDT.hex })], false],
  ['as something else', [tell({}, 'FreezeBalanceContract')], false],
  ['with more actions', [tell({}), tell({})], false],
])('a Tron payment that the page describes %s', async (_name, contract, isTrue) => {
  const told = { ...payment, raw_data: { ...payment.raw_data, contract } } as unknown as TronTransaction;
  if (isTrue) expect((await read(told)).deeds).toMatchObject([{ amount: '1000000' }]);
  else await expect(read(told)).rejects.toThrow('invalid_tx');
});

test.each<[string, object, object[]]>([
  [
    'ParticipateAssetIssueContract',
    { to_address: EVE.text, asset_name: '1002000', amount: 9_000_000 },
    [
      { kind: 'payment', asset: { symbol: 'TRX' }, amount: '9000000', to: EVE.text },
      { kind: 'action', name: 'ParticipateAssetIssueContract', rows: [['asset_name', '1002000']] },
    ],
  ],
  [
    'DelegateResourceContract',
    { receiver_address: EVE.text, balance: 9_000_000, resource: 'ENERGY', lock: true },
    [{ kind: 'action', receivers: [EVE.text] }],
  ],
])('%s names who gets something by it', async (type, fields, deeds) => {
  const contract = [{ type, parameter: { value: { owner_address: OWNER.text, ...fields } } }];
  const raw_data = { contract, expiration: 1, timestamp: 1 };
  const rawTx = { visible: true, raw_data, raw_data_hex: packTransaction(raw_data, true) };
  const facts = await read(rawTx as unknown as TronTransaction);
  expect(facts.deeds).toMatchObject(deeds);
  expect(findReceivers(facts)).toEqual([EVE.text]);
});

test('a call of a token that ends too early is refused', async () => {
  await expect(read(call(USDT.hex, 'a9059cbb', EVE.hex))).rejects.toThrow('invalid_data');
});

test('a contract that is deployed gets the coins that go along', async () => {
  const new_contract = { origin_address: OWNER.hex, bytecode: '6001', call_value: 7, name: 'abcd' };
  const value = { owner_address: OWNER.hex, new_contract };
  const raw_data = { contract: [{ type: 'CreateSmartContract', parameter: { value } }] };
  const rawTx = { raw_data, raw_data_hex: packTransaction(raw_data) } as unknown as TronTransaction;
  const { deeds } = await read(rawTx);
  expect(deeds).toMatchObject([
    {
      kind: 'action',
      name: 'CreateSmartContract',
      rows: [
        ['contract_name', 'abcd'],
        ['bytecode', '6001'],
      ],
    },
    { kind: 'payment', asset: { symbol: 'TRX' }, amount: '7' },
  ]);
});
