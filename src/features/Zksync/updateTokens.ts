/*
 * Refreshes an account's zkSync tokens in the store. `updateTokens` writes the tokens with their
 * balances first, then starts the requests for logos and prices without waiting for them. Each of
 * the two writes its own map, so a failure of one leaves the balances and the other untouched.
 */
import { chainTypes } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { marketApi } from '@/services/api/market';
import { getTokens } from '@/services/api/tokens';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { NetworkRecord } from '@/store/models/types';
import { watchCurrency } from '@/store/tokens/fiatValues';
import { SyncWalletWrapper } from './SyncWalletWrapper';
import { getZkSyncEnvMatchedEthereum } from './zkConfig';
import { updateZksyncTokenLogoMap, updateZksyncTokenPriceMap, updateZksyncTokens } from './zksyncState';

const { ETHEREUM } = chainTypes;

async function updateLogos(tokens: ZksyncToken[]): Promise<void> {
  // Asks only about tokens that come without a logo of their own.
  const records = await getTokens(
    ETHEREUM,
    tokens.filter(({ logo }) => !logo).map(({ address }) => address),
  );
  if (!Array.isArray(records)) return;
  const logos = records.flatMap(({ address, logo }) =>
    address && typeof logo === 'string' ? [[address.toLowerCase(), logo]] : [],
  );
  updateZksyncTokenLogoMap(Object.fromEntries(logos));
}

async function updatePrices(tokens: ZksyncToken[]): Promise<void> {
  // Taken before the request, so that prices are dropped if the user's currency has changed by the
  // time they arrive.
  const isInCurrency = watchCurrency();
  const answer = await marketApi.getPrices(
    tokens.map(({ address }) => ({ chainType: ETHEREUM, address }) as const),
  );
  if (!Array.isArray(answer) || !isInCurrency()) return;
  updateZksyncTokenPriceMap(
    Object.fromEntries(answer.map(({ address, price }) => [address.toLowerCase(), price])),
  );
}

/** Reads the account's tokens anew; what can't be read stays as it was. */
export async function updateTokens(address: string, network: NetworkRecord): Promise<void> {
  // A chain without zkSync, such as 56, stops here; `getZkConfig` would answer with goerli for it.
  if (!getZkSyncEnvMatchedEthereum(network.chainId)) return;
  try {
    const account = await SyncWalletWrapper.at(address, network);
    const tokens = await account.getTokensWithCommittedBalances();
    updateZksyncTokens({ walletAddress: address, chainId: network.chainId, tokens });
    // The `try` around it doesn't catch what isn't awaited, so both requests need a `catch` of
    // their own.
    void updateLogos(tokens).catch(doNothing);
    void updatePrices(tokens).catch(doNothing);
  } catch {
    // The next refresh tries it again.
  }
}
