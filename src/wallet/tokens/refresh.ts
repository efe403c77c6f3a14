import { genAccountId } from '@/base/caip2';
import { eventBus } from '@/base/eventBus';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { dispatch } from '@/store/storeAccessor';
import { RiskLevel } from '@/store/tokens/risk';
import { toAddressKey } from '@/store/tokens/sorting';
import { updateSourceData } from '@/store/tokens/tokenRecords';
import { selectSourceData, selectVisibleAssetTokens } from '@/store/tokens/tokenSelectors';
import type { RefreshableToken } from '@/store/tokens/types';
import { toTokenFields } from '@/wallet/tokens/balances';
import {
  updateAssetsPriceChunk,
  updateBatchAssetTokenBalanceChunk,
  updateTokenListChunk,
} from '@/wallet/tokens/tokenActions';

declare module '@/base/eventBus' {
  interface AppEvents {
    'assetToken/updateBalance': [];
  }
}

/** Refreshes balances and prices of the tokens that the wallet shows on the network. */
export function updateBalanceAndPrice(wallet: Pick<WalletRecord, 'id'>, network: NetworkRecord): void {
  const tokens = selectVisibleAssetTokens(wallet.id, network.chainId);
  dispatch(updateBatchAssetTokenBalanceChunk(tokens))
    .then(
      () => void eventBus.emit('assetToken/updateBalance'),
      // The tokens keep the balances they had.
      () => {},
    )
    .finally(() => eventBus.emit('assetListStopLoading', wallet.id, network.id));
  void dispatch(updateAssetsPriceChunk(tokens, network));
}

/** Refreshes the token list, then balances and prices; the promise is that of the list. */
export function updateWalletTokenListAndBalance(
  wallet: Pick<WalletRecord, 'id' | 'chainType' | 'address'>,
  network: NetworkRecord,
  riskLevel: number = RiskLevel.all,
): Promise<void> {
  const listing = dispatch(updateTokenListChunk(wallet.chainType, wallet.address, network, riskLevel));
  const goOn = () => updateBalanceAndPrice(wallet, network);
  listing.then(goOn, goOn);
  return listing;
}

/** Refreshes balances in the account's server list: those of the given tokens, or all. */
export async function updateSourceDataTokenBalance(
  wallet: WalletRecord | null | undefined,
  tokens: RefreshableToken[] = [],
): Promise<void> {
  if (!wallet) return;
  const accountId = genAccountId(selectNetworkByWallet(wallet).caip2, wallet.address);
  const asked = tokens.length > 0 ? tokens : selectSourceData(accountId);
  const values = await dispatch(updateBatchAssetTokenBalanceChunk(asked)).catch(() => undefined);
  if (!values) return;

  const fetched = new Map(
    asked.flatMap(({ address, balance }, index) => {
      const value = values[index];
      // From the list itself, what hasn't changed need not be written: it may be a balance that wasn't found.
      const isKnown = value === undefined || (asked !== tokens && value === balance);
      return isKnown ? [] : [[toAddressKey(address), value] as const];
    }),
  );
  // The list may have changed meanwhile: only balances go into it.
  const sourceData = selectSourceData(accountId);
  if (fetched.size === 0 || sourceData.length === 0) return;
  dispatch(
    updateSourceData(
      accountId,
      sourceData.map((token) => {
        const value = fetched.get(toAddressKey(token.address));
        return value === undefined ? token : { ...token, ...toTokenFields(value) };
      }),
    ),
  );
}
