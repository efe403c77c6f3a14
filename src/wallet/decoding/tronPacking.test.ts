import { createRequire } from 'node:module';
import { expect, test, vi } from 'vitest';
import { makeTronTransaction } from '@/chains/providers/tronTransactions';
import { type TronRawData, validRawTx } from './tronPacking';
import { isToldTruly, readTransaction, type TronContract } from './tronTransaction';

const OWNER = {
  hex: '41a614f803b6fd780986a42c78ec9c7f77e6ded13c',
  text: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
};
const SHOP = {
  hex: '418840e6c55b9ada326d211d818c34a994aeced808',
  text: 'TNPeeaaFB7K9cmo4uQpcU32zGK8G1NYqeL',
};
const reference = {
  ref_block_bytes: '3f8e',
  ref_block_hash: 'a0b1c2d3e4f50617',
  expiration: 1_700_000_060_000,
  timestamp: 1_700_000_000_000,
};
const parties = { owner_address: OWNER.hex, to_address: SHOP.hex };
const payment = makeTronTransaction('TransferContract', { ...parties, amount: 1_000_000 }, reference);
const token = makeTronTransaction(
  'TransferAssetContract',
  { ...parties, asset_name: '31303032303030', amount: 5 },
  reference,
);
const call = makeTronTransaction(
  'TriggerSmartContract',
  { owner_address: OWNER.hex, contract_address: SHOP.hex, data: 'a9059cbb' },
  reference,
  { feeLimit: 100_000_000, permissionId: 2 },
);

const tell = ({ raw_data }: typeof payment, value: object, more: object = {}): TronRawData => {
  const [contract] = raw_data.contract;
  const parameter = { ...contract?.parameter, value: { ...contract?.parameter.value, ...value } };
  return { ...raw_data, contract: [{ ...contract, parameter }], ...more };
};
const forPeople = { owner_address: OWNER.text, to_address: SHOP.text };

test.each<[string, object, string, boolean, boolean?]>([
  ['a payment', payment.raw_data, payment.raw_data_hex, true],
  ['a payment with addresses for people', tell(payment, forPeople), payment.raw_data_hex, true],
  [
    'a token named in words',
    tell(token, { ...forPeople, asset_name: '1002000' }),
    token.raw_data_hex,
    true,
    true,
  ],
  ['a call', call.raw_data, call.raw_data_hex, true],
  ['another amount', tell(payment, { amount: 1 }), payment.raw_data_hex, false],
  ['another receiver', tell(payment, { to_address: OWNER.hex }), payment.raw_data_hex, false],
  ['a later end', tell(payment, {}, { expiration: 1 }), payment.raw_data_hex, false],
  ['one action of two', payment.raw_data, payment.raw_data_hex + call.raw_data_hex, false],
  ['no action', { ...payment.raw_data, contract: [] }, payment.raw_data_hex, false],
  ['an unknown action', { contract: [{ type: 'Magic' }] }, payment.raw_data_hex, false],
])('a Tron transaction told as %s', (_name, rawData, hex, isTrue, areWords) => {
  expect(validRawTx(rawData as TronRawData, hex, areWords)).toBe(isTrue);
});

interface Built {
  raw_data: TronRawData & { contract: TronContract[] };
  raw_data_hex: string;
}
type Build = (...request: unknown[]) => Promise<Built>;

/** What pages build with. */
function loadBuilder(): Record<string, Build> {
  vi.stubGlobal('window', globalThis);
  vi.stubGlobal('self', globalThis);
  const Library = createRequire(import.meta.url)('tronweb/dist/TronWeb.js');
  return new Library({ fullHost: 'http://127.0.0.1:1' }).transactionBuilder;
}
const builder = loadBuilder();

const at = { blockHeader: reference };
const future = Date.now() + 1_000_000;
const asset = {
  ...{ name: 'Tök', abbreviation: 'TK', description: 'd', url: 'https://x', precision: 6 },
  ...{ totalSupply: 100, trxRatio: 1, tokenRatio: 2, saleStart: future, saleEnd: future + 1, voteScore: 3 },
  ...{ freeBandwidth: 4, freeBandwidthLimit: 5, frozenAmount: 1, frozenDuration: 1 },
};
const abi = [
  {
    type: 'constructor',
    inputs: [{ name: 'x', type: 'uint256' }],
    stateMutability: 'payable',
    payable: true,
  },
  {
    type: 'function',
    name: 'get',
    inputs: [],
    outputs: [{ name: '', type: 'uint8' }],
    stateMutability: 'view',
  },
  { type: 'event', name: 'E', anonymous: false, inputs: [{ indexed: true, name: 'a', type: 'address' }] },
];
const deployment = { abi, bytecode: '6001', parameters: [5], name: 'Shop', callValue: 7, ...at };

test.each<[string, ...unknown[]]>([
  ['createSmartContract', deployment, OWNER.text],
  ['clearABI', SHOP.text, OWNER.text, at],
  ['updateSetting', SHOP.text, 50, OWNER.text, at],
  ['updateEnergyLimit', SHOP.text, 5000, OWNER.text, at],
  ['updateBrokerage', 20, OWNER.text, at],
  ['createToken', { ...asset, ...at }, OWNER.text],
  ['updateToken', { ...asset, ...at }, OWNER.text],
  ['createProposal', [{ key: 0, value: 5 }], OWNER.text, at],
  ['voteProposal', 2, true, OWNER.text, at],
  ['deleteProposal', 2, OWNER.text, at],
  ['setAccountId', '616263646566676869', OWNER.text, at],
  ['createTRXExchange', '1002000', 10, 20, OWNER.text, at],
  ['injectExchangeTokens', 1, '1002000', 10, OWNER.text, at],
  ['withdrawExchangeTokens', 1, '1002000', 10, OWNER.text, at],
  ['tradeExchangeTokens', 1, '1002000', 10, 5, OWNER.text, at],
  ['delegateResource', 7, SHOP.text, 'ENERGY', OWNER.text, true, at],
])('what pages build with %s is known', async (method, ...request) => {
  const { raw_data, raw_data_hex } = await (builder[method] as Build)(...request);
  expect(validRawTx(raw_data, raw_data_hex)).toBe(true);
  const { contracts } = readTransaction(raw_data_hex);
  expect(contracts[0]?.type).toBe(raw_data.contract[0]?.type);
  expect(isToldTruly(raw_data.contract, contracts)).toBe(true);
});
