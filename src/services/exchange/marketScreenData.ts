import isEqual from 'fast-deep-equal';
import { captureQuandrelException } from '@/base/errorReporter';
import { marketApi } from '@/services/api/market';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { quandrelApi } from './quandrelApi';
import type { QuandrelNews } from './types';

export const UPDATE_MARKET_SCREEN_DATA_LIST = 'UPDATE_MARKET_SCREEN_DATA_LIST';
export const UPDATE_MARKET_QUANDREL_NEWS = 'UPDATE_MARKET_QUANDREL_NEWS';

export const updateMarketScreenDataList = (list: unknown[]) => ({
  type: UPDATE_MARKET_SCREEN_DATA_LIST,
  payload: list,
});
export const updateMarketQuandrelNews = (items: QuandrelNews[]) => ({
  type: UPDATE_MARKET_QUANDREL_NEWS,
  payload: items,
});

const NO_NEWS: QuandrelNews[] = [];

export const selectMarketScreenDataList = newSelector(
  ({ marketScreenData }: RootState) => marketScreenData,
  ({ list }) => list,
);
export const selectMarketQuandrelNews = newSelector(
  ({ marketScreenData }: RootState) => marketScreenData,
  ({ news }) => (news as QuandrelNews[] | undefined) ?? NO_NEWS,
);

export async function updateEventListAsync(): Promise<void> {
  try {
    const { items } = await quandrelApi.getQuandrelNews();
    if (!isEqual(items, selectMarketQuandrelNews())) dispatch(updateMarketQuandrelNews(items));
  } catch (error) {
    captureQuandrelException(error);
  }
}

export async function updateListAsync(): Promise<void> {
  try {
    const list = await marketApi.getList();
    if (!isEqual(list, selectMarketScreenDataList())) dispatch(updateMarketScreenDataList(list));
  } catch (error) {
    captureQuandrelException(error);
  }
}

export async function updateMarketScreenDataAsync(): Promise<void> {
  await Promise.all([updateEventListAsync(), updateListAsync()]);
}
