import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startServer } from '@/services/http/testServer';
import type { AssetTokenRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { selectAllAssetTokens } from '@/store/tokens/tokenSelectors';
import { ALICE, mainnet, startWalletStore, tron, USDC } from '@/store/wallets/testStore';
import { confirmDecimal, isDecimalListed } from './contractDecimals';

vi.mock('@/services/http/client', () => import('@/services/http/testClient'));

/** What each node says of the token's decimals, the one in use first. */
let nodes: (number | undefined)[] = [];
let server: Awaited<ReturnType<typeof startServer>>;

beforeEach(async () => {
  server = await startServer(({ url }) => {
    const said = nodes[Number(url[1])];
    if (said === undefined) return { status: 502, body: '' };
    const word = said.toString(16).padStart(64, '0');
    return { body: { id: 1, result: `0x${word}`, constant_result: [word] } };
  });
  startWalletStore();
});
afterEach(() => server.stop());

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

test('only the decimals of lists are asked about', () => {
  expect(isDecimalListed(hold('ETHEREUM'))).toBe(true);
  // Adding the token by hand as well keeps the list's decimals.
  expect(isDecimalListed(hold('ETHEREUM', { mode: 'USER', decimal: 8 }))).toBe(true);
  startWalletStore();
  expect(isDecimalListed(hold('ETHEREUM', { mode: 'USER' }))).toBe(false);
  startWalletStore();
  expect(isDecimalListed(hold('TRON', { address: '1002000' }))).toBe(false);
});
