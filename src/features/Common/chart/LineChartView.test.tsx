/*
 * Plays one touch on a chart inside a RefreshControl, and checks what the chart reports and that
 * no refresh begins.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { type ChartMessage, LineChartView } from './LineChartView';

/**
 * Three points a day apart; the chart draws no line for fewer than two.
 */
const kData = [3, 1, 2].map((value, index) => ({ time: index * 86_400_000, value, index }));

it('keeps a finger that moves down, and leaves nothing of it to the page', () => {
  const heard: ChartMessage['type'][] = [];
  const refresh = vi.fn();
  render(
    <RefreshControl refreshing={false} onRefresh={refresh}>
      <LineChartView
        kData={kData}
        interval="7d"
        height={160}
        width={300}
        onMouseEvent={({ type }) => heard.push(type)}
      />
    </RefreshControl>,
  );
  const target = screen.getByTestId('lineChart');
  const at = (clientX: number, clientY: number) => [{ identifier: 0, target, clientX, clientY }];
  fireEvent.touchStart(target, { touches: at(10, 10), changedTouches: at(10, 10) });
  // The finger ends 240 lower than it began, a pull that the page could take for a refresh. Its x
  // of 60 still means point 0, as (60 - 24) / 252 * 2 is 0.29, so "showtip" is heard once.
  for (const y of [150, 250]) {
    fireEvent.touchMove(target, { touches: at(60, y), changedTouches: at(60, y) });
  }
  fireEvent.touchEnd(target, { touches: [], changedTouches: at(60, 250) });
  expect([heard, refresh.mock.calls]).toEqual([['showtip', 'mouseup'], []]);
});
