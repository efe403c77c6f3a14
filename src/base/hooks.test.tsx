/*
 * Renders both hooks on their own and rerenders them with changed and unchanged values.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useAsync, usePrevious } from '@/base/hooks';

it('runs after each change of a dependency and hands over failures', async () => {
  const run = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error('late'));
  const onError = vi.fn();
  const { rerender } = renderHook(({ id }) => useAsync(run, [id], onError), { initialProps: { id: 1 } });
  // The same id leaves the effect alone; only the change to 2 starts the second run, the one that
  // rejects.
  rerender({ id: 1 });
  expect(run).toHaveBeenCalledTimes(1);
  rerender({ id: 2 });
  await waitFor(() => expect(onError).toHaveBeenCalledExactlyOnceWith(new Error('late')));
});

it('remembers the value of the previous rendering', () => {
  const { result, rerender } = renderHook(({ value }) => usePrevious(value), { initialProps: { value: 1 } });
  expect(result.current).toBeUndefined();
  rerender({ value: 2 });
  // The hook reads its ref before the effect stores 2, so 1 comes back.
  expect(result.current).toBe(1);
});
