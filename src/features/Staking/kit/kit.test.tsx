/*
 * Checks the counter and the radio buttons as a user meets them, through what is shown and what is
 * reported. The counter is tried with typed text, with an emptied field and at its limits; the
 * group is tried with a press and with a value from its parent. The lists of calls are compared as
 * a whole, so a report too many fails just like a missing one.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, it, vi } from 'vitest';
import { Counter, CounterErrorCode } from './Counter';
import { RadioButton, RadioGroup } from './RadioGroup';

const { OUT_OF_MAX_LIMIT, OUT_OF_MIN_LIMIT } = CounterErrorCode;

// The columns are the typed text, the number it becomes, and the error code if one is due. With
// limits 1 and 100, "150" ends as 100 with an error, while "2.9" is cut to 2 without one. "abc"
// gives back 5, the starting count.
it.each([
  ['150', '100', OUT_OF_MAX_LIMIT],
  ['0', '1', OUT_OF_MIN_LIMIT],
  ['-3', '1', OUT_OF_MIN_LIMIT],
  ['2.9', '2'],
  ['2,9', '2'],
  ['abc', '5'],
])('counts "%s" as %s', (typed, counted, code?: number) => {
  const onChange = vi.fn();
  const onError = vi.fn();
  render(<Counter min={1} max={100} defaultValue={5} onChange={onChange} onError={onError} />);
  const field = screen.getByTestId('counter') as HTMLInputElement;
  // Drawing the counter must not report the count it starts with.
  expect(onChange).not.toHaveBeenCalled();
  fireEvent.change(field, { target: { value: typed } });
  expect(field.value).toBe(counted);
  expect(onChange.mock.calls).toEqual([[Number(counted)]]);
  expect(onError.mock.calls.map(([error]) => error.code)).toEqual(code === undefined ? [] : [code]);
});

it('lets the field be empty while the user types, and stops its buttons at the limits', () => {
  const onChange = vi.fn();
  render(<Counter min={1} max={2} defaultValue={1} onChange={onChange} />);
  const field = screen.getByTestId('counter') as HTMLInputElement;
  fireEvent.change(field, { target: { value: '' } });
  expect([field.value, onChange.mock.calls]).toEqual(['', []]);
  fireEvent.blur(field);
  // Leaving the empty field puts 1 back and reports it, although the count was 1 before.
  expect([field.value, onChange.mock.calls]).toEqual(['1', [[1]]]);

  fireEvent.click(screen.getByTestId('counterMinus'));
  fireEvent.click(screen.getByTestId('counterPlus'));
  fireEvent.click(screen.getByTestId('counterPlus'));
  // The press on minus at 1 and the second press on plus at 2 add no call.
  expect(onChange.mock.calls).toEqual([[1], [2]]);
});

it('chooses one of several buttons, by a press or from outside', () => {
  const onChange = vi.fn();
  // No value is given here; the group numbers the buttons 0 and 1.
  const renderButton = (name: string) => (
    <RadioButton
      isTouchable
      renderComponent={({ selected }) => <Text>{`${name} ${selected ? 'on' : 'off'}`}</Text>}
    />
  );
  const group = (value?: number) => (
    <RadioGroup value={value} onChange={onChange}>
      {renderButton('a')}
      {renderButton('b')}
    </RadioGroup>
  );
  const shown = () => screen.getAllByRole('radio').map(({ textContent }) => textContent);
  const { rerender } = render(group());
  expect(shown()).toEqual(['a on', 'b off']);
  act(() => screen.getByText('b off').click());
  expect(shown()).toEqual(['a off', 'b on']);
  // A choice from outside moves the mark but isn't reported, so the press on b remains the single
  // call.
  rerender(group(0));
  expect(shown()).toEqual(['a on', 'b off']);
  expect(onChange.mock.calls).toEqual([[1]]);
});
