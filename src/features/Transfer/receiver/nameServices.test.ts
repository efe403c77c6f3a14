import { AbiCoder } from 'ethers/abi';
import { namehash } from 'ethers/hash';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { getNameServiceConfig, isValidNSDomain } from '@/features/Transfer/receiver/domains';
import { ENSResolveError } from '@/features/Transfer/receiver/nameErrors';
import { formatZWSP, insertNodeBetweenNodes } from '@/features/Transfer/receiver/nodeLists';
import { getAddressFromDomain } from '@/features/Transfer/receiver/resolveName';

const { request } = vi.hoisted(() => ({
  request: vi.fn<(url: string, method: string, params: unknown[]) => unknown>(),
}));
vi.mock('@/services/http/ethRpcClient', () => ({
  createEthClient: (url: string) => ({
    request: async (method: string, params: unknown[]) => request(url, method, params),
  }),
  ethRpcClient: {},
}));
vi.mock('@/store/localData/configHooks', async () => {
  const { staticConfigByEnv } = await import('@/store/remoteConfig/fallbacks');
  return {
    createConfigHooks: () => ({ syncNameServiceConfig: async (fallback: unknown) => fallback }),
    getFallbackData: () => staticConfigByEnv.production,
  };
});

const OWNER = '0xd8dA6BF26964aF9D7eEd9e03E53415D37aA96045';
const RESOLVER = '0x231b0Ee14048e9dCcD1d247744d114a4EB5E8E63';
const ZERO = '0x0000000000000000000000000000000000000000';

const toWord = (address: string) => `0x${address.slice(2).toLowerCase().padStart(64, '0')}`;
const dataOf = (params: unknown[]) => (params[0] as { data: string }).data;

/** A registry in which "alice.eth" alone has an address. */
function serveEns(address = OWNER) {
  request.mockImplementation((_url, _method, params) => {
    const data = dataOf(params);
    if (!data.endsWith(namehash('alice.eth').slice(2))) return toWord(ZERO);
    return toWord(data.startsWith('0x0178b8bf') ? RESOLVER : address);
  });
}

beforeEach(() => {
  request.mockReset();
});

test.each([
  ['alice.eth', 'ENS'],
  ['pay.alice.crypto', 'UNS'],
  ['alice.888', 'UNS'],
  ['alice.bit', 'DAS'],
  ['alice.zil', 'ZNS'],
  ['alice.ETH', undefined],
  ['1.5', undefined],
  ['alice.eth ', undefined],
  ['alice.', undefined],
  ['.eth', undefined],
  ['alice', undefined],
])('%j is served by %s', async (domain, name) => {
  expect((await getNameServiceConfig(domain))?.name).toBe(name);
});

test('anything with a dot between characters may be a name', () => {
  const texts = ['alice.eth', '1.5', 'a . b', 'alice.', '.eth', ''];
  expect(texts.filter(isValidNSDomain)).toEqual(['alice.eth', '1.5']);
});

test('every spelling of an ENS name leads to the address of its normal form', async () => {
  serveEns();
  const expected = { address: OWNER, serviceName: 'ENS', labelName: 'ENS', backgroundColor: '#5E7EFF' };
  for (const name of ['alice.eth', 'Alice.eth', 'ＡLICE.eth', 'ali\u200Bce.eth']) {
    await expect(getAddressFromDomain(name, 'ETHEREUM', 1)).resolves.toEqual(expected);
  }
});

test.each<[string, string, ChainType, ChainId | undefined]>([
  ['another network', 'alice.eth', 'ETHEREUM', 137],
  ['no network', 'alice.eth', 'ETHEREUM', undefined],
  ['a coin that the service does not know', 'alice.eth', 'BITCOIN', 0],
  ['a chain without names', 'alice.eth', 'ETHEREUM2', 1],
  ['a name without owner', 'bob.eth', 'ETHEREUM', 1],
  ['a name without normal form', 'ali\u200Cce.eth', 'ETHEREUM', 1],
  ['an unknown ending', 'alice.test1', 'ETHEREUM', 1],
])('%s gives no address', async (_case, domain, chainType, chainId) => {
  serveEns();
  await expect(getAddressFromDomain(domain, chainType, chainId)).rejects.toThrow(ENSResolveError);
});

test('the zero address and a failing node are no answers', async () => {
  serveEns(ZERO);
  await expect(getAddressFromDomain('alice.eth', 'ETHEREUM', 1)).rejects.toThrow('cant_resolve_address');
  request.mockImplementation(() => {
    throw new Error('offline');
  });
  await expect(getAddressFromDomain('alice.eth', 'ETHEREUM', 1)).rejects.toThrow('cant_resolve_address');
});

const BRIDGE = '0x932532aA4c0174b8453839A6E44eE09Cc615F2b7';
const TRON_ADDRESS = 'TJCnKsPa7y5okkXvQAidZBzqx3QyQ6sxMW';

test('names of other services bring the address of the chain that pays', async () => {
  const coder = AbiCoder.defaultAbiCoder();
  const answerUns = (owner: string) =>
    request.mockImplementation((_url, _method, params) => {
      const [[key], node] = coder.decode(['string[]', 'uint256'], `0x${dataOf(params).slice(10)}`);
      const isBrad =
        node === BigInt('0x756e4e998dbffd803c21d23b06cd855cdc7a4b57706c95964a37e24b47c10fc9') &&
        key === 'crypto.TRX.address';
      return coder.encode(
        ['address', 'address', 'string[]'],
        [RESOLVER, owner, [isBrad ? TRON_ADDRESS : '']],
      );
    });
  answerUns(OWNER);
  await expect(getAddressFromDomain('Brad.crypto', 'TRON')).resolves.toMatchObject({ address: TRON_ADDRESS });
  answerUns(BRIDGE);
  await expect(getAddressFromDomain('brad.crypto', 'TRON')).rejects.toThrow(ENSResolveError);

  request.mockReturnValue({
    data: {
      records: [
        { key: 'address.60', value: OWNER },
        { key: 'address.195', value: TRON_ADDRESS },
      ],
    },
  });
  await expect(getAddressFromDomain('alice.bit', 'TRON')).resolves.toEqual({
    address: TRON_ADDRESS,
    serviceName: 'DAS',
    labelName: '.bit',
    backgroundColor: '#00DF9B',
  });

  request.mockImplementation((_url, _method, params) => {
    const [contract, , keys] = params as [string, string, string[]];
    const records = keys[0]
      ? { [keys[0]]: { arguments: [OWNER, RESOLVER] } }
      : { 'crypto.TRX.address': TRON_ADDRESS };
    return contract === RESOLVER.slice(2) || keys[0] ? { records } : null;
  });
  await expect(getAddressFromDomain('zil.zil', 'TRON')).resolves.toMatchObject({ address: TRON_ADDRESS });
});

test('separators and marks stand between neighbours only', () => {
  expect(insertNodeBetweenNodes(['a', 'b', 'c'], '-')).toEqual(['a', '-', 'b', '-', 'c']);
  expect(insertNodeBetweenNodes(['a'], '-')).toEqual(['a']);
  expect(insertNodeBetweenNodes([], '-')).toEqual([]);

  const read = (nodes: ReturnType<typeof formatZWSP>) =>
    nodes.map((node) => (typeof node === 'string' ? node : (node as { props: object }).props));
  expect(read(formatZWSP('a\u200Bb', '!'))).toEqual([{ children: 'a' }, '!', { children: 'b' }]);
  expect(read(formatZWSP('ab', '!'))).toEqual([{ children: 'ab' }]);
});
