/*
 * Checks the column arithmetic directly through makeColumns, then the rendered picker and the
 * placeholder through the DOM. The column tests share one pair of bounds and look columns up by
 * unit, so they do not depend on column order, while the keyboard test does.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { describe, expect, it, vi } from 'vitest';
import { DatePicker } from './DatePicker';
import { type DateColumn, makeColumns } from './dateColumns';
import { Placeholder } from './Placeholder';

/**
 * Months count from 0: the bounds run from 15 June 2024, 10:20, to 10 February 2026, 14:30.
 */
const BOUNDS = {
  minDate: new Date(2024, 5, 15, 10, 20),
  maxDate: new Date(2026, 1, 10, 14, 30),
  minuteStep: 1,
  use12Hours: false,
};
/**
 * The options are spread last, so a test can replace a bound, the step or the clock.
 */
const columnsOf = (value: Date, options = {}) =>
  Object.fromEntries(
    makeColumns({ mode: 'datetime', value, ...BOUNDS, ...options }).map((column) => [column.unit, column]),
  ) as Record<DateColumn['unit'], DateColumn>;
const ends = ({ values }: DateColumn) => [values[0], values.at(-1)];

describe('DatePicker', () => {
  it('offers nothing out of its bounds', () => {
    const atMin = columnsOf(BOUNDS.minDate);
    expect([atMin.year, atMin.month, atMin.date, atMin.hour, atMin.minute].map(ends)).toEqual([
      [2024, 2026],
      [5, 11],
      [15, 30],
      [10, 23],
      [20, 59],
    ]);
    // February 2025 touches neither bound, so its columns run their full length, with 28 days.
    const between = columnsOf(new Date(2025, 1, 28));
    expect([between.month, between.date, between.hour].map(ends)).toEqual([
      [0, 11],
      [1, 28],
      [0, 23],
    ]);
    // A date past the maximum is treated as the maximum itself, hence the year 2026, hours up to
    // 14 and minute 30.
    const outside = columnsOf(new Date(2030, 0, 1));
    expect([outside.year.chosen, ends(outside.hour), outside.minute.chosen]).toEqual([2026, [0, 14], 30]);
  });

  it.each<[string, Date, DateColumn['unit'], number, Date]>([
    [
      'keeps to the last day of a shorter month',
      new Date(2025, 0, 31, 9),
      'month',
      1,
      new Date(2025, 1, 28, 9),
    ],
    ['stops at the last date', new Date(2025, 8, 30, 9), 'year', 2026, BOUNDS.maxDate],
    ['stops at the first date', new Date(2025, 0, 1), 'year', 2024, BOUNDS.minDate],
  ])('%s', (_, value, unit, chosen, expected) => {
    // September 2026 lies after the last date and January 2024 before the first, so these two
    // cases return the bound itself, time included.
    expect(columnsOf(value)[unit].dateWith(chosen)).toEqual(expected);
  });

  // At 0:17 the hour reads 12 AM, and moving to the other half gives 12:17, not 24:17. The minute
  // falls back to 15.
  it('knows the halves of a 12-hour clock and steps of minutes', () => {
    const { hour, half, minute } = columnsOf(new Date(2025, 3, 1, 0, 17), {
      use12Hours: true,
      minuteStep: 15,
    });
    expect([hour.textOf(hour.chosen), half.textOf(half.chosen)]).toEqual(['12', 'AM']);
    expect(half.dateWith(1).getHours()).toBe(12);
    expect([minute.values, minute.chosen]).toEqual([[0, 15, 30, 45], 15]);
  });

  it('turns by keyboard and tells the new date', () => {
    const handleChange = vi.fn();
    render(<DatePicker mode="date" value={new Date(2025, 0, 31)} onChange={handleChange} />);
    // The wheels stand in the order year, month, day, so the second one is the month.
    const month = screen.getAllByRole('slider')[1] as HTMLElement;
    // January is the top row, so there is nothing above it to choose and no call is made.
    fireEvent.keyDown(month, { key: 'ArrowUp' });
    expect(handleChange).not.toHaveBeenCalled();
    // February 2025 has no 31st, so the day drops to 28 along with the month.
    fireEvent.keyDown(month, { key: 'ArrowDown' });
    expect(handleChange.mock.calls).toEqual([[new Date(2025, 1, 28)]]);
  });
});

describe('Placeholder', () => {
  it('shows the given lines, and the given element in place of the link', () => {
    const handlePress = vi.fn();
    const props = { titles: ['Same', 'Same'], linkTitle: 'Again', onPress: handlePress };
    const { rerender } = render(<Placeholder {...props} />);
    // Two equal titles must both appear, which would fail if one were dropped as a duplicate.
    expect(screen.getAllByText('Same')).toHaveLength(2);
    fireEvent.click(screen.getByRole('link', { name: 'Again' }));
    expect(handlePress).toHaveBeenCalledTimes(1);
    rerender(<Placeholder {...props} linkElement={<hr />} />);
    expect([screen.queryByRole('link'), screen.getByRole('separator')]).toEqual([null, expect.anything()]);
  });
});
