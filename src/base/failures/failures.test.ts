/*
 * Feeds refusals of several chains to `formatFailedMessage` and compares the text key and detail
 * that come out.
 */
import { expect, test } from 'vitest';
import { formatFailedMessage } from './failures';

/**
 * Only the name of the limit varies, because that is what tells the three patterns under code
 * 3080004 apart.
 */
const cpu = (words: string) => `billed CPU time (812 us) is greater than the ${words} (200 us)`;
const tooMuchCpu = cpu('maximum billable CPU time for the transaction');
/**
 * Takes the other branch of both alternatives in the CPU pattern: "estimated" and "not less than".
 */
const noCpu =
  'estimated CPU time (0 us) is not less than the maximum billable CPU time for the transaction (0 us)';

// Ethereum texts pass whole, colons included. After "server" the mark is dropped and a seven-digit
// code is looked for, with or without a colon behind it. In '3080006: too late: 5' the code is
// known but no pattern fits, so the words up to the next colon become the message; only the detail
// is trimmed, hence the leading space in ' too late'.
test.each([
  ['ETHEREUM', 'nonce too low: next 5, tx 4', { message: 'nonce too low: next 5, tx 4' }],
  ['EOS', 'timeout', { message: 'timeout' }],
  ['EOS', `3080004: ${tooMuchCpu}`, { message: 'tx_cpu_usage_exceeded', detail: tooMuchCpu }],
  ['EOS', `3080004: ${noCpu}`, { message: 'tx_cpu_usage_exceeded', detail: noCpu }],
  ['EOS', `server: ◇ 3080004: ${tooMuchCpu}`, { message: 'tx_cpu_usage_exceeded', detail: tooMuchCpu }],
  ['EOS', `server: 3080004 ${tooMuchCpu}`, { message: 'tx_cpu_usage_exceeded', detail: tooMuchCpu }],
  [
    'EOS',
    `3080004: ${cpu('maximum greylisted billable CPU time for the transaction')}`,
    {
      message: 'greylist_cpu_usage_exceeded',
      detail: cpu('maximum greylisted billable CPU time for the transaction'),
    },
  ],
  [
    'EOS',
    `3080004: ${cpu('billable CPU time left in the block')}`,
    { message: 'block_cpu_usage_exceeded', detail: cpu('billable CPU time left in the block') },
  ],
  [
    'EOS',
    '3050003: assertion failure with message: re-try the overdrawn balance!',
    { message: 're_try_the_overdrawn_balance' },
  ],
  ['EOS', '3050003: no-words', { message: 'no_words' }],
  ['EOS', '3080006: too late: 5', { message: ' too late', detail: 'too late: 5' }],
  ['EOS', '3999999: unknown: 5', { message: '3999999: unknown: 5' }],
  ['TRON', 'server: ◇ busy: 5', { message: 'server:busy: 5' }],
  ['EOS', '', {}],
  ['EOS', undefined, {}],
])('%s: %s', (chainType, text, failure) => expect(formatFailedMessage(chainType, text)).toEqual(failure));

// `toBe` asks for the very same object, not for an equal copy.
test('a failure that is no text stays as it is', () => {
  const failure = { code: 5 };
  expect(formatFailedMessage('EOS', failure)).toBe(failure);
});
