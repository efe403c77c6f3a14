import { beforeEach, expect, test, vi } from 'vitest';
import { payBitcoin } from '../../../local/services/bitcoin';
import { makeState } from '../../../local/services/state';
import { checkCoins } from './coins';

const nodes = vi.hoisted(() => ({
  answer: {} as Record<string, (hash: string) => unknown>,
  asked: [] as string[],
  open: 0,
  most: 0,
}));
vi.mock('@/services/http/client', () => ({
  jsonrpc: {
    async get(url: string, _method: string, [hash]: [string]) {
      nodes.asked.push(`${url} ${hash}`);
      nodes.most = Math.max(nodes.most, ++nodes.open);
      await new Promise((resolve) => setTimeout(resolve, 1));
      nodes.open -= 1;
      return nodes.answer[url]?.(hash);
    },
  },
}));

const network = { rpcUrlObjs: [{ url: 'first' }, { url: 'second' }] };
const { bitcoin, ...others } = makeState();
const getHex = (hash: string) => ({ hex: bitcoin.raw.get(hash) });
const give = (chainType: 'BITCOIN' | 'LITECOIN', amount: number) => {
  payBitcoin({ bitcoin, ...others }, chainType, 'mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn', amount);
  return { ...bitcoin.coins.at(-1) };
};
const fail = () => {
  throw new Error('busy');
};
const failOnce = () => {
  const answers = [fail];
  return (hash: string) => (answers.pop() ?? getHex)(hash);
};

beforeEach(() => {
  Object.assign(nodes, { answer: { first: getHex, second: getHex }, asked: [], most: 0 });
});

test('coins are checked a few at a time, each transaction once', async () => {
  const coins = Array.from({ length: 20 }, (_, index) => give(index % 2 ? 'BITCOIN' : 'LITECOIN', index + 1));
  await checkCoins([...coins, coins[0]], network);
  expect([nodes.asked.length, nodes.most]).toEqual([20, 5]);
  const more = give('BITCOIN', 7);
  await checkCoins([...coins, more], network);
  expect(nodes.asked.slice(20)).toEqual([`first ${more.txHash}`]);
});

test.each([
  ['a node that is busy', { first: fail }, undefined],
  [
    'a node with the transaction of another coin',
    { first: () => getHex(give('BITCOIN', 1).txHash ?? '') },
    undefined,
  ],
  ['nodes with none', { first: () => ({}), second: fail }, 'invalid_outputs'],
  ['busy nodes', { first: fail, second: fail }, 'busy'],
  ['busy nodes that answer the second time', { first: failOnce(), second: failOnce() }, undefined],
])('%s', async (_, answer, problem) => {
  const coin = give('BITCOIN', 900);
  Object.assign(nodes.answer, answer);
  const check = checkCoins([coin], network).then(
    () => undefined,
    ({ message }) => message,
  );
  expect(await check).toBe(problem);
  Object.assign(nodes.answer, { first: getHex });
  await expect(checkCoins([{ ...coin, amount: 899 }], network)).rejects.toThrow('invalid_outputs');
  await expect(checkCoins([{ ...coin, vout: 1 }], network)).rejects.toThrow('invalid_outputs');
});
