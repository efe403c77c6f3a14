import { expect, it, vi } from 'vitest';
import { addQuandrelBreadcrumb, captureQuandrelException, init } from '@/base/errorReporter';
import { alert } from '@/platform/alert';
import { crashReporting } from '@/platform/crashReporting';
import type { CrashReport, ReportScope } from '@/platform/crashReportingTypes';

vi.mock('@/platform/alert', () => ({ alert: vi.fn() }));

it('marks what the exchange reports', () => {
  const setTags = vi.fn();
  vi.spyOn(crashReporting, 'withScope').mockImplementation((run) =>
    run({ setTags } as unknown as ReportScope),
  );
  const addBreadcrumb = vi.spyOn(crashReporting, 'addBreadcrumb');

  captureQuandrelException(new Error('x'), { tags: { category: 'x', kind: 'y' } });
  addQuandrelBreadcrumb('step');
  addQuandrelBreadcrumb({ message: 'step', level: 'error' });

  expect(setTags).toHaveBeenCalledWith({ category: 'quandrel', kind: 'y' });
  expect(addBreadcrumb.mock.calls).toEqual([
    [{ message: 'step', category: 'quandrel', level: 'info' }],
    [{ message: 'step', category: 'quandrel', level: 'error' }],
  ]);
});

it('holds the report of an uncaught exception until the user has read about it', async () => {
  const processors: ((report: CrashReport, error: unknown) => Promise<void> | void)[] = [];
  vi.spyOn(crashReporting, 'addReportProcessor').mockImplementation((each) => processors.push(each));
  init();
  const process = processors[0];
  if (!process) throw new Error('No processor');

  await process({ event_id: 'a', tags: {} }, new Error('handled'));
  expect(alert).not.toHaveBeenCalled();

  const release = vi.fn();
  const held = process({ event_id: 'b', tags: { ex_type: 'global_js_exception' } }, new Error('broken'));
  held?.then(release);
  const [, message, buttons] = vi.mocked(alert).mock.calls[0] ?? [];
  expect(message).toMatch(/^event id: b\n {8}error message: broken\n {8}\S* ?try to restart the app$/);
  await Promise.resolve();
  expect(release).not.toHaveBeenCalled();
  buttons?.[0]?.onPress?.();
  await held;
  expect(release).toHaveBeenCalled();
});
