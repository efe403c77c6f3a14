/*
 * Works out which values each wheel of a date picker offers. The date is first brought within its
 * bounds, and each column is then built from that one date, so a column's values depend on the
 * units above it. Choosing a value yields a new date, again held within the bounds, from which the
 * caller has to build the columns afresh.
 */
import dayjs, { type Dayjs } from 'dayjs';

export type DateMode = 'datetime' | 'date' | 'time' | 'month' | 'year';
type Unit = 'year' | 'month' | 'date' | 'hour' | 'half' | 'minute';

/** A wheel of the picker: the values it offers, the chosen one, and the date with another one in its place. */
export interface DateColumn {
  unit: Unit;
  values: number[];
  chosen: number;
  textOf: (value: number) => string;
  dateWith: (value: number) => Date;
}

interface Options {
  mode: DateMode;
  value: Date;
  minDate: Date;
  maxDate: Date;
  minuteStep: number;
  use12Hours: boolean;
}

const UNITS: Record<DateMode, Unit[]> = {
  year: ['year'],
  month: ['year', 'month'],
  date: ['year', 'month', 'date'],
  time: ['hour', 'minute'],
  datetime: ['year', 'month', 'date', 'hour', 'minute'],
};

const twoDigits = (value: number) => String(value).padStart(2, '0');
/**
 * Both ends are included, and a last value below the first gives an empty list.
 */
const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index);

function clamp(date: Dayjs, min: Dayjs, max: Dayjs): Dayjs {
  if (date.isBefore(min)) return min;
  return date.isAfter(max) ? max : date;
}

/** The wheels for a date. None offers a value that lies out of the bounds while the wheels before it stand. */
export function makeColumns({ mode, minuteStep, use12Hours, ...dates }: Options): DateColumn[] {
  const min = dayjs(dates.minDate);
  const max = dayjs(dates.maxDate);
  const date = clamp(dayjs(dates.value), min, max);

  // A bound narrows a unit only while the date shares the next greater unit with it. With a
  // minimum of 15 June 2024 the days of June 2024 start at 15, those of July at 1.
  const within = (unit: 'month' | 'date' | 'hour' | 'minute', first: number, last: number) => {
    const greater = ({ month: 'year', date: 'month', hour: 'day', minute: 'hour' } as const)[unit];
    return range(
      date.isSame(min, greater) ? min.get(unit) : first,
      date.isSame(max, greater) ? max.get(unit) : last,
    );
  };
  const column = (unit: Exclude<Unit, 'half'>, values: number[], textOf = twoDigits): DateColumn => ({
    unit,
    values,
    chosen: date.get(unit),
    textOf,
    // Day.js shortens the day to fit the month, so 31 January set to February 2025 becomes the
    // 28th; the bounds are applied after that.
    dateWith: (value) => clamp(date.set(unit, value), min, max).toDate(),
  });

  const hours = () => within('hour', 0, 23);
  const halfOf = (hour: number) => Math.floor(hour / 12);
  const half = halfOf(date.hour());

  const makers: Record<Unit, () => DateColumn> = {
    year: () => column('year', range(min.year(), max.year()), String),
    month: () => column('month', within('month', 0, 11), (month) => twoDigits(month + 1)),
    date: () => column('date', within('date', 1, date.daysInMonth())),
    // The values stay hours from 0 to 23 even on a 12-hour clock; only the text changes, 0 to "12"
    // and 13 to "1".
    hour: () =>
      use12Hours
        ? column(
            'hour',
            hours().filter((hour) => halfOf(hour) === half),
            (hour) => String(hour % 12 || 12),
          )
        : column('hour', hours()),
    minute: () => {
      const minutes = within('minute', 0, 59).filter((minute) => minute % minuteStep === 0);
      // Takes the last step not after the date's minute, so 17 in steps of 15 gives 15, or else
      // the first step offered. If the bounds leave no step, as from 10:50 to 10:59, the minute
      // itself is the only value.
      const chosen = minutes.findLast((minute) => minute <= date.minute()) ?? minutes[0] ?? date.minute();
      return { ...column('minute', minutes.length > 0 ? minutes : [chosen]), chosen };
    },
    half: () => ({
      unit: 'half',
      values: [...new Set(hours().map(halfOf))],
      chosen: half,
      textOf: (value) => (value === 0 ? 'AM' : 'PM'),
      // Keeps the place within the half: 15:00 with value 0 becomes 3:00.
      dateWith: (value) => clamp(date.hour((date.hour() % 12) + 12 * value), min, max).toDate(),
    }),
  };

  const units = UNITS[mode];
  const shown: Unit[] = use12Hours && units.includes('hour') ? [...units, 'half'] : units;
  return shown.map((unit) => makers[unit]());
}
