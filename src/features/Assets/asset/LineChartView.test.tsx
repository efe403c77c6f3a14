/*
 * Checks that the chart and the page around it can share one finger: a sideways drag selects
 * points, a downward one refreshes the page. Both cases send touch events through a
 * RefreshControl, then compare the chart's messages and the number of refreshes.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { type ChartMessage, LineChartView } from './LineChartView';

const kData = [3, 1, 2].map((value, index) => ({ time: index * 86_400_000, value, index }));

it.each([
  ['moves across is read', { clientX: 150, clientY: 20 }, ['showtip', 'showtip', 'mouseup'], 0],
  ['pulls the page down is left to the page', { clientX: 150, clientY: 200 }, ['showtip', 'mouseup'], 1],
])('a finger that %s', (_case, end, expected, refreshes) => {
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
  const at = (place: typeof end) => [{ identifier: 0, target, ...place }];
  const start = at({ clientX: 10, clientY: 10 });
  fireEvent.touchStart(target, { touches: start, changedTouches: start });
  // Away from the way it began, too.
  for (const place of [end, { clientX: end.clientX, clientY: 250 }]) {
    // The first move decides. After one across, which gives a second "showtip", the drop to y 250
    // adds neither a message nor a refresh. After one down, the chart has let go of its point and
    // the page refreshes once.
    fireEvent.touchMove(target, { touches: at(place), changedTouches: at(place) });
  }
  fireEvent.touchEnd(target, { touches: [], changedTouches: at(end) });
  expect([heard, refresh.mock.calls.length]).toEqual([expected, refreshes]);
});
