/*
 * Passes order book calls to the market host with hardly any shaping; the list queries turn a null
 * answer into an empty list.
 */
import { jsonrpc } from '@/services/http/client';
import { getMarketHost } from '@/services/http/hosts';

/** Orders, fills and queries of the order book go to the service as the caller builds them. */
export type DexRecord = Record<string, unknown>;

const call = <T = unknown>(method: string, params: unknown) =>
  jsonrpc.get<T>(getMarketHost(), method, params);

const getList = async (method: string, query: DexRecord) =>
  (await call<DexRecord[] | null>(method, [query])) ?? [];

export const dexApi = {
  getOrderBook: (query: DexRecord) => call('dex.getOrderBook', [query]),
  placeOrder: (order: DexRecord) => call('dex.placeOrder', [order]),
  fillOrder: (fill: DexRecord) => call('dex.fillOrder', [fill]),
  // The whole array is the first param, so two fills go out as [[a, b]].
  batchFillOrders: (fills: DexRecord[]) => call('dex.batchFillOrders', [fills]),
  // Unlike its neighbours it adds no array around the params, so the caller must pass them in
  // their final shape.
  cancelOrdersWithHash: (params: unknown) => call('dex.cancelOrdersWithHash', params),
  getOrders: (query: DexRecord) => getList('dex.getOrders', query),
  getMakerTrades: (query: DexRecord) => getList('dex.getMakerTrades', query),
  getTakerTrades: (query: DexRecord) => getList('dex.getTakerTrades', query),
  getCompetition: (address: string) => call('dex.getCompetition', [{ address }]),
};
