import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { Transaction } from '@wharfkit/antelope';
import { TypedDataEncoder } from 'ethers/hash';
import { beforeEach, expect, test, vi } from 'vitest';
import { scriptToShortAddress } from '@/chains/nervos/scripts';
import { tokenTransfer } from '@/chains/providers/eosContracts';
import { eosApi } from '@/chains/providers/providers';
import { bitcoinActions } from '@/features/Dapp/flows/actions/bitcoin';
import type { SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { ALICE, BOB, bitcoin, eos, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { validateSignRequest } from '@/wallet/signRequest/validation/validate';
import { payNervos } from '../../../../../local/services/nervos';
import { makeState, type State } from '../../../../../local/services/state';
import { buildBitcoinTxRequest } from './bitcoin';
import { buildCosmosMsgRequest } from './cosmos';
import { buildEosActionRequest } from './eos';
import { buildEthereumTxRequest, buildPersonalSignRequest, buildTypedDataRequest } from './ethereum';
import { buildNervosTxRequest } from './nervos';
import { buildSubstratePayloadRequest } from './substrate';
import { buildTezosRequest } from './tezos';

const chain = vi.hoisted(() => ({}) as State);
vi.mock('@/chains/nervos/client', () => ({
  getRawTransaction: async (hash: string) => ({ transaction: chain.nervos.given.get(hash) }),
}));

vi.mock('@/chains/bitcoin/walletServer', () => ({ getUnspend: async () => ({ internalUsed: 7 }) }));

beforeEach(() => void startWalletStore());

const word = (digits: string) => digits.replace('0x', '').padStart(64, '0');
const APPROVAL = `0x095ea7b3${word(BOB)}${word('7')}`;
const unchecked = ['ethFee', 'tokenBalance', 'tokenBalanceAndFee'];

test.each<[string, object, object, object]>([
  ['its own chain', { chainId: '0x1', chainID: 137 }, { chainId: 137 }, { skipValidFields: unchecked }],
  ['no chain', { chainId: '' }, { chainId: '' }, { previewType: 'PreviewTransfer' }],
  ['call data by its other name', { input: '0xABCD', gasLimit: '0x5' }, { data: '0xabcd', gas: '0x5' }, {}],
  ['half of the newer fees', { gasPrice: 3, maxFeePerGas: 9 }, { gasPrice: 3 }, {}],
  ['the newer fees', { gasPrice: 3, type: '0x2', maxFeePerGas: 9 }, { maxFeePerGas: 9 }, {}],
  [
    'an approval in capitals',
    { data: `0x${APPROVAL.slice(2).toUpperCase()}` },
    { data: APPROVAL.toLowerCase() },
    { previewType: 'PreviewERC20Approve' },
  ],
])('an Ethereum transaction with %s', (_name, transaction, signed, options) => {
  const request = buildEthereumTxRequest({ from: ALICE, to: BOB, ...transaction }, { dappUrl: 'shop.com' });
  expect(request.signParams).toMatchObject({ chainType: 'ETHEREUM', to: BOB, ...signed });
  expect(request.previewParams).toMatchObject({ from: ALICE, dappUrl: 'shop.com' });
  expect(request.options).toMatchObject(options);
});

/** What a number of the wallet's own would look like as JSON. */
const FIVE = { _isBigNumber: true, s: 1, e: 0, c: [5] };
const COIN = { txHash: 'ab'.repeat(32), vout: 0, amount: '100000', scriptPubKey: '76a9' };
const POLKADOT_CALL = {
  ...{ address: '15oF4u', blockHash: '0x', genesisHash: '0x', era: '0x00', method: '0x05' },
  ...{ specVersion: 1, transactionVersion: 1 },
};

test.each<[string, string, () => unknown]>([
  ['an amount', 'invalid_data', () => buildEthereumTxRequest({ to: BOB, value: FIVE })],
  ['a price', 'invalid_data', () => buildEthereumTxRequest({ to: BOB, gasPrice: [5] })],
  ['a coin', 'invalid_outputs', () => buildBitcoinTxRequest({ to: '1B', amount: '5', outputs: [FIVE] })],
  [
    'what a coin holds',
    'invalid_outputs',
    () => buildBitcoinTxRequest({ amount: '5', outputs: [{ ...COIN, amount: FIVE }] }),
  ],
  ['a limit of gas', 'invalid_fee', () => buildCosmosMsgRequest({ msgs: [], fee: { amount: [] } })],
  [
    'a count',
    'no transaction payload',
    () => buildSubstratePayloadRequest({ ...POLKADOT_CALL, nonce: FIVE }),
  ],
])('%s that is none is refused', async (_name, refusal, build) => {
  await expect(async () => build()).rejects.toThrow(refusal);
});

test('an approval that is cut off is refused', () => {
  expect(() => buildEthereumTxRequest({ data: APPROVAL.slice(0, -2) })).toThrow('invalid data length');
});

test('a call that moves no coins may go to its sender', () => {
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  const check = (value: string) => {
    const transaction = { from: ALICE, to: ALICE, value, data: '0x1234', chainId: 1 };
    const { signParams, previewParams, options } = buildEthereumTxRequest(transaction);
    validateSignRequest('onlineTransaction', signParams, previewParams, options);
  };
  expect(() => check('0x0')).not.toThrow();
  expect(() => check('0x1')).toThrow();
});

test('messages name their signer first or last', () => {
  const { signParams } = buildPersonalSignRequest(['0x1234', ALICE]);
  expect(signParams).toEqual({ chainType: 'ETHEREUM', address: ALICE, message: '0x1234' });
  expect(buildPersonalSignRequest([ALICE, '0x1234']).signParams).toEqual(signParams);
  const message = `0x${'12'.repeat(20)}`;
  const long = { chainType: 'ETHEREUM', address: ALICE, message };
  expect(buildPersonalSignRequest([message, ALICE], {}, 'personal_sign').signParams).toEqual(long);
  expect(buildPersonalSignRequest([ALICE, message], {}, 'eth_sign').signParams).toEqual(long);
});

test('typed data is signed by its hash, and lists only since the fourth version', () => {
  const domain = { name: 'Shop', chainId: 1 };
  const build = (type: string, names: unknown, isVersion4: boolean) => {
    const EIP712Domain = [
      { name: 'name', type: 'string' },
      { name: 'chainId', type: 'uint256' },
    ];
    const types = { EIP712Domain, Order: [{ name: 'names', type }] };
    const data = { domain, types, primaryType: 'Order', message: { names } };
    const request = buildTypedDataRequest([ALICE, JSON.stringify(data)], isVersion4);
    expect(buildTypedDataRequest([ALICE, data], isVersion4)).toEqual(request);
    return request.signParams.message;
  };
  const hash = (type: string, names: unknown) =>
    TypedDataEncoder.hash(domain, { Order: [{ name: 'names', type }] }, { names });
  expect(build('string', 'a', false)).toBe(hash('string', 'a'));
  expect(build('string[]', ['a', 'b'], true)).toBe(hash('string[]', ['a', 'b']));
  expect(() => build('string[]', ['a', 'b'], false)).toThrow('V4');
});

test('a page can not name the coin of a Bitcoin payment, its memo is a text, and fees are whole', () => {
  const payment = { from: '1A', to: '1B', amount: '5000000', symbol: 'TRX', feeSize: 225, feePrice: '1.5' };
  const { signParams, previewParams } = buildBitcoinTxRequest({ ...payment, memo: { a: 1 } });
  const { symbol, memo } = previewParams;
  expect([signParams.fee, symbol, memo]).toEqual(['338', 'BTC', '{"a":1}']);
  const omni = buildBitcoinTxRequest({
    ...payment,
    protocol: 'OMNI',
    extra: { propertyId: 31 },
    feeSize: null,
  });
  expect([omni.signParams.fee, omni.previewParams.symbol]).toEqual(['0', '31']);
});

test('a page can name the script of a Bitcoin coin in place of its address, and no memo by an empty text', () => {
  const { signParams } = buildBitcoinTxRequest({ to: '1B', amount: '5', outputs: [COIN], extra: '' });
  expect(signParams).toMatchObject({ outputs: [COIN], extra: undefined });
});

test('a page can not send the change of a Bitcoin payment where nobody looks for it', async () => {
  dispatch(createWallet({ wallet: { chainType: 'BITCOIN', address: '1A' }, network: bitcoin }));
  const sign = vi.fn<(action: string, request: SignRequest) => object>(() => ({}));
  const payment = { from: '1A', to: '1B', amount: '5000', outputs: [], internalUsed: 2_000_000_000 };
  await bitcoinActions.sendTransaction?.({ sign, send: vi.fn(), currentNetwork: bitcoin } as never, payment);
  expect(sign.mock.lastCall?.[1].signParams).toMatchObject({ internalUsed: 7 });
});

test('an EOS request shows the actions of the bytes to sign, whatever the page tells', async () => {
  const PUBLIC_KEY = 'EOS6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5GDW5CV';
  const permissions = [{ perm_name: 'active', required_auth: { keys: [{ key: PUBLIC_KEY }] } }];
  const wallet = { chainType: 'EOS' as const, address: 'alice', permissions, publicKeys: [PUBLIC_KEY] };
  dispatch(createWallet({ wallet, network: eos }));
  eosApi.setProvider('https://eos');
  const pay = (quantity: string) => ({
    account: 'eosio.token',
    name: 'transfer',
    authorization: [{ actor: 'alice', permission: 'active' }],
    data: { from: 'alice', to: 'shop', quantity, memo: '' },
  });
  const header = { expiration: '2030-01-01T00:00:00', ref_block_num: 1, ref_block_prefix: 2 };
  const action = pay('900.0000 EOS');
  const transaction = Transaction.from({ ...header, actions: [action] }, tokenTransfer as never);
  const { Serializer } = await import('@wharfkit/antelope');
  const bytes = Serializer.encode({ object: transaction }).array;

  const chainId = String(eos.chainId);
  const told = { ...header, actions: [pay('0.0001 EOS')] };
  const data = { ...concatBytes(hexToBytes(chainId), bytes, new Uint8Array(32)) };
  const older = { signargs: { buf: { type: 'Buffer', data }, transaction: told }, txObject: told, chainId };
  const newer = { signargs: { serializedTransaction: Array.from(bytes) }, txObject: told, chainId };
  for (const [payload, transactionSerialized] of [
    [older, false],
    [newer, true],
  ] as const) {
    const { signParams, previewParams } = await buildEosActionRequest(payload);
    expect(previewParams).toMatchObject({ from: 'alice', actions: [action] });
    expect(signParams).toMatchObject({
      txHex: bytesToHex(bytes),
      publicKeys: [PUBLIC_KEY],
      transactionSerialized,
    });
  }
});

test('an EOS transaction whose resources somebody else pays for is signed by the user', async () => {
  const publicKeys = ['EOS6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5GDW5CV'];
  const permissions = [{ perm_name: 'active', required_auth: { keys: [{ key: publicKeys[0] }] } }];
  dispatch(
    createWallet({
      wallet: { chainType: 'EOS', address: 'alice', permissions, publicKeys } as never,
      network: eos,
    }),
  );
  eosApi.setProvider('https://eos');
  const pay = (from: string, to: string) => ({
    account: 'eosio.token',
    name: 'transfer',
    authorization: [{ actor: from, permission: 'active' }],
    data: { from, to, quantity: '1.0000 EOS', memo: '' },
  });
  const header = { expiration: '2030-01-01T00:00:00', ref_block_num: 1, ref_block_prefix: 2 };
  const actions = [pay('sponsor', 'fees'), pay('alice', 'shop')];
  const { Serializer } = await import('@wharfkit/antelope');
  const transaction = Transaction.from({ ...header, actions }, tokenTransfer as never);
  const serializedTransaction = Array.from(Serializer.encode({ object: transaction }).array);
  const { signParams } = await buildEosActionRequest({ signargs: { serializedTransaction } });
  expect(signParams).toMatchObject({ from: 'alice', to: 'shop', publicKeys });
});

test('a Tezos batch that the app can not send is refused before anything shows', async () => {
  const payload = { input: [{ kind: 'reveal' }, { kind: 'origination' }], operationBytes: 'ab' };
  await expect(buildTezosRequest(payload)).rejects.toThrow('invalid_tx');
});

test('a Nervos payment tells its fee, whoever else is paid', async () => {
  const makeLock = (args: string) => ({
    code_hash: '0x9bd7e06f3ecf4be0f2fcd2188b23f1b9fcc88e5d4b65a8637b17723bbda3cce8',
    hash_type: 'type',
    args: `0x${args.repeat(20)}`,
  });
  Object.assign(chain, makeState());
  const payer = scriptToShortAddress({ args: makeLock('aa').args });
  for (const ckb of [0.000001, 0.000001]) payNervos(chain, payer, ckb);
  const hashes = chain.nervos.cells.map(({ txHash }) => txHash);
  const output = (capacity: number, owner: string) => ({
    capacity: `0x${capacity.toString(16)}`,
    lock: makeLock(owner),
  });
  const transaction = {
    ...{ version: '0x0', cell_deps: [], header_deps: [], witnesses: [] },
    inputs: hashes.map((tx_hash) => ({ previous_output: { tx_hash, index: '0x0' }, since: '0x0' })),
    outputs: [output(70, 'bb'), output(100, 'aa'), output(20, 'cc')],
    outputs_data: ['0x', '0x', '0x'],
  };
  const { signParams } = await buildNervosTxRequest(transaction, {
    ...{ network: 'mainnet', rpcUrlObjs: [{ url: 'https://ckb' }] },
  } as NetworkRecord);
  expect(signParams).toMatchObject({ amount: '70', fee: '10000' });
  expect((signParams.input as { cachedCells: object[] }).cachedCells).toHaveLength(2);
});
