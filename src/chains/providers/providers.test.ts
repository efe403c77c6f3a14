import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { type Answer, type Received, startServer } from '@/services/http/testServer';
import { tokenTransfer } from './eosContracts';
import { eosApi, providerRegistry, tronWebHolder } from './providers';

vi.mock('@/services/http/hosts', () => ({ getBlockchainHost: () => `${node.url}/wallets` }));
vi.mock('@/services/http/client', () => import('@/services/http/testClient'));

let node: Awaited<ReturnType<typeof startServer>>;
let answer: (request: Received) => Answer;

beforeAll(async () => {
  node = await startServer((request) => answer(request));
});
afterAll(() => node.stop());
beforeEach(() => {
  node.received.length = 0;
});

it('turns Filecoin operations into the methods of node and wallet server, and can be awaited', async () => {
  answer = () => ({ body: { ok: true } });
  providerRegistry.fil.setProvider(`${node.url}/lotus`);
  const lotus = await Promise.resolve(providerRegistry.fil.lotus);
  await lotus?.walletBalance(['f1']);
  await lotus?.ChainGetMessage([{ '/': 'cid' }]);
  await providerRegistry.fil.bcdb?.getTxListByAddress({ addresses: [] });
  expect(node.received.map(({ url, body }) => [url, (body as { method: string }).method])).toEqual([
    ['/lotus', 'Filecoin.WalletBalance'],
    ['/lotus', 'Filecoin.ChainGetMessage'],
    ['/wallets', 'wallet.getTxListByAddress'],
  ]);
});

const ALICE = 'TWer2Ygk5TEheHp3TPuYeqxmB6SsGZmaL6';
const BOB = 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL';
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

it('builds Tron transactions as TronWeb does', async () => {
  answer = () => ({
    body: {
      blockID: '0000000003a1b2c3d4e5f60718293a4b5c6d7e8f90a1b2c3d4e5f60718293a4b',
      block_header: { raw_data: { number: 60928707, timestamp: 1700000000000 } },
    },
  });
  providerRegistry.trx.setProvider(node.url);
  const { tronWeb } = tronWebHolder;
  const parameters = [
    { type: 'address' as const, value: BOB },
    { type: 'uint256' as const, value: '1500000' },
  ];
  const freeze = { amount: 5000000, owner: ALICE, receiver: BOB, resource: 'ENERGY' as const };
  const built = await Promise.all([
    tronWeb?.sendTrx({ from: ALICE, to: BOB, amount: '1500000' }),
    tronWeb?.sendToken({ from: ALICE, to: BOB, amount: '9007199254740991', tokenId: '1002000' }),
    tronWeb?.triggerSmartContract({
      contract: USDT,
      method: 'transfer(address,uint256)',
      parameters,
      from: ALICE,
      feeLimit: 100000000,
    }),
    tronWeb?.freezeBalance({ ...freeze, permissionId: 2 }),
    tronWeb?.freezeBalance({ ...freeze, receiver: ALICE, resource: 'BANDWIDTH' }),
    tronWeb?.unfreezeBalance({ owner: ALICE, receiver: BOB }),
  ]);
  expect(built.map((transaction) => transaction?.txID)).toEqual([
    '43079ff54fa50a9f73ca38db545efffd77cc6ab13bdfd094825630547bb978d6',
    'dc25f3a1069e0596c254eab4b4396a65c03b8ddd8075f7be5a48b203906dfd1d',
    'd6fe9761dfa5bb04b9f063f02f6e1d54f420e4a08f300e7e0d44db9b2ae82ea1',
    '78ca004eaac27c08b7ffc7af3445b3c1e49e88d7c9ddb2bcd489282b6b6ecf43',
    'a66148d571c18c5a70296646ae03eb348ab1f536f18151978a31d9e7df3e5999',
    '2314b289d58c1e5dcdbe0f74939732d33f123ede86d0ba016c56a5773864a8cb',
  ]);

  const send = (to: string, amount: string) => tronWeb?.sendTrx({ from: ALICE, to, amount });
  await expect(send(ALICE, '1')).rejects.toThrow('Cannot transfer TRX to the same account');
  await expect(send(BOB, '1.5')).rejects.toThrow('Invalid amount provided');
  await expect(send('TWer2', '1')).rejects.toThrow('invalid_address');
});

it('packs an EOS transaction against the chain and reads it back', async () => {
  const [transfer] = tokenTransfer.structs;
  const issue = { name: 'issue', type: 'transfer', ricardian_contract: '' };
  const contract = { version: 'eosio::abi/1.1', structs: [transfer], actions: [issue] };
  const answers: Record<string, object> = {
    '/v1/chain/get_info': { head_block_num: 65542 },
    '/v1/chain/get_block': { block_num: 65539, timestamp: '2024-01-01T00:00:00.500', ref_block_prefix: 7 },
    '/v1/chain/get_abi': { abi: contract },
  };
  answer = ({ url }) => ({ body: answers[url] });
  eosApi.setProvider(`${node.url}/`);
  const action = {
    account: 'eosio.token',
    name: 'transfer',
    authorization: [{ actor: 'alice', permission: 'active' }],
    data: { from: 'alice', to: 'bob', quantity: '1.0000 EOS', memo: 'hi' },
  };
  const other = { ...action, name: 'issue' };
  const packedOther = await eosApi.api?.buildTransaction([other]);
  expect(await eosApi.api?.deserializeTransaction(packedOther ?? '')).toMatchObject({ actions: [other] });
  const packed = await eosApi.api?.buildTransaction([action]);
  expect(packed).toBe(
    // Expiry, reference block and prefix, then the action.
    'd802926503000700000000000000' +
      '0100a6823403ea3055000000572d3ccdcd010000000000855c3400000000a8ed3232' +
      '230000000000855c340000000000000e3d102700000000000004454f5300000000026869' +
      '00',
  );
  const transaction = await eosApi.api?.deserializeTransaction(packed ?? '');
  expect(transaction).toMatchObject({ ref_block_num: 3, ref_block_prefix: 7, actions: [action] });
  expect(transaction && (await eosApi.api?.serializeTransaction(transaction))).toBe(packed);
  expect(node.received.filter(({ url }) => url.endsWith('get_abi'))).toHaveLength(1);

  const refusal = {
    code: 500,
    error: { code: 0, what: 'unspecified', details: [{ message: 'unknown key' }] },
  };
  answer = () => ({ status: 500, body: refusal });
  await expect(eosApi.jsonRpc?.get_account('nobody')).rejects.toThrow(JSON.stringify(refusal));
  answer = () => ({ status: 503, body: { message: 'Service Unavailable' } });
  await expect(eosApi.jsonRpc?.get_account('nobody')).rejects.toThrow('status code 503');
});
