/*
 * Gives the token lists one item shape and the rules for working with it: which token is the main
 * one, which is shown, and how items are ordered by risk. Search results are joined with the
 * wallet's own records by withOwnRecords, so that a row can tell whether its token is already on
 * the home page. Putting a token there goes through showOnHome, which checks the limit before it
 * writes to the store.
 */
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { genAccountId } from '@/base/caip2';
import { ADDRESS_EOS, ADDRESS_ETH } from '@/base/constants';
import { t } from '@/i18n/translate';
import type { ServerToken } from '@/services/api/tokens';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { readListedToken } from '@/store/tokens/tokenLists';
import { createAssetToken, removeNewToken } from '@/store/tokens/tokenRecords';
import {
  MAX_VISIBLE_ASSETTOKEN_COUNT,
  selectAvailableAssetTokensByWallet,
  selectVisibleAssetTokens,
} from '@/store/tokens/tokenSelectors';
import type { SourceToken } from '@/store/tokens/types';
import { isSameChain } from '@/store/wallets/walletNetwork';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';

/** A token of the wallet, of the account's server list or of a search. */
export type TokenItem = Omit<SourceToken, 'visible'> & { visible?: SourceToken['visible'] | '' };

export const ListMode = {
  normal: 'normal',
  search: 'search',
  /** Of the search bar alone. */
  remove: 'remove',
  recommend: 'recommend',
  newtoken: 'newtoken',
} as const;
export type ListMode = (typeof ListMode)[keyof typeof ListMode];

/** Each is also the text key of its title. */
export const ListCategory = {
  homeAssetTokens: 'home_asset_tokens',
  allAssetTokens: 'all_asset_tokens',
} as const;
export type ListCategory = (typeof ListCategory)[keyof typeof ListCategory];

/**
 * An explicit isMain wins, even false; the address decides only when the flag is null or
 * undefined.
 */
export const isMainToken = ({ isMain, address }: TokenItem): boolean =>
  isMain ?? (address === ADDRESS_ETH || address === ADDRESS_EOS);

/**
 * An empty or undefined visible counts as not shown.
 */
export const isShown = ({ visible }: TokenItem): boolean => visible === 'OPEN';

/**
 * Tokens without a risk level go last: levels 3, none and 1 come out as 1, 3, none. The sort tests
 * for equality first because Infinity minus Infinity is NaN, which is no usable order.
 */
const getRisk = ({ riskInfo }: TokenItem) => riskInfo?.riskLevel ?? Number.POSITIVE_INFINITY;

/** The safest first. */
export const sortByRisk = <Item extends TokenItem>(items: Item[]): Item[] =>
  [...items].sort((one, other) => (getRisk(one) === getRisk(other) ? 0 : getRisk(one) - getRisk(other)));

/** Found tokens as the wallet's own records have them, where it shows them on the network. */
export function withOwnRecords(
  items: ServerToken[],
  wallet: WalletRecord,
  { chainId }: Pick<NetworkRecord, 'chainId'>,
): TokenItem[] {
  // Limited to the network's chain, since the same address can stand for another token elsewhere.
  const own = selectAvailableAssetTokensByWallet(wallet.id).filter((token) =>
    isSameChain(token.chainId, chainId),
  );
  return items.map((item) => {
    const record = own.find(({ address }) => isUpperCaseEqual(address, item.address));
    const { chainType, address: walletAddress } = wallet;
    // The found decimal and symbol fill in only where the record is missing or has them undefined.
    const { id, visible, isMain, decimal = item.decimal, symbol = item.symbol } = record ?? {};
    const owner = { chainType, walletAddress, chainId };
    // Later spreads win, so the wallet's owner fields and its record override what the server
    // sent. Without a record the last spread adds no keys.
    return { ...readListedToken(item), ...owner, decimal, symbol, ...(record && { id, visible, isMain }) };
  });
}

/** Shows a token on the home page, unless the wallet has its most. */
export function showOnHome(item: TokenItem, wallet: WalletRecord, network: NetworkRecord): void {
  // At the limit the user gets an alert and nothing is stored, so the token also stays among the
  // new ones.
  if (selectVisibleAssetTokens(wallet.id, network.chainId).length >= MAX_VISIBLE_ASSETTOKEN_COUNT) {
    showAlert(null, t('up_to_$max_tokens_can_be_showed', { max: MAX_VISIBLE_ASSETTOKEN_COUNT }));
    return;
  }
  const { chainType, address: walletAddress } = wallet;
  const owner = { chainType, walletAddress, chainId: network.chainId };
  dispatch(createAssetToken({ ...readListedToken(item), ...owner, visible: 'OPEN' }));
  // Once shown, the token is no longer listed as new for this account.
  dispatch(removeNewToken(genAccountId(network.caip2, wallet.address), item.address));
  Toast.info(t('token_added_successfully'));
}
