import { describe, expect, it, vi } from 'vitest';
import { selectDomainsWhitelist } from '@/store/localData/globalSelectors';
import { isSelfSite } from './ownSites';

vi.mock('@/store/localData/globalSelectors', () => ({
  selectDomainsWhitelist: vi.fn(() => ({ VELMORA_ROOT_DOMAINS: ['own.domain', 'localhost'] })),
}));

describe('isSelfSite', () => {
  it.each([
    ['https://own.domain/page', true],
    ['http://www.own.domain', true],
    ['own.domain:443/page', true],
    ['http://localhost:8080', true],
    ['https://myown.domain', false],
    ['https://own.domain.evil.com', false],
    ['https://evil.com\\@own.domain/', false],
    ['https://evil.com/@own.domain', false],
    ['javascript:alert(1)@own.domain', false],
    ['ftp://own.domain', false],
    ['', false],
  ])('%s', (url, expected) => {
    expect(isSelfSite(url)).toBe(expected);
  });

  it('is false for every site while no domain is known', () => {
    vi.mocked(selectDomainsWhitelist).mockReturnValueOnce({});
    expect(isSelfSite('https://own.domain')).toBe(false);
  });
});
