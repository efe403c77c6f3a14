import type { OrderRecord } from '@/services/exchange/types';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';

/** By which an order is remembered as seen. */
export const hashOf = ({ executeTxHash }: OrderRecord) => executeTxHash.toLowerCase();

/** The execution hashes of the orders that the user has seen, in lower case. */
export const selectQuandrelVisitedRecords = newSelector(
  ({ instantExRecords }: RootState) => instantExRecords.quandrelVisited,
  (hashes) => hashes,
);

/** Takes the place of what was seen before. */
export const updateQuandrelVisitedRecords = (payload: string | string[]) => ({
  type: 'UPDATE_QUANDREL_VISITED_RECORDS',
  payload,
});
