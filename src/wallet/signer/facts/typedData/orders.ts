import { isETHAddress } from '@/base/addresses/addresses';
import { toBN } from '@/base/math';
import type { Trade } from '@/wallet/signer/facts/facts';
import { isOwner, type Members, readNumber, type SignedData, toAddress } from './signedData';
import { readCoins } from './tokens';

const EXTENSION = 1n << 249n;

/** Nothing else belongs to an order of 1inch with a fixed price. */
const FIXED =
  /^(salt|maker|receiver|allowedSender|makerAsset|takerAsset|makingAmount|takingAmount|makerTraits)$/;
const NOTHING = /^(0x)?0*$/;

/** By code that it names, an order of 1inch can ask for another price, down to nothing; its kin can take a fee. */
const hasOwnPrice = (order: Members): boolean =>
  (BigInt(readNumber(order.makerTraits) ?? 0) & EXTENSION) !== 0n ||
  Object.entries(order).some(([name, value]) => !FIXED.test(name) && !NOTHING.test(String(value)));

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
  const isMaker = !('maker' in order) || isOwner(data, order.maker);
  // 0x also has takers sign, who give the other token.
  const isTaker = !isMaker && isOwner(data, order.taker);
  if (!form || !(isMaker || isTaker)) return [];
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
