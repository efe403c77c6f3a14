/*
 * Checks what two device selectors answer when a currency symbol or the latest version is unknown,
 * on hand-made states that hold little more than those selectors need.
 */
import { expect, test } from 'vitest';
import { selectCurrencyWithUnit, selectLatest } from './deviceSelectors';
import { globalCurrenciesDb } from './localData/globalStates';
import type { RootState } from './state';

const localData = { [globalCurrenciesDb.key]: [{ unit: 'EUR', symbol: '€' }] };
const withDevice = (device: object) => ({ db: {}, localData, device }) as unknown as RootState;

test('a currency without a known symbol and a missing latest version have stable stand-ins', () => {
  const [known, unknown] = ['EUR', 'XAU'].map((currency) =>
    selectCurrencyWithUnit(withDevice({ settings: { currency } })),
  );
  expect([known, unknown]).toEqual([
    { unit: 'EUR', symbol: '€' },
    { unit: 'XAU', symbol: '' },
  ]);
  expect(selectLatest(withDevice({ version: {} }))).toBe(selectLatest(withDevice({ version: {} })));
});
