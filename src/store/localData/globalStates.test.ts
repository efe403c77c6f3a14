import { beforeEach, expect, test, vi } from 'vitest';
import { openFreshRealm } from '@/store/database/testRealm';
import { createConfigHooks, getFallbackData } from '@/store/localData/configHooks';
import { grayScalesState, updateGrayScalesRules } from '@/store/localData/configStates';
import type { FeeGears } from '@/store/models/types';
import { staticConfigByEnv } from '@/store/remoteConfig/fallbacks';
import {
  selectAgreeTerms,
  selectAvailableCurrencies,
  selectEnv,
  selectFeeGearsByChain,
  selectTerms,
} from './globalSelectors';
import { updateEnv, updateFeeGears, updateTerms } from './globalSetters';
import { globalEnvDb, globalTermsDb } from './globalStates';
import { startLocalDataStore } from './testStore';

const createVantorHooks = vi.hoisted(() => vi.fn());
vi.mock('@/platform/remoteConfigClient', async (load) => ({ ...(await load<object>()), createVantorHooks }));

beforeEach(async () => {
  await openFreshRealm();
  startLocalDataStore();
});

test('values begin with their defaults, and what is set reaches the database too', () => {
  expect(selectEnv()).toBe('PRODUCTION');
  expect(selectAvailableCurrencies()).toEqual([{ unit: 'USD', symbol: '$' }]);
  expect(selectFeeGearsByChain('ETHEREUM', 1)).toBeUndefined();
  updateEnv('STAGING');
  expect([selectEnv(), globalEnvDb.get()]).toEqual(['STAGING', 'STAGING']);
});

test('consent keeps the terms it was given to', () => {
  vi.useFakeTimers({ now: 1000 });
  const { link, version, content } = selectTerms();
  expect([selectAgreeTerms(), content]).toEqual([false, expect.stringContaining('<html')]);
  updateTerms({ agree: true });
  expect(globalTermsDb.get()).toEqual({ link, version, content, agree: true, nextTimestmp: 301000 });
  updateTerms({ version: '9.0.0', nextTimestmp: 5 });
  expect(selectTerms()).toEqual({ link, version: '9.0.0', content, agree: true, nextTimestmp: 5 });
  vi.useRealTimers();
});

test('fee gears of one chain leave those of others in place', () => {
  const makeGears = (defaultGear: number): FeeGears => ({ gears: [], defaultGear });
  updateFeeGears(makeGears(1), 'ETHEREUM', 1);
  updateFeeGears(makeGears(2), 'ETHEREUM', '137');
  updateFeeGears(makeGears(3), 'BITCOIN', 0);
  const chains = [
    ['ETHEREUM', 1],
    ['ETHEREUM', 137],
    ['BITCOIN', 0],
  ] as const;
  expect(chains.map(([chainType, id]) => selectFeeGearsByChain(chainType, id)?.defaultGear)).toEqual([
    1, 2, 3,
  ]);
});

test('rules outlive an answer without any', () => {
  updateGrayScalesRules({ MarketTab: { disabled: true } });
  updateGrayScalesRules(null);
  expect(grayScalesState.get()).toEqual({ MarketTab: { disabled: true } });
  updateGrayScalesRules({});
  expect(grayScalesState.get()).toEqual({});
});

test.each([
  ['DEVELOPMENT', 'development'],
  ['STAGING', 'staging'],
  ['PRODUCTION', 'production'],
  ['ELSEWHERE', 'production'],
] as const)('%s reads the remote configuration of %s', (selected, env) => {
  updateEnv(selected as 'STAGING');
  createConfigHooks('torvi');
  expect(createVantorHooks).toHaveBeenLastCalledWith('velmora-v2', 'torvi', { env });
  expect(getFallbackData()).toBe(staticConfigByEnv[env]);
});
