import { bytesToHex } from '@noble/hashes/utils.js';
import { bech32 } from '@scure/base';
import { ADDRESS_ATOM, ADDRESS_ATOM_TESTNET } from '@/base/constants';
import { fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { type BigNumber, type Numeric, RoundingMode, toBN, toFixed } from '@/base/math';
import { hasTranslation, t } from '@/i18n/translate';
import type { Coin } from './client';

const DECIMALS = 6;

export const atoms = (uatom: Numeric): BigNumber => fromDecimalToUnit(uatom, DECIMALS);
export const uatoms = (atom: Numeric): BigNumber => fromUnitToDecimal(atom, DECIMALS);

/** In uatom; rounded up, since nodes refuse a fee that is a fraction too low. */
export const calcFee = (gas: Numeric, gasPrice: Numeric): string =>
  toFixed(toBN(gas).times(toBN(gasPrice)), 0, RoundingMode.ROUND_CEIL);

export const formatGasPrice = (price: Numeric): string => toFixed(price, 3);

export const formatDenom = (denom: string): string => (denom === ADDRESS_ATOM ? 'ATOM' : denom);

/** Only of ATOM are the decimals known; other coins are shown in the units that the chain counts. */
export function formatAmount({ denom, amount }: Coin): string {
  const value = denom === ADDRESS_ATOM ? atoms(amount).toFixed() : amount;
  return `${value} ${formatDenom(denom)}`;
}

function formatCoins(coins: Coin[]): string {
  const [first = '', ...others] = coins.map(formatAmount);
  return others.length > 0 ? JSON.stringify([first, ...others]) : first;
}

/** A coin and nothing else: what stands beside an amount is signed too, so it has to show. */
export const isAmount = (value: unknown): value is Coin =>
  typeof value === 'object' && value !== null && Object.keys(value).sort().join() === 'amount,denom';

export const formatMultiFee = (fee?: { amount?: Coin[] } | null): string =>
  fee?.amount ? formatCoins(fee.amount) : '~';

/** The text of one field of a message. */
export function formatMsgValue(value: unknown): string {
  if (Array.isArray(value) && value.every(isAmount)) return formatCoins(value);
  if (isAmount(value)) return formatAmount(value);
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value);
}

/** The label of a message type in either encoding. */
export function formatMsgType(type: string): string {
  const name = type.slice(type.lastIndexOf(type.startsWith('cosmos-sdk/') ? '/' : '.') + 1);
  const key = name
    .replace(/[A-Z]/g, (capital) => `_${capital}`)
    .slice(1)
    .toLowerCase();
  return hasTranslation(key) ? t(key) : name.replace('Msg', '');
}

/** The data of a bech32 text in hexadecimal. */
export const decode = (text: string): string => bytesToHex(bech32.decodeToBytes(text).bytes);

/** The hub's own coin, also that of its test network. */
export const isAtom = (denom: string): boolean => denom === ADDRESS_ATOM || denom === ADDRESS_ATOM_TESTNET;
