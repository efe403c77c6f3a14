import { fireEvent, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { renderScreen } from '@/features/Identity/testScreen';
import { httpCache } from '@/native/nativeModules';
import { Toast } from '@/ui';
import { DAppSetting } from './DAppSetting';

beforeEach(() => void vi.restoreAllMocks());

it('tells of a cleaned cache only when it is clean', async () => {
  vi.spyOn(httpCache, 'getSemanticSizes').mockResolvedValue('2.50MB');
  const clear = vi.spyOn(httpCache, 'clear').mockRejectedValueOnce(new Error('busy'));
  const warning = vi.spyOn(Toast, 'warning');
  renderScreen(<DAppSetting />);
  await screen.findByText('2.50MB');
  fireEvent.click(screen.getByTestId('cleanHttpCache'));
  await waitFor(() => expect(warning).toHaveBeenCalled());
  expect(screen.queryByText('2.50MB')).toBeTruthy();
  fireEvent.click(screen.getByTestId('cleanHttpCache'));
  await screen.findByText('0');
  expect(clear).toHaveBeenCalledTimes(2);
});
