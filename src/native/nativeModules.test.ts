/*
 * Checks the wrappers around the native parts against a replaceable set of fakes: size texts,
 * answers where a part is missing, the kept device value and the widget rules. The wrappers look a
 * part up on every call, so a test only has to fill native.parts first.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { is } from '@/base/is';
import { httpCache, phobos, tokenWidget } from '@/native/nativeModules';

/**
 * Vitest moves vi.mock above the imports, so the object its factory reads has to be hoisted as
 * well.
 */
const native = vi.hoisted(() => ({ parts: {} as Record<string, unknown> }));
vi.mock('@/native', () => ({ nativeModule: (name: string) => native.parts[name] }));

beforeEach(() => {
  native.parts = {};
});

it.each([
  [0, ''],
  [1000, '<1KB'],
  [1024, '1.00KB'],
  [1_000_000, '976.56KB'],
  [1_030_000, '<1MB'],
  [104_857_600, '100.00MB'],
  [104_900_000, '>100MB'],
])('describes a cache of %i bytes', async (bytes, text) => {
  native.parts.HttpCache = { getSizes: async () => bytes };
  expect(await httpCache.getSemanticSizes()).toBe(text);
});

// The device value outlives a test, so this one has to run before the next, which leaves 'value'
// behind.
it('answers nothing where the native part is missing', async () => {
  expect([await httpCache.getSizes(), await httpCache.getSemanticSizes(), await phobos.deimos()]).toEqual([
    0,
    '',
    '',
  ]);
});

it('asks for the device value until there is one', async () => {
  const deimos = vi.fn().mockResolvedValueOnce('').mockResolvedValue('value');
  native.parts.PhobosAPI = { deimos };
  expect([await phobos.deimos(), await phobos.deimos(), await phobos.deimos()]).toEqual([
    '',
    'value',
    'value',
  ]);
  // The empty first answer isn't kept, the second is, and the third call never reaches the native
  // part.
  expect(deimos).toHaveBeenCalledTimes(2);
});

it('updates widgets on iOS alone and survives their failures', async () => {
  const refreshGasWidget = vi.fn().mockRejectedValue(new Error('no widget'));
  native.parts.WidgetAPI = { refreshGasWidget };
  await tokenWidget.refreshGasWidget('token');
  expect(refreshGasWidget).not.toHaveBeenCalled();

  vi.spyOn(is, 'iOS').mockReturnValue(true);
  await tokenWidget.refreshGasWidget('');
  await tokenWidget.refreshGasWidget('token');
  expect(refreshGasWidget).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ authorization: 'Token token' }),
  );
});
