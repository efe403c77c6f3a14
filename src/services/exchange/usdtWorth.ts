import { toBN } from '@/base/math';
import { quandrelApi } from './quandrelApi';
import type { Amount, TradableToken } from './types';

interface Trade {
  makerToken: Pick<TradableToken, 'symbol'>;
  takerToken: Pick<TradableToken, 'symbol'>;
  makerTokenAmountUnit: Amount;
  takerTokenAmountUnit: Amount;
}

interface Side {
  symbol: string;
  amount: Amount;
}

const toNumber = (amount: Amount, price: Amount = 1): number | undefined => {
  const worth = toBN(amount).times(toBN(price));
  return worth.isFinite() ? worth.toNumber() : undefined;
};

async function getWorth({ symbol, amount }: Side): Promise<number | undefined> {
  if (symbol === 'USDT') return toNumber(amount);
  try {
    const { price } = await quandrelApi.getMarketPrice(symbol, 'USDT');
    return toNumber(amount, price);
  } catch {
    // The call has reported its failure; the trade's other side may have a price.
    return undefined;
  }
}

/** What a trade is worth in USDT, told by the side whose price is known best. */
export async function getUSDTWorth(trade: Trade): Promise<number | undefined> {
  const sold = { symbol: trade.makerToken.symbol.toUpperCase(), amount: trade.makerTokenAmountUnit };
  const bought = { symbol: trade.takerToken.symbol.toUpperCase(), amount: trade.takerTokenAmountUnit };
  const sides: Side[] = [sold, bought];
  const reference =
    sides.find(({ symbol }) => symbol === 'USDT') ??
    sides.find(({ symbol }) => symbol === 'ETH') ??
    sides.find(({ symbol }) => symbol !== 'VEXIL') ??
    sold;
  const other = sides.find(({ symbol }) => symbol !== reference.symbol);
  return (await getWorth(reference)) ?? (other && getWorth(other));
}
