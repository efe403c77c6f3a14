import { useCallback, useEffect, useRef, useState } from 'react';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { type NftContract, type NftMarketplace, NftService } from './NftService';

interface LoaderState {
  data: { list: NftContract[]; marketplaces: NftMarketplace[] };
  loading: boolean;
  hasError: boolean;
}

const initialState: LoaderState = {
  data: { list: [], marketplaces: [] },
  loading: true,
  hasError: false,
};

/** The NFTs of the current wallet. A "hard" load begins anew, a "soft" one keeps what is there. */
export function useNftContractList() {
  const address = useCurrentWallet()?.address;
  const { caip2 } = useCurrentNetwork();
  const [state, setState] = useState(initialState);
  const latestLoad = useRef(0);

  const load = useCallback(
    async (mode: 'soft' | 'hard' = 'soft') => {
      latestLoad.current += 1;
      const number = latestLoad.current;
      const apply = (change: (current: LoaderState) => LoaderState) => {
        if (number === latestLoad.current) setState(change);
      };
      if (!address) return;

      const isHard = mode === 'hard';
      if (isHard) setState(initialState);
      try {
        const { contracts, marketplaces } = await NftService.forWallet(address, caip2).getUserContracts();
        apply(() => ({ data: { list: contracts, marketplaces }, loading: false, hasError: false }));
      } catch {
        // A soft load may have taken the place of a hard one that had brought nothing yet.
        apply(({ data, loading }) => ({ data, loading: false, hasError: isHard || loading }));
      }
    },
    [address, caip2],
  );

  useEffect(() => {
    void load('hard');
    return () => {
      // Answers for another account come too late.
      latestLoad.current += 1;
      setState({ ...initialState, loading: false });
    };
  }, [load]);

  return [state, load] as const;
}
