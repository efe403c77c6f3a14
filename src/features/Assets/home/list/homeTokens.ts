import { isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { isCosmos, isNervos, isSubstrate } from '@/base/chainTypes';
import { HIDDEN_AMOUNT } from '@/base/constants';
import { formatWithMiniValue, fromDecimalToUnit, PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { is } from '@/base/is';
import { type BigNumber, toBN } from '@/base/math';
import { getStaking, hasAmount, toAmount } from '@/features/Assets/home/rows/chainBalances';
import { selectPrivacyMode } from '@/store/deviceSelectors';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectIsInReview } from '@/store/reviewFlag';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import {
  selectDeFiAssets,
  selectMainAssetTokenByWallet,
  selectSortedAssetTokensByWallet,
} from '@/store/tokens/tokenSelectors';
import type { DeFiAssets } from '@/store/tokens/types';

type Owner = Pick<WalletRecord, 'id' | 'address'>;

const NO_TOKENS: AssetTokenRecord[] = [];

const isEmptyCoin = ({ isMain, balance }: AssetTokenRecord) => Boolean(isMain) && !hasAmount(balance);

/** The tokens that the home page shows of a wallet on a network. */
export const selectHomeTokens = newSelector(
  (state: RootState, walletId: string) => selectMainAssetTokenByWallet(state, walletId),
  (state: RootState, walletId: string, network: NetworkRecord) =>
    selectSortedAssetTokensByWallet(state, walletId, network),
  (state: RootState) => selectIsInReview(state),
  (_state: RootState, _walletId: string, { caip2 }: NetworkRecord) => caip2,
  (mainToken, tokens, isInReview, caip2): AssetTokenRecord[] => {
    if (!mainToken) return NO_TOKENS;
    if (isInReview) return [mainToken];
    const [first, ...others] = tokens;
    // An account that never held anything gets the page for empty accounts.
    const isUnused =
      isEthereumTransactionNeedUpgrade(caip2) && first && others.length === 0 && isEmptyCoin(first);
    return isUnused ? NO_TOKENS : tokens;
  },
);

export const selectHomeTokenIds = newSelector(
  (state: RootState, walletId: string, network: NetworkRecord) => selectHomeTokens(state, walletId, network),
  (tokens) => tokens.map(({ id }) => id),
);

/** Whether any balance of the wallet on the network has ever been told. */
export const selectHasBalances = newSelector(
  (state: RootState, walletId: string, network: NetworkRecord) =>
    selectSortedAssetTokensByWallet(state, walletId, network),
  (tokens) => tokens.some(({ balance }) => !is.nil(balance)),
);

/** What an account owns of a token beyond the balance that it can spend, in base units. */
export function calcExtBalance(token: AssetTokenRecord): BigNumber {
  const { chainType } = token;
  if (isCosmos(chainType)) {
    const { delegated, undelegating, rewards } = getStaking(token);
    return delegated.plus(undelegating).plus(rewards);
  }
  if (isNervos(chainType)) return toAmount(token.locked);
  if (isSubstrate(chainType)) {
    const { lockedBalance, vestingBalance, reservedBalance } = token;
    return toAmount(lockedBalance).plus(toAmount(vestingBalance)).plus(toAmount(reservedBalance));
  }
  return toBN(0);
}

/** Anybody can make up the price of a worthless token. */
const hasValue = ({ balance, price, riskInfo }: AssetTokenRecord) =>
  is.validValue(balance) && is.validValue(price) && !checkTokenRiskFromRiskInfo(riskInfo);

const getValue = (token: AssetTokenRecord) =>
  fromDecimalToUnit(toAmount(token.balance).plus(calcExtBalance(token)), token.decimal).times(
    toAmount(token.price),
  );

/** The value of all tokens, and of the DeFi positions when they are given, as a card shows it. */
export function calcTotal(tokens: AssetTokenRecord[], privacyMode: boolean, defiAssets?: DeFiAssets): string {
  if (privacyMode) return HIDDEN_AMOUNT;
  const defi = toAmount(defiAssets?.total_value);
  if (tokens.length === 0) return defi.isZero() ? '0' : formatWithMiniValue(defi);
  const valued = tokens.filter(hasValue);
  if (valued.length === 0) return PLACEHOLDER_VALUE;
  const sum = valued.reduce((total, token) => total.plus(getValue(token)), defi);
  return formatWithMiniValue(sum);
}

/** The total of a wallet on a network, its DeFi positions included. */
export const selectWalletTotal = newSelector(
  (state: RootState, { id }: Owner, network: NetworkRecord) => selectHomeTokens(state, id, network),
  (state: RootState) => selectPrivacyMode(state),
  (state: RootState, { address }: Owner, { chainId }: NetworkRecord) =>
    selectDeFiAssets(state, address, chainId),
  (state: RootState, { id }: Owner, network: NetworkRecord) => selectHasBalances(state, id, network),
  (tokens, privacyMode, defiAssets, hasBalances) =>
    hasBalances || privacyMode ? calcTotal(tokens, privacyMode, defiAssets) : PLACEHOLDER_VALUE,
);
