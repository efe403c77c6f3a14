import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { Pressable, Text, TextInput } from 'react-native';
import { expect, test, vi } from 'vitest';
import { Pager } from './Pager';

const NAMES = ['First', 'Second'];

function Cards({ onChange }: { onChange: (index: number) => void }) {
  const [index, setIndex] = useState(0);
  const change = (next: number) => {
    onChange(next);
    setIndex(next);
  };
  return (
    <Pager index={index} onIndexChange={change} pageWidth={300} width={300}>
      {NAMES.map((name) => (
        <Pressable key={name} role="button">
          <Text>{name}</Text>
          <TextInput testID={`${name} field`} />
        </Pressable>
      ))}
    </Pager>
  );
}

test('keys reach the chosen page alone, and the arrows change it', () => {
  HTMLElement.prototype.scroll ??= vi.fn();
  const handleChange = vi.fn();
  render(<Cards onChange={handleChange} />);
  const listOpen = () => NAMES.filter((name) => !screen.getByText(name).closest('[inert]'));
  const [first, second] = NAMES.map((name) => screen.getByText(name).closest('[role=button]') as HTMLElement);
  expect(listOpen()).toEqual(['First']);

  fireEvent.keyDown(first as HTMLElement, { key: 'ArrowLeft' });
  fireEvent.keyDown(first as HTMLElement, { key: 'ArrowRight', altKey: true });
  fireEvent.keyDown(screen.getByTestId('First field'), { key: 'ArrowRight' });
  expect(handleChange).not.toHaveBeenCalled();

  fireEvent.keyDown(first as HTMLElement, { key: 'ArrowRight' });
  expect(listOpen()).toEqual(['Second']);
  // The keys go on from there.
  expect(document.activeElement?.contains(second as HTMLElement)).toBe(true);
  fireEvent.keyDown(document.activeElement as HTMLElement, { key: 'ArrowLeft' });
  expect(handleChange.mock.calls).toEqual([[1], [0]]);
});
