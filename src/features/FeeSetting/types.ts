import type { Numeric } from '@/base/math';
import type { FeeChoice } from '@/features/Transfer/fee/types';
import type { FeeGears } from '@/store/models/types';
import type { Validation } from './feeRules';

/** How fast a level is; the last one stands for a typed fee. */
export const Speed = {
  FASTEST: 'FASTEST',
  FAST: 'FAST',
  AVERAGE: 'AVERAGE',
  SAFE_LOW: 'SAFE_LOW',
  CUSTOM: 'CUSTOM',
} as const;

/** The articles that explain the chains' fees. */
export const HelpLink = {
  ETHEREUM: '115000957653',
  COSMOS: '900001985063',
  FILECOIN: '900003015043',
  BITCOIN: '900001985243',
  BITCOIN_LIKE: '900001985063',
  NERVOS: '900001985063',
  SUBSTRATE: '900001490063',
} as const;

/** What a chain's fee is made of, in the units of the choice. */
export type FeeValues = Omit<FeeChoice, 'customized' | 'gearIndex' | 'feeGears'>;

export interface FeeField {
  name: keyof FeeValues;
  label: string;
  unit?: string;
  /** From the unit of the choice to the one that is typed, and back. */
  toText: (value: Numeric) => string;
  toValue: (typed: string) => string;
  validate: (text: string) => Validation;
  /** The field that is checked anew with this one. */
  partner?: keyof FeeValues;
}

/** The rates between which a typed one is taken without a note. */
export function readReferences({ gears }: FeeGears) {
  const findPrice = (speed: string) => gears.find((gear) => gear.speed === speed)?.feePrice;
  return { max: findPrice(Speed.FAST), min: findPrice(Speed.SAFE_LOW) };
}
