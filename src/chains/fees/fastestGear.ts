import type { FeeGear } from '@/store/models/types';

const waitOf = ({ wait }: FeeGear) => wait ?? Number.MAX_VALUE;

/** The fee level that is mined first; nothing without any. */
export const findFastestGear = (gears: FeeGear[]): FeeGear | undefined =>
  [...gears].sort((one, other) => waitOf(one) - waitOf(other))[0];
