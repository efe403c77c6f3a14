import { beforeAll, expect, test, vi } from 'vitest';
import { fetchDefiPortfolio } from '@/features/Assets/home/list/defiPortfolio';
import { marketApi } from '@/services/api/market';
import { configureStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import { setCurrency } from '@/store/deviceActions';
import { zksyncTokenPriceMapState } from '@/store/localData/featureRecords';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken, updateWalletDeFiAssets } from '@/store/tokens/tokenRecords';
import { selectAllAssetTokens, selectDeFiAssets } from '@/store/tokens/tokenSelectors';
import { ALICE, mainnet, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { updateAssetsPriceChunk } from '@/wallet/tokens/tokenActions';

const { get } = vi.hoisted(() => ({ get: vi.fn() }));
vi.mock('@/services/http/client', async (load) => ({ ...(await load<object>()), get }));

const readValues = () => [
  selectAllAssetTokens().map(({ price }) => price),
  selectDeFiAssets(ALICE, 1).total_value,
  zksyncTokenPriceMapState.get(),
];

beforeAll(async () => {
  await openRealm();
  await configureStore(() => {});
  dispatch(setCurrency('USD'));
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  const token = { address: USDC, symbol: 'USDC', decimal: 6, price: 1 };
  const owner = { chainType: 'ETHEREUM' as const, chainId: 1, walletAddress: ALICE };
  dispatch(createAssetToken({ ...owner, ...token }));
  dispatch(updateWalletDeFiAssets(ALICE, 1, { total_value: 5, protocol_list: [] }));
  zksyncTokenPriceMapState.set({ [USDC]: 1 });
});

test('values in the old currency are gone with it, and do not come back with late answers', async () => {
  dispatch(setCurrency('USD'));
  expect(readValues()).toEqual([[1], 5, { [USDC]: 1 }]);

  let answer = () => {};
  const whenAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const prices = [{ chainType: 'ETHEREUM', address: USDC, price: 1.01 }];
  vi.spyOn(marketApi, 'getPrices').mockImplementation(() => whenAnswered.then(() => prices as never));
  get.mockImplementation(() => whenAnswered.then(() => ({ status: 200, data: { total_value: 6 } })));
  const ask = () => [
    dispatch(updateAssetsPriceChunk(selectAllAssetTokens(), mainnet)),
    fetchDefiPortfolio(ALICE, 1),
  ];
  const early = ask();
  dispatch(setCurrency('JPY'));
  const forgotten = [[undefined], 0, {}];
  expect(readValues()).toEqual(forgotten);
  answer();
  await Promise.all(early);
  expect(readValues()).toEqual(forgotten);
  await Promise.all(ask());
  expect(readValues()).toEqual([[1.01], 6, {}]);
});
