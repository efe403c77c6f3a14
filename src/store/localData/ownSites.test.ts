import { beforeEach, expect, it } from 'vitest';
import { openFreshRealm } from '@/store/database/testRealm';
import { updateDomainsWhitelistConfig, updateEnv } from './globalSetters';
import { isSelfSite } from './ownSites';
import { startLocalDataStore } from './testStore';

beforeEach(async () => {
  await openFreshRealm();
  startLocalDataStore();
  // The environment whose own sites are served by the developer's machine.
  updateEnv('DEVELOPMENT');
});

it.each([
  ['https://velmora.example/page', true],
  ['http://www.velmora.example', true],
  ['velmora.example:443/page', true],
  ['http://localhost:8080', true],
  ['https://myvelmora.example', false],
  ['https://velmora.example.evil.com', false],
  ['https://evil.com\\@velmora.example/', false],
  ['https://evil.com/@velmora.example', false],
  ['javascript:alert(1)@velmora.example', false],
  ['ftp://velmora.example', false],
  ['', false],
])('%s', (url, expected) => {
  expect(isSelfSite(url)).toBe(expected);
});

it('goes by the build, whatever the remote configuration names', () => {
  updateDomainsWhitelistConfig({ VELMORA_ROOT_DOMAINS: ['evil.com'] });
  expect(isSelfSite('https://evil.com')).toBe(false);
  expect(isSelfSite('https://velmora.example')).toBe(true);
});

it("takes no site without encryption for an own one outside the developer's network", () => {
  updateEnv('PRODUCTION');
  const urls = ['http://velmora.example', 'https://velmora.example', 'velmora.example'];
  expect(urls.map(isSelfSite)).toEqual([false, true, true]);
});
