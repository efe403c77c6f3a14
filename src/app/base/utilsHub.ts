import { hooks } from '@/app/base/hooks';
import { is } from '@/app/base/is';
import { math } from '@/app/base/math';
import { modules } from '@/app/base/nativeModules';
import { KEYS, storage } from '@/app/base/storage';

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
