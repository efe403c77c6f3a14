import { get } from '@/services/http/client';
import { getPortfolioHost } from '@/services/http/hosts';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { updateWalletDeFiAssets } from '@/store/tokens/tokenRecords';
import { selectDeFiAssets } from '@/store/tokens/tokenSelectors';
import type { DeFiAssets } from '@/store/tokens/types';

type ChainId = NetworkRecord['chainId'];

interface Answer {
  status: number;
  data: DeFiAssets;
}

export const getDeFiPortfolio = (address: string, chainId: ChainId): Promise<Answer> =>
  get<Answer>(`${getPortfolioHost()}/defi/protocols`, { address, chainId: String(chainId) });

const nothing: DeFiAssets = { total_value: 0, protocol_list: [] };

/** Loads the positions of an address anew; until they are there the tab shows that it loads. */
export async function fetchDefiPortfolio(address: string, chainId: ChainId): Promise<void> {
  const store = (assets: DeFiAssets) => dispatch(updateWalletDeFiAssets(address, chainId, assets));
  store({ ...nothing, hasError: false, loading: true });
  const answer = await getDeFiPortfolio(address, chainId).catch(() => undefined);
  if (answer?.status === 200) store({ ...answer.data, hasError: false, loading: false });
  // A later call may have succeeded meanwhile.
  else if (selectDeFiAssets(address, chainId).loading) store({ ...nothing, hasError: true, loading: false });
}
