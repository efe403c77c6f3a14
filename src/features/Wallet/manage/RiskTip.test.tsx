/*
 * Opens the copy warning twice on one rendered component: leaving by the backdrop must copy
 * nothing, confirming must copy the text.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { press } from '@/features/Identity/testScreen';
import { CopyWithRiskTip } from './CopyWithRiskTip';

/**
 * Hoisted because vi.mock is lifted above the imports.
 */
const setString = vi.hoisted(() => vi.fn(async () => {}));
vi.mock('@/platform/clipboard', () => ({ setString }));

it('copies a secret only when its user says so: leaving the warning means no', async () => {
  render(
    <CopyWithRiskTip backupText="a secret" headTitle="" description="" btnText="" btnDisabled={false} />,
  );
  const warn = async () => {
    press('copySecret');
    await screen.findByTestId('stillCopy');
  };
  const isGone = () => expect(screen.queryByTestId('stillCopy')).toBeNull();

  await warn();
  press('modalBackdrop');
  await vi.waitFor(isGone);
  expect(setString).not.toHaveBeenCalled();

  // The second round runs on the same mock, so its "exactly once" would also catch a late copy
  // from the first.
  await warn();
  press('stillCopy');
  await vi.waitFor(() => expect(setString).toHaveBeenCalledExactlyOnceWith('a secret'));
});
