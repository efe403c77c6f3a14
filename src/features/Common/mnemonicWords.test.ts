import { describe, expect, it } from 'vitest';
import { findEditingWord, lastWrongMnemonicWord, replaceWord, suggestWords } from './mnemonicWords';

it.each([
  ['', undefined],
  ['abandon ability aban', undefined],
  ['abandon aban ability', 'aban'],
  ['abandn ability abbility able', 'abbility'],
  ['abandon  ability\nxyz', 'xyz'],
  ['ABANDON Ability', undefined],
])('names the wrong word nearest the end of %j', (text, word) => {
  expect(lastWrongMnemonicWord(text)).toBe(word);
});

it('suggests the first words with the typed beginning, and none without one', () => {
  expect(suggestWords('ab')).toEqual(['abandon', 'ability', 'able', 'about', 'above']);
  expect(suggestWords('Abl')).toEqual(['able']);
  expect(suggestWords('')).toEqual([]);
});

describe('the word being edited', () => {
  const at = (cursor: number) => ({ start: cursor, end: cursor });

  it.each([
    ['able ab', undefined, 'ab', 1],
    ['able ab', { start: 0, end: 4 }, 'ab', 1],
    ['able ab', at(7), 'ab', 1],
    ['able ab ', at(8), 'ab', 1],
    ['able about acid', at(7), 'about', 1],
    ['able about', at(0), 'able', 0],
  ])('of %j with the cursor at %j is %j', (text, selection, word, index) => {
    expect(findEditingWord(text, selection)).toEqual({ word, index });
  });

  it('alone is replaced, and the cursor comes to stand behind it', () => {
    expect(replaceWord('able  abo acid  adapt\nadd', 1, 'about')).toEqual({
      text: 'able about acid adapt add ',
      cursor: 'able about'.length,
    });
    expect(replaceWord(' able abo', 1, 'about')).toEqual({ text: 'able about ', cursor: 11 });
  });
});
