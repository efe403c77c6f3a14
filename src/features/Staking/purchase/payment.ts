import { fromUnitToDecimal } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { MNEMONIC, NEW_IDENTITY, RECOVERED_IDENTITY } from '@/store/wallets/sources';

export const ETHER_DECIMALS = 18;

/** Whole digits without an exponent, which large numbers would get as a text. */
export const toWei = (ether: Numeric): string => fromUnitToDecimal(ether, ETHER_DECIMALS).toFixed(0);

/** The key that withdraws staked ether is made from the wallet's phrase. */
export const ALLOW_STAKING_WALLET_SOURCES: string[] = [RECOVERED_IDENTITY, MNEMONIC, NEW_IDENTITY];

export const isAllowStaking = (source: string | null | undefined): boolean =>
  ALLOW_STAKING_WALLET_SOURCES.includes(source ?? '');

/** Whether a balance pays for a deposit and its fee; all in wei. */
export const isCovered = (balance: Numeric, value: Numeric, fee: Numeric): boolean =>
  toBN(balance || 0).gte(toBN(value).plus(toBN(fee)));
