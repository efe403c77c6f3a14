import { genAccountId } from '@/base/caip2';
import { type ChainType, isBitcoinLike, isCosmos, isEthereum, isTron } from '@/base/chainTypes';
import { chainClients } from '@/chains/chainClients';
import { api } from '@/services/api/api';
import type { ServerToken } from '@/services/api/tokens';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import type { Thunk } from '@/store/state';
import { watchCurrency } from '@/store/tokens/fiatValues';
import { toAddressKey } from '@/store/tokens/sorting';
import {
  checkNewWalletTokenDatas,
  genAssetTokenFromWalletCurrentDatas,
  genNewTokenFromWalletCurrentDatas,
  genSourceDataToken,
  readListedToken,
} from '@/store/tokens/tokenLists';
import {
  createAssetToken,
  deleteAssetToken,
  updateAssetToken,
  updateNewTokens,
  updateSourceData,
} from '@/store/tokens/tokenRecords';
import {
  genAssetTokensFromWalletAndChain,
  selectAssetTokenById,
  selectNewTokens,
  selectSourceData,
} from '@/store/tokens/tokenSelectors';
import type { RefreshableToken, SourceToken } from '@/store/tokens/types';
import { isServedChain } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { type BalanceValue, fetchBalances, toBalanceValue, toTokenFields } from '@/wallet/tokens/balances';
import { confirmTokens } from '@/wallet/tokens/contractDecimals';

interface Account {
  chainType: ChainType;
  address: string;
  network: NetworkRecord;
}

/** The wallet may have been deleted while the backend was working on its list. */
const isStored = ({ chainType, address }: Account) =>
  Boolean(selectWalletById(genWalletId(chainType, address)));

const toOwnTokens = (tokens: ServerToken[], { chainType, address, network }: Account) =>
  tokens.map(
    (token): SourceToken => ({
      ...readListedToken(token),
      chainType,
      walletAddress: address,
      chainId: network.chainId,
    }),
  );

const isKnown = ({ address, ...token }: SourceToken) =>
  Boolean(selectAssetTokenById(genAssetTokenId({ ...token, tokenAddress: address })));

/**
 * Shows the listed tokens, for chains whose lists hold only what the account owns. What the user has hidden
 * stays hidden.
 */
const showTokens = (tokens: SourceToken[]) =>
  createAssetToken(tokens.map((token) => (isKnown(token) ? token : { ...token, visible: 'OPEN' })));

const updateBitcoinTokens =
  (account: Account): Thunk<Promise<void>> =>
  async (dispatch) => {
    const { chainType, address } = account;
    const tokens = await api.tokens
      .getBitcoinLikeTokenListByAddress(chainType, address)
      .catch(() => undefined);
    if (!tokens || !isStored(account)) return;
    const own = toOwnTokens(tokens, account);
    dispatch(showTokens(own));
    void confirmTokens(own, account.network);
  };

const updateOwnedTokens =
  (account: Account): Thunk<Promise<void>> =>
  async (dispatch) => {
    const { chainType, address, network } = account;
    const listed = isCosmos(chainType)
      ? await chainClients.COSMOS.getTokenListByAddress(address, network)
      : await api.tokens.getTokenListByAddress(chainType, address, network);
    if (!isStored(account)) return;
    const tokens = toOwnTokens(listed, account);
    if (isTron(chainType)) dispatch(updateSourceData(genAccountId(network.caip2, address), tokens));
    dispatch(showTokens(tokens));
    void confirmTokens(tokens, network);
  };

const updateListedTokens =
  (account: Account, riskLevel?: number): Thunk<Promise<void>> =>
  async (dispatch) => {
    const { chainType, address, network } = account;
    const { chainId, caip2 } = network;
    const tokens = await api.tokens
      .getTokenListByAddress(chainType, address, network, riskLevel)
      .catch(() => undefined);

    const wallet = selectWalletById(genWalletId(chainType, address));
    if (!tokens || !wallet) return;
    const accountId = genAccountId(caip2, address);
    const oldSourceData = selectSourceData(accountId);
    const newSourceData = genSourceDataToken({
      oldSourceData,
      chainId,
      tokens,
      chainType,
      walletAddress: address,
    });
    dispatch(updateSourceData(accountId, newSourceData));

    const currentTokens = genAssetTokensFromWalletAndChain(chainType, wallet.id, chainId);
    const oldNewTokens = selectNewTokens(accountId, wallet.id);
    const isNewWallet = checkNewWalletTokenDatas(oldSourceData, newSourceData, currentTokens);
    const lists = { oldSourceData, newSourceData, currentTokens, oldNewTokens };
    const { needUpdateAssetToken, needDeleteAssetTokeIds } = genAssetTokenFromWalletCurrentDatas(
      isNewWallet,
      caip2,
      Boolean(wallet.showAllTokenSwitch),
      lists,
    );
    dispatch(updateNewTokens(accountId, genNewTokenFromWalletCurrentDatas(isNewWallet, caip2, lists)));
    dispatch(createAssetToken(needUpdateAssetToken));
    if (needDeleteAssetTokeIds.length > 0) dispatch(deleteAssetToken(needDeleteAssetTokeIds));
    // A new wallet doesn't wait for its node.
    void confirmTokens(needUpdateAssetToken, network);
  };

/**
 * Brings a wallet's tokens on a network in line with the backend's list. Without an answer the wallet keeps
 * what it had; on Cosmos and Tron the promise then rejects.
 */
export const updateTokenListChunk =
  (chainType: ChainType, address: string, network: NetworkRecord, riskLevel?: number): Thunk<Promise<void>> =>
  async (dispatch) => {
    const account = { chainType, address, network };
    if (isCosmos(chainType) || isTron(chainType)) return dispatch(updateOwnedTokens(account));
    return dispatch(
      isBitcoinLike(chainType) ? updateBitcoinTokens(account) : updateListedTokens(account, riskLevel),
    );
  };

/** One call answers for all tokens of a Tron account, with null for those it could not read. */
async function fetchTronBalances(tokens: RefreshableToken[], walletAddress: string) {
  const balances = await chainClients.TRON.getBalance(
    walletAddress,
    tokens.map(({ address }) => address),
  );
  return tokens.map((_, index) => toBalanceValue(balances[index], 'TRON'));
}

/** Which refresh a stored balance comes from: a slow answer must not take the place of a later one. */
const latestRefreshes = new Map<string, number>();
let refreshCount = 0;

/**
 * Reads the balances of one wallet's tokens from their chain and stores those of stored tokens. Resolves
 * with a balance for each token, which is the known one where the chain gave none.
 */
export const updateBatchAssetTokenBalanceChunk =
  (tokens: RefreshableToken[]): Thunk<Promise<(BalanceValue | undefined)[]>> =>
  async (dispatch) => {
    const [first] = tokens;
    if (!first) return [];
    const { chainType, chainId, walletAddress } = first;
    refreshCount += 1;
    const refresh = refreshCount;
    const answers = isTron(chainType)
      ? await fetchTronBalances(tokens, walletAddress)
      : await fetchBalances(tokens);
    const isOfChain = isEthereum(chainType) || isServedChain(chainType, chainId, walletAddress);
    const balances = isOfChain ? answers : [];
    // A known balance is not written again: another refresh may have stored a newer one.
    const updates = tokens.flatMap(({ id }, index) => {
      const value = balances[index];
      if (!id || value === undefined || Number(latestRefreshes.get(id)) > refresh) return [];
      latestRefreshes.set(id, refresh);
      return [{ ...toTokenFields(value), id }];
    });
    if (updates.length > 0) dispatch(updateAssetToken(updates));
    return tokens.map(({ balance }, index) => balances[index] ?? balance);
  };

export const updateAssetsPriceChunk =
  (tokens: RefreshableToken[], network: Pick<NetworkRecord, 'caip2' | 'network'>): Thunk<Promise<void>> =>
  async (dispatch) => {
    const stored = tokens.flatMap(({ id, chainType, address }) => (id ? [{ id, chainType, address }] : []));
    if (stored.length === 0) return;
    const toKey = (chainType: unknown, address: string) => `${chainType} ${toAddressKey(address)}`;
    const isInCurrency = watchCurrency();
    const answer = await api.market
      .getPrices(stored.map(({ chainType, address }) => ({ chainType, address, caip2: network.caip2 })))
      .catch(() => undefined);
    if (!answer || !isInCurrency()) return;
    const prices = new Map(answer.map(({ chainType, address, price }) => [toKey(chainType, address), price]));
    const isTestnet = network.network === 'testnet';
    dispatch(
      updateAssetToken(
        stored.map(({ id, chainType, address }) => ({
          id,
          price: isTestnet ? 0 : prices.get(toKey(chainType, address)),
        })),
      ),
    );
  };
