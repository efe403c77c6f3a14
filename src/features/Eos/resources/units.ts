import { formatAmount } from '@/base/format/numbers';

interface Unit {
  name: string;
  /** In bytes or microseconds. */
  size: number;
}

const KIB = 1024;

/** The largest first. */
const SIZES: Unit[] = [
  { name: 'TB', size: KIB ** 4 },
  { name: 'GB', size: KIB ** 3 },
  { name: 'MB', size: KIB ** 2 },
];
const TIMES: Unit[] = [
  { name: 'h', size: 3_600_000_000 },
  { name: 'min', size: 60_000_000 },
  { name: 's', size: 1_000_000 },
];

const formatIn = (units: Unit[], smallest: Unit) => (value: number) => {
  const { name, size } = units.find((unit) => value > unit.size) ?? smallest;
  return `${formatAmount(value / size, 2)} ${name}`;
};

/** Of bytes. */
export const formatRam = formatIn(SIZES, { name: 'KB', size: KIB });
/** Of bytes. */
export const formatNet = formatRam;
/** Of microseconds. */
export const formatCpu = formatIn(TIMES, { name: 'ms', size: 1000 });
