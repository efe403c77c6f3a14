/** Texts of the node with those that users are shown; of several that fit, the last counts. */
const knownTexts = [
  ['cannot transfer tokens to the same account', 'duplicate_address'],
  ['cannot transfer trx to the same account', 'duplicate_address'],
  ['frozenbalance must be less than accountbalance', 'insufficient_balance'],
  ['no frozenbalance', 'no_frozenbalance'],
  ['balance is not sufficient', 'insufficient_balance'],
  ['account resource insufficient', 'no_bandwidth_or_trx_for_transfer'],
  ['contract validate error', 'contract_validate_error'],
  ['invalid amount provided', 'invalid_amount'],
] as const;

function toText(error: unknown): string {
  if (!error) return '';
  const message = typeof error === 'object' ? (error as { message?: unknown }).message : error;
  return typeof message === 'string' ? message : JSON.stringify(message ?? error);
}

/** An error whose message is a text key where the node's text is known. */
export function tronErrorMessageFormat(error: unknown): Error {
  const text = toText(error);
  const lowerCased = text.toLowerCase();
  const known = knownTexts.findLast(([part]) => lowerCased.includes(part));
  return new Error(known?.[1] ?? text, { cause: error });
}
