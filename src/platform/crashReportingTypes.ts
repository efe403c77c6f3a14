export type ReportLevel = 'fatal' | 'error' | 'warning' | 'info' | 'debug';

export interface Breadcrumb {
  message?: string;
  category?: string;
  level?: ReportLevel;
  data?: Record<string, unknown>;
}

/** What a processor sees of a report before it is sent. */
export interface CrashReport {
  event_id?: string;
  tags?: Record<string, unknown>;
  message?: string;
}

export interface ReportScope {
  setTag(name: string, value: string): void;
  setTags(tags: Record<string, string>): void;
  setExtra(name: string, value: unknown): void;
  setExtras(extras: Record<string, unknown>): void;
  setLevel(level: ReportLevel): void;
}

export interface CrashReporting {
  /** With an empty DSN the processors run, but no report leaves. */
  init(options: { dsn: string; trackRuns?: boolean }): void;
  /** Tags every report. */
  setTag(name: string, value: string): void;
  setUser(user: { id: string }): void;
  /** Changes to the scope hold for the reports made inside the call. */
  withScope(run: (scope: ReportScope) => void): void;
  captureException(error: unknown): void;
  captureMessage(message: string): void;
  addBreadcrumb(breadcrumb: Breadcrumb): void;
  /** Runs for every report; the report leaves once the promise resolves. `error` is what was reported. */
  addReportProcessor(processor: (report: CrashReport, error: unknown) => Promise<void> | void): void;
}
