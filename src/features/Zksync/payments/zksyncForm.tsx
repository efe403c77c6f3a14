/*
 * Holds what the zkSync forms share: headers, form parameters, checks of the amount and the fee
 * row. Amounts come as the user types them, in whole tokens, while fees and balances are in base
 * units, so the checks convert the amount by the token's decimals before they compare.
 * `findAmountProblem` judges the amount without any fee, and `isFeeCovered` adds the fee to it.
 */
import type { ReactNode } from 'react';
import { formatFeeValue } from '@/base/format/fees';
import { formatAmount, fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import { FeePreview } from '@/features/Transfer/fee/FeePreview';
import { FeeSingle } from '@/features/Transfer/fee/FeeSingle';
import { validAmountDecimals } from '@/features/Transfer/transferRules';
import type { TransferFormProps } from '@/features/Transfer/useTransferForm';
import { toAssetToken } from '@/features/Zksync/assetTokens';
import { t } from '@/i18n/translate';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { isWatchingWallet } from '@/store/wallets/sources';
import { NavTitle } from '@/ui/popup/NavTitle';

export const ETHEREUM_PLACE = { subTitle: 'Ethereum Network', subTitleColor: { color: '#479FF4' } };
export const ZKSYNC_PLACE = { subTitle: 'zkSync Network', subTitleColor: { color: '#8C8DFC' } };

/**
 * `place` supplies the subtitle and its colour, so the same title can stand over a form on either
 * network.
 */
export const makeFormHeader = (title: string, place: typeof ZKSYNC_PLACE) => ({
  title,
  headerTitleAlign: 'center',
  headerTitle: () => <NavTitle title={title} {...place} />,
});

/** What the transfer forms build on: neither balance nor decimals of Ethereum replace those of zkSync. */
export const toFormParams = (wallet: WalletRecord, token: ZksyncToken): TransferFormProps['payParams'] => ({
  chainType: wallet.chainType,
  from: wallet.address,
  decimal: token.decimal,
  selectedWallet: wallet,
  selectedAssetToken: {
    ...toAssetToken(token, wallet, selectNetworkByWallet(wallet)),
    id: '',
    isDecimalConfirmed: true,
  },
});

/**
 * With 6 decimals, `1.5` becomes `1500000`. `toFixed(0)` leaves a whole number, as base units
 * can't be split.
 */
export const toBaseUnits = (amount: Numeric, { decimal }: ZksyncToken): string =>
  fromUnitToDecimal(amount, decimal).toFixed(0);

/** What is wrong with the amount alone, in the user's language. A balance that isn't known yet is checked later. */
export function findAmountProblem(
  amount: string,
  balance: string | undefined,
  token: ZksyncToken,
  wallet: WalletRecord,
): string | undefined {
  const { decimal, symbol } = token;
  // The first problem found is the one shown, so a watched wallet is refused whatever the amount
  // is.
  if (isWatchingWallet(wallet.source)) return t('watch_wallet_not_supported_yet');
  // The test for a number comes first, so `toBN` sees only what passed it; zero and negative
  // amounts are refused too.
  if (!is.numberLike(amount) || !toBN(amount).gt(0)) return t('invalid_amount');
  if (!validAmountDecimals(amount, decimal)) {
    return t('amount_decimals_cannot_more_than_$max', { max: decimal });
  }
  // An undefined balance passes, and so does an amount that equals the balance. With 6 decimals,
  // an amount of `1.5` needs a balance of at least `1500000`.
  const isCovered = balance === undefined || fromUnitToDecimal(amount, decimal).lte(toBN(balance || 0));
  return isCovered ? undefined : t('$symbol_insufficient_balance', { symbol });
}

/** Fees are paid in the token that moves. */
export const isFeeCovered = (amount: string, fee: Numeric, balance: Numeric, token: ZksyncToken): boolean =>
  fromUnitToDecimal(amount, token.decimal).plus(toBN(fee)).lte(toBN(balance));

interface FeeRowProps {
  /** In base units; nothing until it is known. */
  fee?: string;
  isLoading: boolean;
  token: ZksyncToken;
  currencySymbol: string;
  speed?: string;
  /**
   * Without a handler the row shows the fee but isn't marked as editable.
   */
  onPress?: () => void;
  children?: ReactNode;
}

export function ZksyncFeeRow({ fee, isLoading, token, currencySymbol, speed, onPress }: FeeRowProps) {
  const { decimal, symbol } = token;
  // The fee goes back to whole tokens before it meets the price: `2000000` with 6 decimals at a
  // price of 1.5 gives 3. A missing price counts as 0, and so does a missing fee, for which the
  // row shows itself as loading.
  const value = fromDecimalToUnit(fee ?? 0, decimal).times(toBN(token.price || 0));
  return (
    <FeePreview isLoading={isLoading || fee === undefined} onPress={onPress}>
      <FeeSingle
        tokenFee={formatFeeValue({ value: fee ?? 0, decimal, symbol })}
        fiatFee={`${currencySymbol}${formatAmount(value)}`}
        speed={speed}
        editable={Boolean(onPress)}
      />
    </FeePreview>
  );
}
