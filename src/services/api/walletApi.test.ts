import { expect, test, vi } from 'vitest';
import { formatAddress, formatTxWithTime, getTxListByAccount, getTxListByToken } from './walletApi';

const server = vi.hoisted(() => ({ answer: {} as unknown }));

vi.mock('@/services/http/client', () => ({ jsonrpc: { get: async () => server.answer } }));
vi.mock('@/services/http/hosts', () => ({ getWalletJsonrpcV3Host: () => '' }));
vi.mock('@/chains/networks/remoteMerge', () => ({}));

const query = { account: '0xa', caip2: 'eip155:1', cursor: 0, limit: 15 };

test('listed transactions belong to the account, network and token that were asked for', async () => {
  const page = { next: false, nextCursor: 0 };
  server.answer = { page, body: [{ txHash: '0x1', caip2: 'eip155:5', tokenAddress: '0xother' }] };
  const owner = { txHash: '0x1', caip2: 'eip155:1', walletAddress: '0xa' };
  expect((await getTxListByAccount([query])).body).toEqual([{ ...owner, tokenAddress: null }]);
  const ofToken = await getTxListByToken([{ ...query, token: '0xt' }]);
  expect(ofToken.body).toEqual([{ ...owner, tokenAddress: '0xt' }]);

  server.answer = { page };
  expect(await getTxListByToken([{ ...query, token: '0xt' }])).toEqual({ page });
  await expect(getTxListByAccount([query])).rejects.toThrow();
});

test('times and addresses for the rows of a list', () => {
  const timestamp = new Date(2024, 2, 5, 7, 9).getTime() / 1000;
  expect(formatTxWithTime({ timestamp })).toMatchObject({ dateStr: '2024-03', dateTime: '03-05 07:09' });
  expect(formatTxWithTime({ timestamp, dateStr: 'today' }).dateStr).toBe('today');
  expect(['0123456789', '0x6031564e7b2F5cc33737807b2E58DaFF870B590b'].map(formatAddress)).toEqual([
    '0123456789',
    '0x6031...590b',
  ]);
});
