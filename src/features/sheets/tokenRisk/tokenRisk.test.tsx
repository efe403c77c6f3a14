/*
 * Checks that each way out of the warning gives one answer, by recording navigation and callbacks
 * in `answers` in the order they come.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { TokenRiskWarningModal } from './TokenRiskWarningModal';

const answers: string[] = [];
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { back: () => answers.push('back') },
}));

/**
 * Presses twice, so a repeated answer would show in the list.
 */
const press = (name: string) => () => {
  fireEvent.click(screen.getByRole('button', { name }));
  fireEvent.click(screen.getByRole('button', { name }));
};

it.each([
  ['OK', press('ok_text'), ['ok', 'back']],
  ['the close icon', press('close'), ['back', 'cancel']],
  ['the back button', () => {}, ['cancel']],
])('is left by %s with one answer', async (_, leave, expected) => {
  answers.length = 0;
  const params = { onOk: () => answers.push('ok'), onCancel: () => answers.push('cancel') };
  const { unmount } = render(<TokenRiskWarningModal route={{ key: 'own', params }} />);
  leave();
  // The mocked `back` removes nothing, so this stands for the navigator; the wait below lets the
  // timed step run.
  unmount();
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(answers).toEqual(expected);
});
