import { hooks } from '@/base/hooks';
import { is } from '@/base/is';
import { math } from '@/base/math';
import { KEYS, storage } from '@/base/storage';
import { modules } from '@/native/nativeModules';

/** Splits a list into the items that pass and those that don't. */
function section<T>(list: readonly T[], test: (item: T) => unknown): [T[], T[]] {
  const passing: T[] = [];
  const failing: T[] = [];
  for (const item of list) (test(item) ? passing : failing).push(item);
  return [passing, failing];
}

export const array = { section };
export { hooks, is, KEYS, math, modules, storage };

const utilsHub = { is, math, modules, storage, hooks, array };
export default utilsHub;
