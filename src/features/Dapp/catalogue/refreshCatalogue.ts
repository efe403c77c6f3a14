import { is } from '@/base/is';
import { api } from '@/services/api/api';
import { createDapp, updateBanner, updateCategory, updateRecommendIds } from '@/store/dapps/dappActions';
import { selectBanner, selectCategorys } from '@/store/dapps/dappSelectors';
import { readBanners, readCatalogue, readCategories } from './records';

/** Of a refresh that fails nothing shows but what the last one has stored. */
async function orNothing<Value>(refresh: () => Promise<Value>): Promise<Value | undefined> {
  try {
    return await refresh();
  } catch {
    return undefined;
  }
}

/** An empty part of the answer leaves what is stored. */
export const updateDapps = () =>
  orNothing(async () => {
    const catalogue = readCatalogue(await api.dapps.getDapps());
    if (catalogue.dapps.length > 0) createDapp(catalogue.dapps);
    if (catalogue.recommendIds.length > 0) updateRecommendIds(catalogue.recommendIds);
    return catalogue;
  });

export const updateCategorys = () =>
  orNothing(async () => {
    const { categories } = await api.dapps.getConfig();
    if (!is.objectLike(categories)) return;
    const current = readCategories(categories);
    if (!is.deepEqual(current, selectCategorys())) updateCategory(current);
  });

export const updateBanners = () =>
  orNothing(async () => {
    const banners = readBanners(await api.dapps.getBanners());
    if (!is.deepEqual(banners, selectBanner())) updateBanner(banners);
    return banners;
  });

export const refreshCatalogue = () => Promise.all([updateBanners(), updateDapps(), updateCategorys()]);
