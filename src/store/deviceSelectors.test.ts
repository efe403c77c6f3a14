import { expect, test, vi } from 'vitest';
import { selectCurrencyWithUnit, selectLatest } from './deviceSelectors';
import type { RootState } from './state';

vi.mock('@/store/localData/globalSelectors', () => ({
  selectAvailableCurrencies: () => [{ unit: 'EUR', symbol: '€' }],
}));

const withDevice = (device: object) => ({ db: {}, localData: {}, device }) as unknown as RootState;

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
