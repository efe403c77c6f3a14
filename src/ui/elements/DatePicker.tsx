/*
 * Draws one wheel for each column that makeColumns gives for the mode, the value and the limits.
 * It holds no state: a turned wheel is reported through the callbacks, and the columns follow when
 * the owner passes a new value. Each column brings its values, their texts and the way from a
 * chosen value to a whole date.
 */
import { memo } from 'react';
import { View, type ViewProps } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { color, size } from '@/ui/style';
import { type DateMode, makeColumns } from './dateColumns';
import { WHEEL_HEIGHT, WHEEL_ROW, Wheel } from './Wheel';

interface Props extends ViewProps {
  mode?: DateMode;
  value?: Date;
  onChange?: (date: Date) => void;
  /** Called with the values of all wheels and the place of the one that was turned. */
  onValueChange?: (values: number[], column: number) => void;
  /** Called with the values and the wheel's place while it still turns. */
  onScrollChange?: (values: number[], column: number) => void;
  minDate?: Date;
  maxDate?: Date;
  minuteStep?: number;
  use12Hours?: boolean;
}

/**
 * Without limits, a value in 2024 allows 1 January 1974 to 31 December 2074, 23:59.
 */
const YEARS_AROUND = 50;
/**
 * Keyed by the units that makeColumns can give, so a new unit does not compile until it has a name
 * here.
 */
const NAMES: Record<ReturnType<typeof makeColumns>[number]['unit'], TextKey> = {
  year: 'year_wheel',
  month: 'month_wheel',
  date: 'day',
  hour: 'hour',
  minute: 'minute',
  half: 'time',
};

/** Wheels for a date and a time. */
export const DatePicker = memo(function DatePicker({
  mode = 'datetime',
  value = new Date(),
  onChange,
  onValueChange,
  onScrollChange,
  minDate = new Date(value.getFullYear() - YEARS_AROUND, 0, 1),
  maxDate = new Date(value.getFullYear() + YEARS_AROUND, 11, 31, 23, 59),
  minuteStep = 1,
  use12Hours = false,
  style,
  ...rest
}: Props) {
  const columns = makeColumns({ mode, value, minDate, maxDate, minuteStep, use12Hours });
  // Takes the present value of each wheel but the turned one: with 7 and 30 chosen, valuesWith(1,
  // 45) gives [7, 45].
  const valuesWith = (turned: number, chosen: number) =>
    columns.map((column, place) => (place === turned ? chosen : column.chosen));

  return (
    <View {...rest} style={[styles.picker, style]}>
      <View style={styles.band} />
      {columns.map(({ unit, values, chosen, textOf, dateWith }, place) => (
        <Wheel
          key={unit}
          name={t(NAMES[unit]).trim()}
          texts={values.map(textOf)}
          index={values.indexOf(chosen)}
          onScroll={(row) => onScrollChange?.(valuesWith(place, values[row] ?? chosen), place)}
          onChoose={(row) => {
            // A row outside the list falls back to the present value. onValueChange hears of the
            // turn before onChange.
            const next = values[row] ?? chosen;
            onValueChange?.(valuesWith(place, next), place);
            onChange?.(dateWith(next));
          }}
        />
      ))}
    </View>
  );
});

/**
 * Half of the height left over puts the band in the middle: a wheel 200 high with rows of 40 would
 * give a top of 80.
 */
const styles = {
  picker: { flexDirection: 'row', height: WHEEL_HEIGHT, backgroundColor: color.white },
  band: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: (WHEEL_HEIGHT - WHEEL_ROW) / 2,
    height: WHEEL_ROW,
    borderTopWidth: size.pixel,
    borderBottomWidth: size.pixel,
    borderColor: color.t7,
  },
} as const;
