import { type ChainType, isBitcoin, isEthereum } from '@/base/chainTypes';

export interface FailureMessage {
  /** A text key, or the node's own words. */
  message?: string;
  detail?: string;
}

interface EosFailure {
  title: string;
  pattern: RegExp;
}

/** Of a transaction that has run, or of one that the account can't even begin. */
const CPU_TIME = '(?:billed|estimated) CPU time [()0-9us\\s]* is (?:greater|not less) than the';

const eosFailures: Record<string, EosFailure[]> = {
  3040005: [{ title: 'expired_tx_exception', pattern: /expired transaction [a-zA-Z0-9]*/ }],
  3040008: [{ title: 'tx_duplicate', pattern: /duplicate transaction [a-zA-Z0-9]*/ }],
  3050003: [
    { title: 'eosio_assert_message_exception', pattern: /assertion failure with message: [a-zA-Z0-9]* / },
  ],
  3080001: [{ title: 'ram_usage_exceeded', pattern: /account [a-zA-Z0-9.]{1,12} has insufficient ram/ }],
  3080002: [{ title: 'tx_net_usage_exceeded', pattern: /transaction net usage is too high/ }],
  3080004: [
    {
      title: 'tx_cpu_usage_exceeded',
      pattern: new RegExp(`${CPU_TIME} maximum billable CPU time for the transaction`),
    },
    {
      title: 'greylist_cpu_usage_exceeded',
      pattern: new RegExp(`${CPU_TIME} maximum greylisted billable CPU time for the transaction`),
    },
    {
      title: 'block_cpu_usage_exceeded',
      pattern: new RegExp(`${CPU_TIME} billable CPU time left in the block`),
    },
  ],
  3080006: [{ title: 'deadline_exception', pattern: /deadline exceeded/ }],
  3081001: [
    {
      title: 'leeway_deadline_exception',
      pattern: /the transaction was unable to complete by deadline/,
    },
  ],
  3090003: [{ title: 'unsatisfied_authorization', pattern: /transaction declares authority/ }],
};

const CONTRACT_ASSERTION = '3050003';

/** Stands before an untranslated text key outside of production builds. */
const UNTRANSLATED_MARK = ' ◇ ';

/** The contract's own words as a text key. */
const toAssertionKey = (detail: string) =>
  (detail.split(':')[1] ?? detail).trim().replace(/[ -]/g, '_').replace(/!/g, '');

/** Takes the error code that follows the scope "server" for the scope. */
function findCode(scope: string, text: string): [scope: string, text: string] {
  if (scope !== 'server') return [scope, text];
  const rest = text.replace(UNTRANSLATED_MARK, '').trimStart();
  const [, code, afterCode] = /^(\d{7}):?(.*)$/s.exec(rest) ?? [];
  return code ? [code, afterCode ?? ''] : [scope, rest];
}

/** Turns a node's refusal of a transaction into a message that can be translated, and its full detail. */
export function formatFailedMessage(chainType: ChainType | (string & {}), text: unknown): FailureMessage {
  if (text === undefined || text === null || text === '') return {};
  if (typeof text !== 'string') return text;
  const end = text.indexOf(':');
  if (end < 0 || isEthereum(chainType) || isBitcoin(chainType)) return { message: text };

  const [scope, rest] = findCode(text.slice(0, end), text.slice(end + 1));
  const known = Object.hasOwn(eosFailures, scope) ? eosFailures[scope] : undefined;
  if (!known) return { message: `${scope}:${rest}` };

  const detail = rest.trim();
  if (scope === CONTRACT_ASSERTION) return { message: toAssertionKey(detail) };
  const sentence = rest.split(':')[0] ?? '';
  return { message: known.find(({ pattern }) => pattern.test(sentence))?.title ?? sentence, detail };
}
