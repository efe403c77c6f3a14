/*
 * Fetches the DeFi positions of an address on a chain and records each stage in the store, where
 * the views and the wallet total read them.
 */
import type { ChainId } from '@/base/caip2';
import { get } from '@/services/http/client';
import { getPortfolioHost } from '@/services/http/hosts';
import { dispatch } from '@/store/storeAccessor';
import { watchCurrency } from '@/store/tokens/fiatValues';
import { updateWalletDeFiAssets } from '@/store/tokens/tokenRecords';
import { selectDeFiAssets } from '@/store/tokens/tokenSelectors';
import type { DeFiAssets } from '@/store/tokens/types';

interface Answer {
  status: number;
  data: DeFiAssets;
}

export const getDeFiPortfolio = (address: string, chainId: ChainId): Promise<Answer> =>
  get<Answer>(`${getPortfolioHost()}/defi/protocols`, { address, chainId: String(chainId) });

/** Loads the positions of an address anew. Until they are there, the known ones go on counting in its total. */
export async function fetchDefiPortfolio(address: string, chainId: ChainId): Promise<void> {
  const store = (assets: DeFiAssets) => dispatch(updateWalletDeFiAssets(address, chainId, assets));
  const known = selectDeFiAssets(address, chainId);
  store({ ...known, hasError: false, loading: true });
  // Created before the request, so that the check after it covers the whole wait.
  const isInCurrency = watchCurrency();
  // A failed request becomes undefined and then takes the same path as an answer with another
  // status than 200.
  const answer = await getDeFiPortfolio(address, chainId).catch(() => undefined);
  if (!isInCurrency()) return;
  if (answer?.status === 200) store({ ...answer.data, hasError: false, loading: false });
  // A later call may have succeeded meanwhile.
  else if (selectDeFiAssets(address, chainId).loading) store({ ...known, hasError: true, loading: false });
}
