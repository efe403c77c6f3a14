import { isToken } from '@/base/addresses/addresses';

export interface TokenForm {
  address: string;
  symbol: string;
  decimals: string;
}

/** One byte of the contract. */
const MOST_DECIMALS = 255;

const isDecimals = (text: string) => /^\d{1,3}$/.test(text) && Number(text) <= MOST_DECIMALS;

/** The token as it can be stored; nothing when the form doesn't describe one. */
export function readTokenForm({ address, symbol, decimals }: TokenForm) {
  const [name, digits] = [symbol.trim(), decimals.trim()];
  if (!isToken(address) || !name || !isDecimals(digits)) return undefined;
  return { address: address.trim(), symbol: name, decimal: Number(digits) };
}
