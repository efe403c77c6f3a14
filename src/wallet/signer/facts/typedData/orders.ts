import { isETHAddress } from '@/base/addresses/addresses';
import { toBN } from '@/base/math';
import { matches } from '@/base/text';
import type { Trade } from '@/wallet/signer/facts/facts';
import { isOwner, type Members, readNumber, type SignedData, toAddress } from './signedData';
import { readCoins } from './tokens';

const EXTENSION = 1n << 249n;
const isBytes = matches(/^0x([\da-f]{2})+$/i);

/** By code that it names, an order of 1inch can ask for another price, down to nothing. */
const hasOwnPrice = ({ makerTraits = 0, ...order }: Members): boolean =>
  (BigInt(readNumber(makerTraits) ?? 0) & EXTENSION) !== 0n ||
  Object.values(order).some((value) => isBytes(value) && !isETHAddress(value));

/** What an exchange calls the members of its orders. */
interface Form {
  sold: [token: string, amount: string];
  bought: [token: string, amount: string];
  /** Who gets what is bought; without one, the signer. */
  to?: string;
  /** Goes along with what is sold. */
  fee?: string;
  /** The order doesn't tell what comes back. */
  isPriceOpen?: (order: Members) => boolean;
}

const forms: Form[] = [
  // The app's own exchange
  {
    sold: ['takerAssetAddr', 'takerAssetAmount'],
    bought: ['makerAssetAddr', 'makerAssetAmount'],
    to: 'receiverAddr',
  },
  // CoW
  { sold: ['sellToken', 'sellAmount'], bought: ['buyToken', 'buyAmount'], to: 'receiver', fee: 'feeAmount' },
  // 1inch
  {
    sold: ['makerAsset', 'makingAmount'],
    bought: ['takerAsset', 'takingAmount'],
    to: 'receiver',
    isPriceOpen: hasOwnPrice,
  },
  // 0x
  { sold: ['makerToken', 'makerAmount'], bought: ['takerToken', 'takerAmount'] },
];

/** Orders of exchanges: whoever signs one gives the sold token away for the other. */
export function readOrder(data: SignedData): Trade[] {
  const { message: order, domain } = data;
  const form = forms.find(({ sold: [token] }) => token in order);
  if (!form) return [];
  // 0x also has takers sign, who give the other token.
  const isTaker = isOwner(data, order.taker) && !isOwner(data, order.maker);
  const sides = isTaker ? [form.bought, form.sold] : [form.sold, form.bought];
  const [soldToken, boughtToken] = sides.map(([token]) => order[token]);
  const [sold, bought] = sides.map(([, amount]) => readNumber(order[amount]));
  const fee = form.fee ? readNumber(order[form.fee]) : '0';
  const to = form.to ? order[form.to] : data.owner;
  const isOrder = [soldToken, boughtToken, to].every(isETHAddress);
  if (!isOrder || sold === undefined || bought === undefined || fee === undefined) return [];
  // A receiver that is nobody stands for the signer.
  const isOwn = isOwner(data, to) || (form.to === 'receiver' && Number(to) === 0);
  return [
    {
      kind: 'trade',
      contract: toAddress(domain.verifyingContract),
      sold: [readCoins(data, soldToken, toBN(sold).plus(fee).toFixed())],
      bought: form.isPriceOpen?.(order) ? [] : [readCoins(data, boughtToken, bought)],
      ...(!isOwn && { to: toAddress(to) }),
    },
  ];
}
