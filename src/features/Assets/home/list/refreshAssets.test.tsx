/*
 * Runs the DeFi fetch and the gas correction against a real store, with only the `get` of the HTTP
 * client replaced. The DeFi tests look at the store while a request is open and again after it has
 * ended, because the steps in between are what the views show.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById, selectDeFiAssets } from '@/store/tokens/tokenSelectors';
import { ALICE, mainnet, polygon } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { fetchDefiPortfolio } from './defiPortfolio';
import { updateLocalEthTokenConfig } from './refreshAssets';

/**
 * Vitest moves vi.mock above the imports, so the object that its factory uses has to be hoisted as
 * well.
 */
const app = vi.hoisted(() => ({ get: vi.fn() }));
vi.mock('@/services/http/client', async (load) => ({ ...(await load<object>()), get: app.get }));

// The `void` matters: Vitest would take a returned function for a cleanup. The mocked `get` is not
// reset here, so each DeFi test sets its own answers.
beforeEach(() => void startStore([mainnet, polygon]));

const nothing = { total_value: 0, protocol_list: [] };
const portfolio = { total_value: 5, protocol_list: [{ protocol: 'Pool', total_value: 5 }] };

it.each([
  ['an answer', async () => ({ status: 200, data: portfolio }), { ...portfolio, hasError: false }],
  ['a refusal', async () => ({ status: 500 }), { ...nothing, hasError: true }],
  ['no connection', async () => Promise.reject(new Error()), { ...nothing, hasError: true }],
])('DeFi positions stop loading with %s, on their own network', async (_, answer, stored) => {
  app.get.mockImplementation(answer);
  // Not awaited yet, since the loading state is stored before the request is answered and has to
  // be seen at that point.
  const fetching = fetchDefiPortfolio(ALICE, 1);
  expect(selectDeFiAssets(ALICE, 1)).toEqual({ ...nothing, hasError: false, loading: true });
  await fetching;
  expect(selectDeFiAssets(ALICE, 1)).toEqual({ ...stored, loading: false });
  // The other chain still has the state of positions that were never fetched, which is loading
  // without `hasError`.
  expect(selectDeFiAssets(ALICE, 137)).toEqual({ ...nothing, loading: true });
});

it('DeFi positions stay when an earlier call fails late', async () => {
  let fail = (_error: Error) => {};
  // The first call gets a promise that stays open until `fail` is called, and the second gets the
  // portfolio at once.
  app.get.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  app.get.mockResolvedValue({ status: 200, data: portfolio });
  const early = fetchDefiPortfolio(ALICE, 1);
  await fetchDefiPortfolio(ALICE, 1);
  // By now `loading` is false again, so the late failure leaves the stored positions alone.
  fail(new Error('timeout'));
  await early;
  expect(selectDeFiAssets(ALICE, 1)).toEqual({ ...portfolio, hasError: false, loading: false });
});

it('DeFi positions go on counting while they load, and without a connection', async () => {
  app.get.mockResolvedValueOnce({ status: 200, data: portfolio });
  await fetchDefiPortfolio(ALICE, 1);
  app.get.mockRejectedValueOnce(new Error('offline'));
  const fetching = fetchDefiPortfolio(ALICE, 1);
  expect(selectDeFiAssets(ALICE, 1)).toEqual({ ...portfolio, hasError: false, loading: true });
  await fetching;
  // The total of 5 survives the failure, and only the error flag tells that it is not fresh.
  expect(selectDeFiAssets(ALICE, 1)).toEqual({ ...portfolio, hasError: true, loading: false });
});

it('corrects the gas of ether that an older version has stored, and no other', () => {
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  const ether = { chainType: 'ETHEREUM', walletAddress: ALICE, symbol: 'ETH', decimal: 18 } as const;
  const address = '0x0000000000000000000000000000000000000000';
  dispatch(
    createAssetToken([
      { ...ether, address, chainId: 1, defaultGas: '60000' },
      { ...ether, address, chainId: 137, defaultGas: '70000' },
    ]),
  );
  const wallet = selectWalletById(`ETHEREUM-${ALICE}`);
  // If the wallet were missing, nothing would be corrected and the check of the gas would fail.
  for (const network of [mainnet, polygon]) if (wallet) updateLocalEthTokenConfig(wallet, network);
  const gasOn = (chainId: number) =>
    selectAssetTokenById(`ETHEREUM-${chainId}-${ALICE}-${address}`)?.defaultGas;
  // Compared as numbers, so it does not matter whether the gas is stored as text.
  expect([gasOn(1), gasOn(137)].map(Number)).toEqual([21000, 70000]);
});
