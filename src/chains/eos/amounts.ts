import { isAmount, validatePrecision } from '@/base/validators';
import { t } from '@/i18n/translate';

/** True for a valid amount; throws the message for the user otherwise. */
export function isValidEosAmount(text: unknown, decimals = 4): true {
  if (!isAmount(text)) throw new Error(t('invalid_amount'));
  if (!validatePrecision(text, decimals)) {
    const message = decimals === 0 ? 'please_input_an_integer' : 'unvalid_input_amount_and_$precision';
    throw new Error(t(message, { precision: String(decimals) }));
  }
  return true;
}

/** The amount of an asset text such as "1.0000 EOS"; nothing for a negative one. */
export const readEosAmount = (quantity: unknown): string | undefined =>
  /^\s*(\d*\.?\d+)/.exec(String(quantity ?? ''))?.[1];
