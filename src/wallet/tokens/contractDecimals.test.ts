import { AbiCoder } from 'ethers';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startServer } from '@/services/http/testServer';
import type { AssetTokenRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { readListedToken } from '@/store/tokens/tokenLists';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { selectAllAssetTokens } from '@/store/tokens/tokenSelectors';
import { ALICE, mainnet, startWalletStore, tron, USDC } from '@/store/wallets/testStore';
import { confirmDecimal, confirmTokens, isDecimalListed } from './contractDecimals';

vi.mock('@/services/http/client', () => import('@/services/http/testClient'));

/** What each node says of the token's decimals, the one in use first. */
let nodes: (number | undefined)[] = [];
/** What the contract calls itself. */
let symbol = 'USD';
/** What nodes say of tokens without a contract. */
let record: object = {};
let server: Awaited<ReturnType<typeof startServer>>;
/** Questions that wait for their answer, and the most that there were. */
let [open, mostOpen] = [0, 0];

beforeEach(async () => {
  symbol = 'USD';
  server = await startServer(async ({ url, body }) => {
    open += 1;
    mostOpen = Math.max(mostOpen, open);
    await new Promise((resolve) => setTimeout(resolve));
    open -= 1;
    const said = nodes[Number(url[1])];
    if (said === undefined) return { status: 502, body: '' };
    const isName = /0x95d89b41|symbol\(\)/.test(JSON.stringify(body));
    const word = isName
      ? AbiCoder.defaultAbiCoder().encode(['string'], [symbol]).slice(2)
      : said.toString(16).padStart(64, '0');
    return { body: { id: 1, result: `0x${word}`, constant_result: [word], ...record } };
  });
  startWalletStore();
});
afterEach(() => {
  record = {};
  return server.stop();
});

const places = {
  ETHEREUM: { network: mainnet, walletAddress: ALICE, address: USDC },
  TRON: {
    network: tron,
    walletAddress: 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL',
    address: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
  },
} as const;

function hold(chainType: keyof typeof places, fields: Partial<AssetTokenRecord> = {}) {
  const { network, ...place } = places[chainType];
  const { chainId } = network;
  dispatch(createAssetToken({ ...place, chainType, chainId, symbol: 'USD', decimal: 6, ...fields }));
  return selectAllAssetTokens()[0] as AssetTokenRecord;
}

const cases: [said: typeof nodes, paid: number | undefined, isSettled: boolean][] = [
  [[6], 6, true],
  [[], 6, false],
  [[18, 18], 18, true],
  [[18, 6], 6, true],
  [[18, undefined, undefined, 18], 18, true],
  [[18, 6, 18], 18, true],
  [[18], undefined, false],
  [[18, undefined], undefined, false],
  [[18, 8, 5], undefined, false],
];
test.each(
  (['ETHEREUM', 'TRON'] as const).flatMap((chainType) =>
    cases.map((entry) => [chainType, ...entry] as const),
  ),
)(
  'on %s, a list says 6 decimals and nodes say %j: paid with %s',
  async (chainType, said, paid, isSettled) => {
    nodes = said;
    const rpcUrlObjs = [0, 1, 2, 3].map((index) => ({ url: `${server.url}/${index}` }));
    const network = { ...places[chainType].network, selectedRpc: `${server.url}/0`, rpcUrlObjs };
    const outcome = confirmDecimal(hold(chainType), network);
    if (paid === undefined) await expect(outcome).rejects.toThrow('invalid_decimal');
    else expect(await outcome).toBe(paid);
    const [{ decimal, isDecimalConfirmed = false } = {}] = selectAllAssetTokens();
    expect([decimal, isDecimalConfirmed]).toEqual([paid ?? 6, isSettled]);
  },
);

test.each([
  ['no symbol', { symbol: null }],
  ['no decimals', { decimal: null }],
  ['an empty text for its decimals', { decimal: '' }],
  ['its decimals as a text', { decimal: '6' }],
])('a token whose list names %s can be paid', async (_, told) => {
  nodes = [6];
  const network = { ...mainnet, selectedRpc: `${server.url}/0`, rpcUrlObjs: [{ url: `${server.url}/0` }] };
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  const listed = { ...readListedToken({ address: USDC, symbol: 'USD', decimal: 6, ...told }), ...place };
  dispatch(createAssetToken(listed));
  await confirmTokens([listed], network);
  expect(await confirmDecimal(selectAllAssetTokens()[0] as AssetTokenRecord, network)).toBe(6);
});

test.each([
  [[6, 6], 6],
  [[6, undefined], 6],
  [[18, 6, 6], 6],
  [[18, 6], undefined],
  [[undefined], undefined],
])('a list says no decimals and nodes say %j: paid with %s', async (said, paid) => {
  nodes = said;
  const rpcUrlObjs = nodes.map((_, index) => ({ url: `${server.url}/${index}` }));
  const network = { ...mainnet, selectedRpc: `${server.url}/0`, rpcUrlObjs };
  const outcome = confirmDecimal(hold('ETHEREUM', { decimal: null as never }), network);
  if (paid === undefined) await expect(outcome).rejects.toThrow('invalid_decimal');
  else expect(await outcome).toBe(paid);
});

test('only the decimals of lists are asked about', () => {
  expect(isDecimalListed(hold('ETHEREUM'))).toBe(true);
  // Adding the token by hand as well keeps the list's decimals.
  expect(isDecimalListed(hold('ETHEREUM', { mode: 'USER', decimal: 8 }))).toBe(true);
  startWalletStore();
  expect(isDecimalListed(hold('ETHEREUM', { mode: 'USER' }))).toBe(false);
});

const ibc = 'ibc/8E27BA2D';
const metadata = (display: string) => ({
  metadata: { base: ibc, display, denom_units: [{ denom: ibc }, { denom: 'osmo', exponent: 6 }] },
});

test.each<[AssetTokenRecord['chainType'], string, object, number | undefined]>([
  ['TRON', '1002000', { id: '1002000', precision: 6 }, 6],
  ['TRON', '1002000', { id: '1002000' }, 0],
  ['TRON', '1002000', {}, undefined],
  ['BITCOIN', 'omni_31', { result: { propertyid: 31, divisible: true } }, 8],
  ['BITCOIN', 'omni_31', { result: { propertyid: 31, divisible: false } }, 0],
  ['BITCOIN', 'omni_31', { result: { propertyid: 32, divisible: true } }, undefined],
  ['COSMOS', ibc, metadata('osmo'), 6],
  ['COSMOS', ibc, metadata(ibc), 0],
  ['COSMOS', ibc, metadata('transfer/channel-141/uosmo'), undefined],
  ['COSMOS', ibc, { code: 5, message: 'not found' }, undefined],
  ['COSMOS', 'uatom', metadata('osmo'), undefined],
])('the node also knows %s %s: %o', async (chainType, address, said, decimal) => {
  [nodes, record] = [[0, 0], said];
  const rpcUrls = [0, 1].map((index) => `${server.url}/${index}`);
  const network = {
    ...mainnet,
    selectedRpc: rpcUrls[0] ?? '',
    rpcUrlObjs: rpcUrls.map((url) => ({ url })),
    omni: { rpcUrls, blockExplorers: [] },
  };
  dispatch(
    createAssetToken({ chainType, address, walletAddress: 'me', chainId: 1, symbol: 'X', decimal: 3 }),
  );
  const [token] = selectAllAssetTokens() as [AssetTokenRecord];
  expect(isDecimalListed(token)).toBe(address !== 'uatom');
  expect(await confirmDecimal(token, network)).toBe(decimal ?? token.decimal);
});

test('a token is renamed only as its contract says, and a new one that calls itself otherwise is marked', async () => {
  const network = { ...mainnet, selectedRpc: `${server.url}/0`, rpcUrlObjs: [{ url: `${server.url}/0` }] };
  nodes = [6];
  const read = () => selectAllAssetTokens().map((token) => [token.symbol, token.name, token.isMisnamed]);
  const list = async (said: string, name: string) => {
    const token = { ...hold('ETHEREUM', { symbol: said, name }), symbol: said, name };
    await confirmTokens([token], network);
    return read();
  };
  symbol = 'usd\u200b ';
  expect(await list('USD', 'Dollar')).toEqual([['USD', 'Dollar', false]]);
  expect(await list('QDX', 'Exchange')).toEqual([['USD', 'Dollar', false]]);
  const asked = server.received.length;
  expect(await list('QDX', 'Exchange')).toEqual([['USD', 'Dollar', false]]);
  expect(server.received).toHaveLength(asked);
  symbol = 'USD2';
  expect(await list('USD2', 'New dollar')).toEqual([['USD2', 'New dollar', false]]);

  startWalletStore();
  expect(await list('QDX', 'Exchange')).toEqual([['QDX', 'Exchange', true]]);
});

test('a node is asked about a few tokens at a time, and not again before it has answered', async () => {
  const network = { ...mainnet, selectedRpc: `${server.url}/0`, rpcUrlObjs: [{ url: `${server.url}/0` }] };
  nodes = [6];
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  const tokens = Array.from({ length: 12 }, (_, index) => ({
    ...{ ...place, symbol: 'USD', decimal: 6 },
    address: `0x${String(index + 1).padStart(40, '0')}`,
  }));
  dispatch(createAssetToken(tokens));
  mostOpen = 0;
  await Promise.all([confirmTokens(tokens, network), confirmTokens(tokens, network)]);
  expect(mostOpen).toBeLessThanOrEqual(10);
  expect(server.received).toHaveLength(24);
  expect(selectAllAssetTokens().every(({ isDecimalConfirmed }) => isDecimalConfirmed)).toBe(true);
});
