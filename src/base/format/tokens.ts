/*
 * Makes the balance and value texts of a token row and the image sources for its icon. Both amount
 * functions first check for privacy mode, then for a missing balance, and only then convert base
 * units and format.
 */
import { APP_HOST_CONFIG, BUILD_ENV } from '@/base/buildConfig';
import { type ChainType, getMinPlace } from '@/base/chainTypes';
import { HIDDEN_AMOUNT } from '@/base/constants';
import { formatFiatValue } from '@/base/format/fees';
import { formatAssetBalance, fromDecimalToUnit, PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { is } from '@/base/is';
import type { Numeric } from '@/base/math';

interface TokenBalance {
  isPrivacyMode?: boolean;
  balance: Numeric;
  decimal: number;
}

/**
 * Zero is a known balance and isn't absent: it goes on to be formatted.
 */
const isAbsent = (balance: Numeric) => is.nil(balance) || balance === '';

export function formatTokenBalance({
  isPrivacyMode = false,
  chainType,
  balance,
  decimal,
}: TokenBalance & { chainType: ChainType }): string {
  // Comes first, so that hidden rows look alike whether or not the balance is known.
  if (isPrivacyMode) return HIDDEN_AMOUNT;
  return isAbsent(balance) ? PLACEHOLDER_VALUE : formatAssetBalance(balance, decimal, getMinPlace(chainType));
}

export function formatTokenValue({
  isPrivacyMode = false,
  isRisk = false,
  fiatSymbol,
  balance,
  decimal,
  price,
}: TokenBalance & { isRisk?: boolean; fiatSymbol?: string; price: Numeric }): string {
  if (isPrivacyMode) return HIDDEN_AMOUNT;
  // A risky token gets no value even when a price is there; `formatTokenBalance` still shows its
  // amount.
  if (isAbsent(balance) || isRisk) return PLACEHOLDER_VALUE;
  return formatFiatValue({ value: fromDecimalToUnit(balance, decimal), price, fiatSymbol });
}

/** Images that not every network lets through come by way of the app's backend. */
export const formatCDNUrl = <Url>(url: Url): Url | string =>
  is.externalGoogleCDNUrl(url) ? `${APP_HOST_CONFIG[BUILD_ENV].requestHost.rails}/?forward=${url}` : url;

/**
 * An empty, missing or non-web `url` falls back to the caller's icon, returned without a `uri`
 * wrapper.
 */
export const formatCDNSpeed = <Icon>(
  url: string | null | undefined,
  { defaultTokenIcon }: { defaultTokenIcon: Icon },
): { uri: string } | Icon =>
  url && is.httpOrHttps(url) ? { uri: formatCDNUrl<string>(url) } : defaultTokenIcon;
