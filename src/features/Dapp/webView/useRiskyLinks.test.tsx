import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useRiskyLinks } from './useRiskyLinks';

vi.mock('@/store/dapps/dappSelectors', () => ({
  selectBlacklist: () => ({ 'odd.example': 'WARNING', 'queer.example': 'WARNING', 'bad.example': 'BLOCK' }),
}));

test('a page leads to each risky site only once the user has been warned of it', () => {
  const { result } = renderHook(() => useRiskyLinks('https://odd.example/'));
  const hold = (url: string, isTopFrame?: boolean) => {
    let isHeld: boolean | undefined;
    act(() => {
      isHeld = result.current.hold({ url, ...(isTopFrame !== undefined && { isTopFrame }) });
    });
    return isHeld;
  };
  // He has been warned of the first site before it opened.
  expect(hold('https://shop.odd.example/')).toBe(false);
  expect(hold('https://good.example/')).toBe(false);
  expect(hold('https://queer.example/ad', false)).toBe(false);
  expect(result.current.heldUrl).toBeUndefined();

  expect(hold('https://queer.example/1')).toBe(true);
  act(() => result.current.stay());
  expect([result.current.heldUrl, result.current.openedUrl]).toEqual([undefined, undefined]);
  expect(hold('https://queer.example/2')).toBe(true);
  act(() => result.current.goOn());
  expect([result.current.heldUrl, result.current.openedUrl]).toEqual([undefined, 'https://queer.example/2']);
  expect(hold('https://www.queer.example/')).toBe(false);
  // Others could answer in the place of a good site.
  expect(hold('http://good.example/')).toBe(true);
});
