import { afterAll, beforeAll, expect, test } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { jsonrpc } from '@/services/http/testClient';
import { type LocalNetwork, startLocalNetwork } from '../network';

let network: LocalNetwork;
beforeAll(async () => {
  network = await startLocalNetwork({ port: 0 });
  network.ethereum.holdBlocks(true);
});
afterAll(() => network.close());

interface Page {
  page: { next: boolean; nextCursor: number };
  body: { txHash: string; txType: string; memo: string; tokenFlow: object[] }[];
}

const ask = <Result = Page>(operation: string, query: object) =>
  jsonrpc.get<Result>(`${network.url}/hosts/wallet/jsonrpc`, `wallet.${operation}`, [
    { caip2: 'eip155:1', ...query },
  ]);

const typesOf = ({ body }: Page) => body.map(({ txType }) => txType);

test('an account and its tokens see the same payments, each from its side', async () => {
  const { ethereum, accounts, token } = network;
  const [owner = '', payer = '', receiver = ''] = accounts.map(({ address }) => address);
  const words = [receiver.slice(2).padStart(64, '0'), (2_500_000).toString(16).padStart(64, '0')];
  const pay = (payment: object) => ethereum.request<string>('eth_sendTransaction', [payment]);

  const first = await pay({ from: payer, to: receiver, value: '0x5' });
  await ethereum.mine();
  await ask('submitTx', { txHash: first, from: payer, memo: 'rent' });
  await pay({ from: owner, to: token.address, data: `0xa9059cbb${words.join('')}` });
  await ethereum.mine();

  const received = await ask('getTxListByAccount', { account: receiver, limit: 1, cursor: 0 });
  expect(received).toMatchObject({
    page: { next: true, nextCursor: expect.any(Number) },
    body: [
      {
        txType: 'RECEIVE',
        status: 'SUCCESS',
        tokenFlow: [{ direction: 'IN', value: '2500000', token: token.address.toLowerCase() }],
        tokenInfo: [{ symbol: 'TSD', decimal: 6 }],
      },
    ],
  });
  const rest = await ask('getTxListByAccount', {
    account: receiver,
    limit: 1,
    cursor: received.page.nextCursor,
  });
  expect(rest).toMatchObject({ page: { next: false }, body: [{ txHash: first, memo: 'rent' }] });

  const ofCoin = { account: owner, token: ADDRESS_ETH };
  expect(typesOf(await ask('getTxListByToken', ofCoin))).toEqual(['ETHER_GAS_USED']);
  expect(typesOf(await ask('getTxListByToken', { account: owner, token: token.address }))).toEqual([
    'SEND',
    'RECEIVE',
  ]);
  expect(typesOf(await ask('getTxListByToken', { ...ofCoin, query: { txTypes: ['SEND'] } }))).toEqual([]);
  expect(await ask('getAccountTx', { account: payer, txHash: first })).toMatchObject({ txType: 'SEND' });
  expect(await ask('getAccountTx', { account: payer, txHash: '0x1' })).toEqual({ txHash: '' });
});
