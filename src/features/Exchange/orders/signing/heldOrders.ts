import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import { textOf } from '@/base/text';
import { selectQuandrelStore } from '@/services/exchange/quandrelStore';
import type { SignedOrderRequest } from '@/services/exchange/types';
import { makeNotes } from '@/store/persistence/notes';
import type { QuotedOrder } from './types';

// Whoever holds a signed order can have it carried out until its deadline, whatever he says of it.

type Terms = Pick<
  QuotedOrder,
  | 'takerAssetAddress'
  | 'makerAssetAddress'
  | 'takerAssetAmount'
  | 'makerAssetAmount'
  | 'expirationTimeSeconds'
>;

interface HeldOrder extends Terms {
  executeTxHash: string;
  userAddress: string;
}

const notes = makeNotes<HeldOrder>('HELD_ORDERS', 50);

/** Notes an order that is about to be handed to the exchange. */
export const keepOrder = ({ userAddress, order }: Pick<SignedOrderRequest, 'userAddress' | 'order'>) =>
  notes.change((orders) => [
    ...orders,
    {
      userAddress,
      executeTxHash: order.executeTxHash,
      takerAssetAddress: textOf(order.takerAssetAddress),
      makerAssetAddress: textOf(order.makerAssetAddress),
      takerAssetAmount: textOf(order.takerAssetAmount),
      makerAssetAmount: textOf(order.makerAssetAmount),
      expirationTimeSeconds: Number(order.expirationTimeSeconds),
    },
  ]);

/** For orders that have succeeded: they can't do so again. */
export const forgetOrders = (hashes: string[]): Promise<void> =>
  notes.change((orders) =>
    orders.filter(({ executeTxHash }) => !hashes.some((hash) => isUpperCaseEqual(hash, executeTxHash))),
  );

/** Market makers trade wrapped ether in its place. */
const toToken = (address: string) =>
  isUpperCaseEqual(address, selectQuandrelStore().wethContractAddress) ? ADDRESS_ETH : address;

const isSameToken = (one: string, other: string) => isUpperCaseEqual(toToken(one), toToken(other));

const isSameTrade = (one: Terms, other: Terms): boolean =>
  isSameToken(one.takerAssetAddress, other.takerAssetAddress) &&
  isSameToken(one.makerAssetAddress, other.makerAssetAddress) &&
  // The user has typed one of them.
  (toBN(one.takerAssetAmount).eq(other.takerAssetAmount) ||
    toBN(one.makerAssetAmount).eq(other.makerAssetAmount));

/** Whether the exchange can still carry out an earlier order for the same trade. `now` is in seconds. */
export async function isHeldAlready(userAddress: string, order: Terms, now: number): Promise<boolean> {
  return (await notes.read()).some(
    (held) =>
      isUpperCaseEqual(held.userAddress, userAddress) &&
      Number(held.expirationTimeSeconds) > now &&
      isSameTrade(held, order),
  );
}
