import { beforeEach, describe, expect, it } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { openRealm } from '@/store/database/realm';
import { functionBarState } from '@/store/localData/configStates';
import { globalIsOfflineState } from '@/store/localData/globalStates';
import { icon } from '@/ui/icon/icon';
import { selectFunctionBarConfigByNetwork } from './config';
import {
  calcFunctionBarContainerWidth,
  calcUnitFunctionBarWidth,
  getIconResource,
  isEnableScroll,
  limit99MessageCountWithFormat,
} from './looks';
import { moveMasks, startMasks } from './masks';
import { handleFunctionBarStatus, handleIsOffline, injectVariables } from './templates';

const item = (text: string) => [{ text }];

beforeEach(async () => {
  await openRealm();
  startStore();
});

it.each([
  ['eip155:1', 'mainnet'],
  ['eip155:137', 'evm'],
  ['cosmos:cosmoshub-4', 'any'],
])('the bar of %s is the closest one configured: %s', (caip2, text) => {
  functionBarState.set({ '*': item('any'), eip155: item('evm'), 'eip155:1': item('mainnet') });
  expect(selectFunctionBarConfigByNetwork({ caip2 })).toEqual(item(text));
  functionBarState.set({ 'eip155:5': item('goerli') });
  expect(selectFunctionBarConfigByNetwork({ caip2 })).toBeUndefined();
});

describe('a template', () => {
  it.each([
    // biome-ignore-start lint/suspicious/noTemplateCurlyInString: templates as the configuration holds them
    ['${pendingTxCount}', '3'],
    ['${isOffline} and ${pendingTxCount}, ${pendingTxCount}', 'false and 3, 3'],
    ['${missing}', '${missing}'],
    ['${toString}', '${toString}'],
    ['${a}', '${a}'],
    // biome-ignore-end lint/suspicious/noTemplateCurlyInString: templates as the configuration holds them
  ])('%s gives %s', (template, text) => {
    expect(handleFunctionBarStatus(template, { pendingTxCount: '3' })).toBe(text);
  });

  it('tells whether the device is offline', () => {
    const template = `\${isOffline}`;
    expect(handleIsOffline(template)).toBe(false);
    globalIsOfflineState.set(true);
    expect(handleIsOffline(template)).toBe(true);
    expect(handleIsOffline(`\${unknown}`)).toBe(false);
    expect(handleIsOffline()).toBe(false);
    expect(() => injectVariables(`\${unknown}`)).toThrow('outside the set of permitted variables');
  });
});

it.each([
  [1, '100%', '100%', false],
  [4, '100%', '25%', false],
  [5, `${(100 / 4.5) * 5}%`, '20%', true],
])('%d entries take %s of the bar, each of them %s of that', (count, width, unit, canScroll) => {
  expect(calcFunctionBarContainerWidth(count)).toBe(width);
  expect(calcUnitFunctionBarWidth(count)).toBe(unit);
  expect(isEnableScroll(count)).toBe(canScroll);
});

it('caps counts and finds icons', () => {
  expect([0, 99, 100].map(limit99MessageCountWithFormat)).toEqual([0, 99, '99+']);
  expect(getIconResource('https://a/b.png')).toEqual({ uri: 'https://a/b.png' });
  expect(getIconResource('icon.arrowDown')).toBe(icon.arrowDown);
});

it('the masks fade towards the ends of the row', () => {
  const factors = [1, 0.5];
  const start = startMasks(factors);
  expect(start).toEqual({ left: [], right: [0.5, 1] });
  const at = (offset: number) => moveMasks(start, factors, { offset, visibleWidth: 100, contentWidth: 200 });
  expect(at(2).left).toEqual([]);
  expect(at(6)).toEqual({ left: [0.6, 0.3], right: [0.5, 1] });
  expect(at(50)).toEqual({ left: factors, right: [0.5, 1] });
  expect(at(95)).toEqual({ left: [], right: [0.25, 0.5] });
  expect(at(97).right).toEqual([]);
});
