import type { ChartPoint } from '@/features/Common/chart/balanceHistory';
import { t } from '@/i18n/translate';
import type { KLinePoint } from '@/services/api/market';
import { convertPrice } from './formatMarket';

export type ChartInterval = '1d' | '7d' | '30d' | '1y' | 'all';

interface Range {
  getLabel: () => string;
  /** In seconds; without one the chart begins with the first price of all. */
  length?: number;
  /** Between two points, as the market service names it. */
  step: string;
}

export const ranges: Record<ChartInterval, Range> = {
  '1d': { getLabel: () => `1${t('day')}`, length: 86_400, step: '15m' },
  '7d': { getLabel: () => `1${t('week')}`, length: 604_800, step: '1h' },
  '30d': { getLabel: () => `1${t('month')}`, length: 2_592_000, step: '1h' },
  '1y': { getLabel: () => `1${t('year')}`, length: 31_536_000, step: '1d' },
  all: { getLabel: () => t('all'), step: '1d' },
};

export const chartIntervals = Object.keys(ranges) as ChartInterval[];

export function toKLineQuery(slug: string, interval: ChartInterval) {
  const { length, step } = ranges[interval];
  const end = Date.now();
  return { slug, start: length ? end - length * 1000 : 0, end, interval: step };
}

/** The points of a chart in the user's currency: of a trading pair the highest prices, of a token its prices. */
export function parseKData(points: KLinePoint[]): ChartPoint[] {
  const isPair = points[0]?.slug.includes('_');
  return points
    .map(({ timestamp, high, USD }, index) => ({
      time: timestamp,
      value: convertPrice(isPair ? high : USD),
      index,
    }))
    .filter(({ value }) => Number.isFinite(value));
}
