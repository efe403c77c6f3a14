import { beforeEach, expect, it, vi } from 'vitest';
import { selectAllDapps, selectCategorys, selectRecommendDapps } from '@/store/dapps/dappSelectors';
import { openFreshRealm } from '@/store/database/testRealm';
import { startLocalDataStore } from '@/store/localData/testStore';
import { refreshCatalogue } from './refreshCatalogue';

const served = vi.hoisted(() => ({ dapps: [] as unknown, config: {} as unknown }));

vi.mock('@/services/api/api', () => ({
  api: {
    dapps: {
      getDapps: async () => served.dapps,
      getConfig: async () => served.config,
      getBanners: async () => Promise.reject(new Error('offline')),
    },
  },
}));

beforeEach(async () => {
  await openFreshRealm();
  startLocalDataStore();
});

const dapp = (id: number, more = {}) => ({ id, name: `DApp ${id}`, url: `https://${id}.example`, ...more });

it('stores what it can read of the catalogue, and keeps what an answer leaves out', async () => {
  served.dapps = [
    { section: 'RECOMMEND', dapps: [dapp(1), dapp(2, { url: 'javascript:alert(1)' }), null] },
    { section: 'ALL', dapps: [dapp(3, { logo: {} })] },
  ];
  served.config = { categories: { EOS: [{ categoryId: 4, title: 'Tools' }, 'odd'], TRON: null } };
  await refreshCatalogue();
  served.dapps = [{ section: 'ALL', dapps: [dapp(1), dapp(5)] }, {}];
  served.config = {};
  await refreshCatalogue();
  expect(selectAllDapps().map(({ id }) => id)).toEqual([1, 5]);
  expect(selectRecommendDapps().map(({ id }) => id)).toEqual([1]);
  expect(selectCategorys()).toEqual({ EOS: [{ categoryId: 4, title: 'Tools' }], TRON: [] });
});
