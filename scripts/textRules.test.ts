import { describe, expect, it } from 'vitest';
import { checkDictionary, checkUse, findUses } from './textRules';

const texts = {
  amount: 'Amount',
  send_failed: 'Failed',
  send_success: 'Sent',
  sort_by_name: 'By name',
  transfer_$symbol: 'Transfer {{symbol}}',
};

const problems = (code: string) =>
  findUses(code, texts)
    .map((use) => checkUse(use, texts))
    .filter(Boolean);

describe('texts used by the code', () => {
  it.each([
    ["t('send_error')", ['no text for send_error']],
    ["t(status === 'pending_now' ? 'send_error' : 'amount')", ['no text for send_error']],
    ["t(label ?? 'send_error')", ['no text for send_error']],
    ["t('transfer_$symbol')", ['transfer_$symbol needs symbol']],
    ["t('transfer_$symbol', { name })", ['transfer_$symbol needs symbol']],
    [`t(\`order_by_\${type}\`)`, ['no text begins with order_by_']],
    ["const row = { titleKey: 'send_error' }", ['no text for send_error']],
    ["const texts = { A: 'send_failed', B: 'send_success', C: 'send_error' }", ['no text for send_error']],
    [
      "const rows = [{ text: 'send_failed' }, { text: 'send_success' }, { text: 'send_error' }]",
      ['no text for send_error'],
    ],
  ])('reports %s', (code, expected) => expect(problems(code)).toEqual(expected));

  it.each([
    "t('transfer_$symbol', { symbol })",
    "t('transfer_$symbol', options)",
    "t('transfer_$symbol', { ...options })",
    "t('sort_by_' + type)",
    "t('OK')",
    "t(messages['some_field'])",
    "hasTranslation('transfer_$symbol')",
    "track('send_error', { from_page: 'asset_page' })",
    "const fields = ['send_success', 'block_num', 'trx_id']",
  ])('accepts %s', (code) => expect(problems(code)).toEqual([]));
});

describe('dictionaries', () => {
  const reference = { a: 'A', b_$c: 'B {{c}}' };
  it.each([
    [{ a: 'Ä', b_$c: '{{c}} B' }, []],
    [{ a: 'Ä' }, ['lacks b_$c']],
    [{ a: 'Ä', b_$c: '{{c}}', d: 'D' }, ['has keys that the English one lacks: d']],
    [{ b_$c: '{{c}}', a: 'Ä' }, ['has another order, from b_$c on']],
    [{ a: ' ', b_$c: '{{c}}' }, ['has empty texts: a']],
    [{ a: 'Ä', b_$c: '{c}' }, ['has stray braces: b_$c', 'has other placeholders: b_$c']],
    [{ a: 'Ä', b_$c: '{{d}}' }, ['has other placeholders: b_$c']],
  ])('checks %j', (dictionary, expected) => expect(checkDictionary(dictionary, reference)).toEqual(expected));
});
