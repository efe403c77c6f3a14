/*
 * Runs the exchange's helpers against spies on `crashReporting` to see which tags and breadcrumbs
 * they hand over.
 */
import { expect, it, vi } from 'vitest';
import { addQuandrelBreadcrumb, captureQuandrelException } from '@/base/errorReporter';
import { crashReporting } from '@/platform/crashReporting';
import type { ReportScope } from '@/platform/crashReportingTypes';

it('marks what the exchange reports', () => {
  const setTags = vi.fn();
  // Calls back at once with a scope that has only `setTags`; no extras are passed, so `setExtras`
  // isn't needed.
  vi.spyOn(crashReporting, 'withScope').mockImplementation((run) =>
    run({ setTags } as unknown as ReportScope),
  );
  const addBreadcrumb = vi.spyOn(crashReporting, 'addBreadcrumb');

  captureQuandrelException(new Error('x'), { tags: { category: 'x', kind: 'y' } });
  addQuandrelBreadcrumb('step');
  addQuandrelBreadcrumb({ message: 'step', level: 'error' });

  // The caller's category 'x' gives way, its other tags stay.
  expect(setTags).toHaveBeenCalledWith({ category: 'quandrel', kind: 'y' });
  expect(addBreadcrumb.mock.calls).toEqual([
    [{ message: 'step', category: 'quandrel', level: 'info' }],
    [{ message: 'step', category: 'quandrel', level: 'error' }],
  ]);
});
