/*
 * Checks that a decimal comma from an iPhone keyboard reaches onChange as a point, by typing into
 * the rendered field.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { Platform } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { deviceInfo } from '@/platform/deviceInfo';
import { ResourceAmountInput } from './ResourceAmountInput';

test('a comma that is typed on an iPhone begins the decimals of EOS, too', () => {
  Object.assign(Platform, { OS: 'ios' });
  // Platform is a shared object, so its value is put back even when the expectation fails.
  onTestFinished(() => void Object.assign(Platform, { OS: 'web' }));
  vi.spyOn(deviceInfo, 'getDecimalSeparator').mockReturnValue(',');
  const onChange = vi.fn();
  render(<ResourceAmountInput testID="amount" label="" placeholder="" amount="1" onChange={onChange} />);
  fireEvent.change(screen.getByTestId('amount'), { target: { value: '1,' } });
  expect(onChange).toHaveBeenCalledWith('1.');
});
