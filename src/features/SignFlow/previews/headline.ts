import { type Deed, type Facts, formatAmount, joinParts, type Payment } from '@/wallet/signer/facts/facts';

/** What a sheet tells in large figures, and to whom it goes. */
export interface Headline {
  amount?: string;
  symbol?: string;
  receiver?: string;
  /** The payment that it tells of. */
  payment?: Payment;
  /** What is left to tell in rows. */
  others: Deed[];
}

/** Pieces of collections, and what others pay, have rows that say so. */
const isPlain = (deed: Deed): deed is Payment =>
  deed.kind === 'payment' && deed.tokenId === undefined && !deed.from;

/** `coin`: the symbol of what a call without a payment pays nothing of. */
export function getHeadline(facts: Facts, coin: string): Headline {
  const { deeds } = facts;
  const first = deeds.find(isPlain);
  if (first) {
    const { payment, parts } = joinParts(first, facts);
    const { asset, amount, to } = payment;
    return {
      amount: formatAmount(asset, amount),
      symbol: asset.symbol,
      receiver: to,
      payment,
      others: deeds.filter((deed) => !parts.includes(deed)),
    };
  }
  const [call] = deeds;
  return call?.kind === 'call'
    ? { amount: '0', symbol: coin, receiver: call.contract, others: deeds }
    : { others: deeds };
}
