import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { captureQuandrelException } from '@/base/errorReporter';
import type { BigNumber } from '@/base/math';
import { toBN } from '@/base/math';
import type { TokenPrice } from '@/services/api/market';
import { selectQuandrelRecentRecords } from '@/services/exchange/quandrelStore';
import type { TradableToken } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { getAssetBalanceBN, getSourceTokenBalanceBN } from '@/store/tokens/tokenSelectors';

export interface OfferedToken extends TradableToken {
  balance: BigNumber;
  /** What the user holds of it is worth; no number while its price is unknown. */
  tokenValue: BigNumber;
  /** How many of the user's recent trades sold it. */
  counts: number;
}

interface Options {
  data: TradableToken[];
  tokenPrices: TokenPrice[];
  wallet: WalletRecord;
  chainId: string | number;
  /** The account's list of tokens: with it, balances change. */
  sourceData: unknown;
  sortByRecentTrade: boolean;
}

const worthOf = ({ tokenValue }: OfferedToken) => tokenValue.toNumber() || 0;

function appraise({ data, tokenPrices, wallet, chainId }: Options, counts: Record<string, number>) {
  const prices = new Map(tokenPrices.map(({ address, price }) => [address?.toLowerCase(), price]));
  return data.map((token): OfferedToken => {
    const { contractAddress, symbol } = token;
    const held = getAssetBalanceBN(contractAddress, wallet, chainId);
    return {
      ...token,
      balance: getSourceTokenBalanceBN(contractAddress, wallet, chainId),
      tokenValue: held.isZero() ? held : held.times(toBN(prices.get(contractAddress.toLowerCase()))),
      counts: counts[symbol] ?? 0,
    };
  });
}

/** The tokens to choose from: those that the user sold most often come first, or those that are worth most. */
export function useOfferedTokens(options: Options): OfferedToken[] {
  const counts = useSelector(selectQuandrelRecentRecords);
  const { data, tokenPrices, wallet, chainId, sourceData, sortByRecentTrade } = options;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the balances are those of the list of tokens
  const tokens = useMemo(() => {
    try {
      return appraise(options, counts).sort((one, other) => worthOf(other) - worthOf(one));
    } catch (error) {
      captureQuandrelException(error);
      return [];
    }
  }, [data, tokenPrices, wallet, chainId, sourceData, counts]);

  return useMemo(
    () => (sortByRecentTrade ? [...tokens].sort((one, other) => other.counts - one.counts) : tokens),
    [tokens, sortByRecentTrade],
  );
}
