import { describe, expect, it } from 'vitest';
import { checkCode, checkDictionary, checkFixedTexts, findTexts } from './textRules';

describe('values that texts need', () => {
  const texts = { amount: 'Amount', transfer_$symbol: 'Transfer {{symbol}}' };
  const problem = ['1: transfer_$symbol needs symbol'];
  it.each<[string, string[]]>([
    ["t('transfer_$symbol')", problem],
    ["t('transfer_$symbol', { name })", problem],
    ["t(isSent ? 'transfer_$symbol' : 'amount')", problem],
    ["t(key ?? 'transfer_$symbol', {})", problem],
    ["t('transfer_$symbol', { symbol })", []],
    ["t('transfer_$symbol', options)", []],
    ["t('transfer_$symbol', { ...options })", []],
    ["t(keys['transfer_$symbol'])", []],
    ["track('transfer_$symbol')", []],
  ])('%s', (code, expected) => expect(checkCode(code, texts)).toEqual(expected));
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

describe('texts that no download may change', () => {
  const texts = { unlimited: '', risk_1: '', risk_2: '', risky: '', other: '' };
  it.each([
    ["t('unlimited')", ['unlimited']],
    ["const labels = { all: 'unlimited' }; t(labels[kind])", ['unlimited']],
    [`t(\`risk_\${number}\`)`, ['risk_1', 'risk_2']],
    [`log(\`risk_\${number}\`)`, []],
  ])('%s', (code, expected) => expect(findTexts(code, texts)).toEqual(expected));

  it('are listed as the code shows them', () => {
    expect(checkFixedTexts(['a', 'b'], ['b', 'a', 'b'])).toEqual([]);
    expect(checkFixedTexts(['a', 'b'], ['a', 'c'])).toEqual([
      'lacks c',
      'has texts that no signing sheet shows: b',
    ]);
  });
});
