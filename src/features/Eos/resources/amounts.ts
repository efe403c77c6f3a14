import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { getAccount, readQuantity } from '@/chains/eos/node';
import { matchCommonSendMsg } from '@/chains/failures/sendErrors';
import { withDecimalPoint } from '@/features/Transfer/inputs/decimalKeyboard';
import { t, tt } from '@/i18n/translate';

/** EOS amounts have four decimals. */
export const EOS_PRECISION = 4;

/** The number at the start of an asset text such as "1.0000 EOS"; 0 where there is none. */
export const readWeight = (weight: unknown): BigNumber => toBN(readQuantity(weight) ?? 0);

/** A typed amount; what isn't written in plain digits is no number. */
export function readAmount(typed: string): BigNumber {
  const text = withDecimalPoint(typed).trim();
  return toBN(/^(\d+\.?\d*|\.\d+)$/.test(text) ? text : undefined);
}

type Problem = 'empty' | 'unreadable' | 'precision' | 'balance';

function findProblem(typed: string, balance: Numeric, precision?: number): Problem | undefined {
  if (!typed.trim()) return 'empty';
  const amount = readAmount(typed);
  if (amount.isNaN()) return 'unreadable';
  if (amount.isZero()) return 'empty';
  if (precision && (amount.decimalPlaces() ?? 0) > precision) return 'precision';
  // A balance that can't be read covers nothing.
  return amount.lte(toBN(balance)) ? undefined : 'balance';
}

const describeProblem = (problem: Problem, precision?: number): string =>
  ({
    empty: () => t('amount_must_large_than_zero'),
    unreadable: () => t('invalid_amount'),
    precision: () => t('unvalid_input_amount_and_$precision', { precision: String(precision) }),
    balance: () => t('insufficient_balance'),
  })[problem]();

/** True for an amount that the balance covers; throws the message for the user otherwise. */
export function isValidAmount(amount: string, balance: Numeric, precision?: number): true {
  const problem = findProblem(amount, balance, precision);
  if (problem) throw new Error(describeProblem(problem, precision));
  return true;
}

interface RefundAmount {
  amount: string;
  balance: Numeric;
  /** For more than the balance. */
  message?: string;
}

interface RefundCheck {
  valid: boolean;
  message?: string;
  /** Left empty, which is fine beside another amount. */
  or?: boolean;
}

export function isValidRefundAmount({ amount, balance, message }: RefundAmount): RefundCheck {
  const problem = findProblem(amount, balance, EOS_PRECISION);
  if (!problem) return { valid: true };
  const text = (problem === 'balance' && message) || describeProblem(problem, EOS_PRECISION);
  return { valid: false, message: text, ...(problem === 'empty' && { or: true }) };
}

/** True when at least one of the two is an amount and the other is one too, or empty; throws otherwise. */
export function isValidRefundAmounts(amounts: Record<'net' | 'cpu', RefundAmount>): true {
  const [net, cpu] = [isValidRefundAmount(amounts.net), isValidRefundAmount(amounts.cpu)];
  const wrong = [net, cpu].find(({ valid, or }) => !valid && !or);
  if (wrong) throw new Error(wrong.message);
  if (!net.valid && !cpu.valid) throw new Error(net.message);
  return true;
}

/** True for an account that the chain knows; rejects with the message for the user otherwise. */
export async function isValidAccountName(account: string): Promise<true> {
  try {
    await getAccount(account);
    return true;
  } catch (error) {
    // A node that can't be reached says nothing of the account.
    const failure = matchCommonSendMsg(error);
    throw new Error(failure ? tt(failure.message) : `${t('receiver')}: ${t('account_name_is_not_exist')}`);
  }
}
