import { isETHAddress } from '@/base/addresses/addresses';
import { toBN } from '@/base/math';
import type { Trade } from '@/wallet/signer/facts/facts';
import { isOwner, readNumber, type SignedData, toAddress } from './signedData';
import { readCoins } from './tokens';

/** Orders of the app's own exchange and of CoW: whoever signs one gives the sold token away for the other. */
export function readOrder(data: SignedData): Trade[] {
  const { message: order, domain } = data;
  const isCow = 'sellToken' in order;
  const [soldToken, boughtToken, to] = isCow
    ? [order.sellToken, order.buyToken, order.receiver]
    : [order.takerAssetAddr, order.makerAssetAddr, order.receiverAddr];
  const amounts = isCow
    ? [order.sellAmount, order.buyAmount, order.feeAmount]
    : [order.takerAssetAmount, order.makerAssetAmount, 0];
  const [sold, bought, fee] = amounts.map(readNumber);
  const isOrder = [soldToken, boughtToken, to].every(isETHAddress);
  if (!isOrder || sold === undefined || bought === undefined || fee === undefined) return [];
  // CoW also takes nobody for the signer.
  const isOwn = isOwner(data, to) || (isCow && Number(to) === 0);
  return [
    {
      kind: 'trade',
      contract: toAddress(domain.verifyingContract),
      sold: [readCoins(data, soldToken, toBN(sold).plus(fee).toFixed())],
      bought: [readCoins(data, boughtToken, bought)],
      ...(!isOwn && { to: toAddress(to) }),
    },
  ];
}
