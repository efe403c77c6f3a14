import { toBN } from '@/base/math';

/** Longer numbers are no amounts: writing out "1e999999999" would stop the app. */
const MAX_DIGITS = 100;

/** The number in plain digits; the empty text, which leaves the amount to the user, for nothing and for no number. */
export function toAmount(value: unknown): string {
  const amount = toBN(String(value ?? '').trim());
  const isAmount = amount.isFinite() && amount.gt(0);
  return isAmount && Math.abs(amount.e ?? 0) < MAX_DIGITS ? amount.toFixed() : '';
}

/** EOS writes amounts with their symbol, as in "1.5000 EOS". */
export function readEosAmount({ amount, quantity, value }: Partial<Record<string, string>>): string {
  const [number] = (amount ?? quantity ?? value ?? '').match(/^\s*\d+(\.\d+)?/) ?? [];
  return toAmount(number);
}
