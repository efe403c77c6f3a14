import { act, render } from '@testing-library/react';
import { AccessibilityInfo, Platform } from 'react-native';
import { expect, test, vi } from 'vitest';
import { FormPrompt } from './form/FormPrompt';
import { Toast } from './toast/Toast';

test('iPhones, which know no live regions, read notices and errors out', () => {
  const read = vi.fn();
  Object.assign(Platform, { OS: 'ios' });
  Object.assign(AccessibilityInfo, { announceForAccessibilityWithOptions: (text: string) => read(text) });

  act(() => void Toast.warning(['No connection', 'Try again']));
  const { rerender } = render(<FormPrompt prompt={{ display: false, text: 'Too short' }} />);
  rerender(<FormPrompt prompt={{ display: true, text: 'Too short' }} />);
  rerender(<FormPrompt prompt={{ display: true, text: 'Too short' }} />);
  rerender(<FormPrompt prompt={{ display: true, text: 'Too long' }} />);
  expect(read.mock.calls.flat()).toEqual(['No connection Try again', 'Too short', 'Too long']);
});
