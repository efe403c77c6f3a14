import type { MakeService } from './service';
import { getTokens } from './tokens';

/** The wallet server of Ethereum. */
export const ethereum: MakeService = (context) => ({
  methods: {
    'wallet.getTokenListByAddress': ({ address, chainId }: { address: string; chainId: string }) =>
      getTokens(context, chainId, address),
  },
});

/** The wallet server of a chain family without a node here: all its accounts are empty. */
export const emptyChain: MakeService = () => ({
  methods: { 'wallet.getTokenListByAddress': () => [] },
});
