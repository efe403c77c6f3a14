import { fromUnitToDecimal } from '@/base/format/numbers';
import { type BigNumber, RoundingMode, toBN } from '@/base/math';
import {
  getDecimalKeyboard,
  isAmbiguous,
  readTyped,
  withDecimalPoint,
} from '@/features/Transfer/inputs/decimalKeyboard';
import { t } from '@/i18n/translate';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { Toast } from '@/ui/toast/Toast';

const MAX_LENGTH = 29;
const MAX_UINT256 = 2n ** 256n - 1n;

/** In whole base units; nothing for a text that is no amount which a contract can take. */
export function readAllowance(text: string, decimal: number): BigNumber | undefined {
  const digits = text.trim();
  if (digits.length > MAX_LENGTH || !/^(\d+\.?\d*|\.\d+)$/.test(digits)) return undefined;
  const amount = fromUnitToDecimal(digits, decimal).integerValue(RoundingMode.ROUND_DOWN);
  return amount.lte(toBN(MAX_UINT256)) ? amount : undefined;
}

/** Asks for another allowance, which comes in base units. */
export const askAllowance = (
  decimal: number,
  onChange: (amount: BigNumber) => void,
  isValid: (text: string) => boolean = () => true,
): void =>
  showPrompt({
    title: t('change_allowance_amount'),
    keyboardType: getDecimalKeyboard(),
    readTyped,
    onConfirm: (typed) => {
      const text = withDecimalPoint(typed);
      const amount = isValid(text) ? readAllowance(text, decimal) : undefined;
      if (amount) onChange(amount);
      else
        Toast.info(isAmbiguous(text) ? t('ambiguous_$amount', { amount: text.trim() }) : t('invalid_number'));
    },
  });
