import { describe, expect, it, test, vi } from 'vitest';
import { createScheme, isIncompatible, isValidScheme, parseScheme } from './offlineSigning';

vi.mock('@/base/device', () => ({ getVersion: () => '2.13.0' }));

describe('an offline request', () => {
  const request = { protocol: 'velmorav2', actionName: 'offlineSignTransaction' };

  it('is read as it was written', () => {
    const params = { to: '0x1', memo: 'a&b=c?d#e +%', accessList: [], gas: undefined, minVersion: '1.0.0' };
    const text = createScheme({ ...request, params });
    expect(text.startsWith('velmorav2://offlineSignTransaction?')).toBe(true);
    const read = { to: '0x1', memo: params.memo, accessList: '[]', minVersion: '2.9.8' };
    expect(parseScheme(text)).toEqual({ ...request, params: read });
  });

  test.each([
    undefined,
    {},
    '',
    'velmorav2://offlineSignTransaction',
    'velmorav2://offlineSignMessage?to=1',
    'velmorav2://constructor?to=1',
    'other://offlineSignTransaction?to=1',
    ' velmorav2://offlineSignTransaction?to=1',
  ])('is not %o', (text) => {
    expect([isValidScheme(text), parseScheme(text)]).toEqual([false, null]);
  });

  test.each([
    ['2.13.0', false],
    ['2.9.8', false],
    ['2.13.1', true],
    ['10.0.0', true],
    ['', true],
    [undefined, true],
  ])('that needs version %s is too new: %s', (version, isTooNew) => {
    expect(isIncompatible(version)).toBe(isTooNew);
  });
});
