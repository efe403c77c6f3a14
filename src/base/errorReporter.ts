/*
 * Hands errors, messages and breadcrumbs to the crash reporting library. A report is sent from
 * within a `withScope` callback, after its tags and extras have been set on that scope. `init`
 * also routes uncaught errors into `captureException`, and the exchange's functions pass through
 * the general ones with a fixed category added.
 */
import { SENTRY_URL } from '@/base/buildConfig';
import { getDeviceToken } from '@/base/device';
import { messageOf, printInfo } from '@/base/text';
import { crashReporting } from '@/platform/crashReporting';
import type { Breadcrumb, ReportScope } from '@/platform/crashReportingTypes';
import { setGlobalExceptionHandler } from '@/platform/exceptions';

export interface ReportOptions {
  tags?: Record<string, string>;
  extras?: Record<string, unknown>;
}

export const UNCAUGHT = 'global_js_exception';

function applyOptions(scope: ReportScope, { tags, extras }: ReportOptions): void {
  if (tags) scope.setTags(tags);
  if (extras) scope.setExtras(extras);
}

export function captureException(error: unknown, options: ReportOptions = {}): void {
  crashReporting.withScope((scope) => {
    applyOptions(scope, options);
    // Anything can be thrown in JavaScript, so a value that is no `Error` is wrapped in one that
    // carries its text.
    crashReporting.captureException(error instanceof Error ? error : new Error(messageOf(error)));
  });
}

export function captureMessage(message: string, options: ReportOptions = {}): void {
  crashReporting.withScope((scope) => {
    applyOptions(scope, options);
    scope.setLevel('warning');
    crashReporting.captureMessage(message);
  });
}

/** Named by failure paths that decide to report nothing. */
export function doNothing(): void {}

type ReportProcessor = Parameters<typeof crashReporting.addReportProcessor>[0];

/** Starts crash reporting; runs once, when the device token is settled. A report waits for `tellUser`. */
export function init(tellUser: ReportProcessor): void {
  // The global handler comes last, so an uncaught error that it reports already finds the tag, the
  // user and the processor in place.
  crashReporting.init({ dsn: SENTRY_URL, trackRuns: true });
  crashReporting.setTag('environment', 'prod');
  crashReporting.setUser({ id: getDeviceToken() });
  crashReporting.addReportProcessor(tellUser);
  setGlobalExceptionHandler((error) => captureException(error, { tags: { ex_type: UNCAUGHT } }));
}

export const addBreadcrumb = (breadcrumb: Breadcrumb): void => crashReporting.addBreadcrumb(breadcrumb);

export const createCategoryBreadcrumb =
  (category: string) =>
  (breadcrumb: string | Breadcrumb): void => {
    const fields = typeof breadcrumb === 'string' ? { message: breadcrumb } : breadcrumb;
    // The breadcrumb's own fields are spread last and win over the defaults: 'step' gets level
    // 'info', while `{ message: 'step', level: 'error' }` keeps 'error'.
    addBreadcrumb({ category, level: 'info', ...fields });
  };

const EXCHANGE = 'quandrel';
export const addQuandrelBreadcrumb = createCategoryBreadcrumb(EXCHANGE);

/**
 * Here the fixed tag comes last and wins: `{ category: 'x', kind: 'y' }` becomes `{ category:
 * 'quandrel', kind: 'y' }`. Missing tags spread to nothing.
 */
const withExchangeTag = ({ tags, ...options }: ReportOptions): ReportOptions => ({
  ...options,
  tags: { ...tags, category: EXCHANGE },
});

export function captureQuandrelException(error: unknown, options: ReportOptions = {}): void {
  printInfo('captureQuandrelException', error);
  captureException(error, withExchangeTag(options));
}

export function captureQuandrelMessage(message: string, options: ReportOptions = {}): void {
  printInfo('captureQuandrelMessage', message);
  captureMessage(message, withExchangeTag(options));
}

export const ErrorReporter = { init, captureMessage, captureException, doNothing };
export default ErrorReporter;
