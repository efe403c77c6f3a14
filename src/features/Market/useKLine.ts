/*
 * Loads the chart points of one market and holds them together with the state of loading, failure
 * and retry. Each load that starts takes a number from a shared counter, and its answer is used
 * only while no later load has raised that counter. The first load starts by itself after a delay;
 * later ones come through load and retry.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { t } from '@/i18n/translate';
import { type KLinePoint, marketApi } from '@/services/api/market';
import { Toast } from '@/ui';
import { type ChartInterval, toKLineQuery } from './kLine';
import { readKLine } from './marketAnswers';

interface Chart {
  /** Of the points shown. */
  interval: ChartInterval;
  points: KLinePoint[];
  updatedAt: number;
  isLoading: boolean;
  hasFailed: boolean;
  /** The user has tapped the error; soon the tap may be repeated. */
  isRetrying: boolean;
}

/** The page has slid in by then. */
const FIRST_LOAD_DELAY = 350;
const RETRY_PAUSE = 2000;

/** The chart of a market slug. Only the latest load counts. */
export function useKLine(slug: string) {
  const [chart, setChart] = useState<Chart>(() => ({
    interval: '1d',
    points: [],
    updatedAt: Date.now(),
    isLoading: true,
    hasFailed: false,
    isRetrying: false,
  }));
  // Refreshed on each render, so that load can read the current chart without depending on it and
  // keeps its identity until the slug changes.
  const latest = useRef({ chart, loads: 0 });
  latest.current.chart = chart;
  const retryTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  /** In the background, a chart stays in view until there is a newer one. */
  const load = useCallback(
    async (interval: ChartInterval, isInBackground = false) => {
      const { current } = latest;
      const isKeeping = isInBackground && current.chart.points.length > 0;
      // A background load must not raise the counter here, or it would discard the answer that the
      // visible load is waiting for.
      if (isKeeping && current.chart.isLoading) return;
      current.loads += 1;
      const own = current.loads;
      const update = (fields: Partial<Chart>) => setChart((before) => ({ ...before, ...fields }));
      const fail = () => {
        update({ isLoading: false, hasFailed: true });
        // Without this, the timer of an earlier failure could end the new pause too soon.
        clearTimeout(retryTimer.current);
        retryTimer.current = setTimeout(() => update({ isRetrying: false }), RETRY_PAUSE);
      };

      if (!isKeeping) update({ isLoading: true, hasFailed: false });
      try {
        const points = readKLine(await marketApi.getKLine(toKLineQuery(slug, interval)));
        if (own !== current.loads) return;
        if (points.length > 0)
          update({ interval, points, updatedAt: Date.now(), isLoading: false, hasFailed: false });
        else if (!isKeeping) fail();
      } catch {
        if (own !== current.loads || isKeeping) return;
        fail();
        Toast.warning(t('network_request_failed'));
      }
    },
    [slug],
  );

  const retry = () => {
    setChart((before) => ({ ...before, isRetrying: true }));
    void load(chart.interval);
  };

  useEffect(() => {
    const { current } = latest;
    const timer = setTimeout(() => void load('1d'), FIRST_LOAD_DELAY);
    return () => {
      // Makes a load that is still running outdated, so that its answer sets no state after an
      // unmount or a change of slug.
      current.loads += 1;
      clearTimeout(timer);
      clearTimeout(retryTimer.current);
    };
  }, [load]);

  return { ...chart, load, retry };
}
