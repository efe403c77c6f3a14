/*
 * Collects errors and messages with their tags and breadcrumbs and posts them as envelopes. A
 * capture first builds its report from the tags and scopes in force, then waits for the processors
 * in the order they were added, and then sends. Tags, user, breadcrumbs and processors live in
 * module variables, so they can be set before `init`, but a capture made before it is dropped.
 * Each item passes through the scrubber just before it is sent.
 */
import type {
  Breadcrumb,
  CrashReport,
  CrashReporting,
  ReportLevel,
  ReportScope,
} from './crashReportingTypes';
import { randomUUID } from './randomBytes';
import { scrub } from './reportScrubber';

interface Report extends CrashReport {
  event_id: string;
  tags: Record<string, string>;
  extra: Record<string, unknown>;
  level: ReportLevel;
}

type Processor = Parameters<CrashReporting['addReportProcessor']>[0];

const MOST_BREADCRUMBS = 100;

let started = false;
let envelopeAddress: string | undefined;
let currentDsn = '';
let user: { id: string } | undefined;
const globalTags: Record<string, string> = {};
const breadcrumbs: (Breadcrumb & { timestamp: number })[] = [];
const processors: Processor[] = [];
let scopes: Pick<Report, 'tags' | 'extra' | 'level'>[] = [];

const seconds = () => Date.now() / 1000;
const newId = () => randomUUID().replaceAll('-', '');

/** The DSN is scheme://publicKey@host/path/projectId. */
function addressOf(dsn: string): string {
  const { protocol, username, host, pathname } = new URL(dsn);
  const path = pathname.split('/');
  const project = path.pop();
  return `${protocol}//${host}${path.join('/')}/api/${project}/envelope/?sentry_key=${username}&sentry_version=7`;
}

async function sendItem(type: string, item: object): Promise<void> {
  if (!envelopeAddress) return;
  const lines = [{ sent_at: new Date().toISOString(), dsn: currentDsn }, { type }, scrub(item)];
  // `keepalive` lets a request outlive the page, but browsers refuse it for bodies above 64 KiB,
  // so long reports go without it.
  const body = lines.map((line) => JSON.stringify(line)).join('\n');
  // A report that cannot be sent has nobody left to be reported to.
  await fetch(envelopeAddress, { method: 'POST', body, keepalive: body.length < 60_000 }).catch(
    () => undefined,
  );
}

function framesOf(stack = '') {
  // Fits both shapes of a stack line: `at name (file:line:column)` in Chrome,
  // `name@file:line:column` in Firefox and Safari.
  const frames = [...stack.matchAll(/(?:at (?:(.*?) \()?|^(.*?)@)(\S+?):(\d+):(\d+)\)?$/gm)];
  // Browsers list the newest call first; the service expects it last.
  return frames.reverse().map(([, chromeName, otherName, filename, line, column]) => ({
    function: chromeName ?? otherName ?? '?',
    filename,
    lineno: Number(line),
    colno: Number(column),
  }));
}

function exceptionOf(error: unknown) {
  // JavaScript can throw any value, and one that is no Error has no stack to read.
  if (!(error instanceof Error)) return { type: 'Error', value: String(error) };
  return { type: error.name, value: error.message, stacktrace: { frames: framesOf(error.stack) } };
}

function newReport(): Report {
  const report: Report = { event_id: newId(), tags: { ...globalTags }, extra: {}, level: 'error' };
  // Scopes run from the outermost to the innermost, so an inner tag replaces an outer or global
  // one of the same name.
  for (const scope of scopes) {
    Object.assign(report.tags, scope.tags);
    Object.assign(report.extra, scope.extra);
    report.level = scope.level;
  }
  return report;
}

async function capture(report: Report, details: object, error: unknown): Promise<void> {
  if (!started) return;
  // Noted before the first wait, as are the breadcrumbs: what happens while the processors run
  // does not change whether this report is sent or which trail it carries.
  const hasService = envelopeAddress !== undefined;
  const trail = [...breadcrumbs];
  for (const process of processors) await process(report, error);
  if (!hasService) return;
  const time = { timestamp: seconds(), platform: 'javascript', breadcrumbs: trail };
  await sendItem('event', { ...time, user, ...report, ...details });
}

function trackRun() {
  const now = new Date().toISOString();
  void sendItem('session', {
    sid: newId(),
    init: true,
    status: 'ok',
    errors: 0,
    started: now,
    timestamp: now,
  });
}

/** A small client for the browser, in the crash-reporting service's public message format. */
export const crashReporting: CrashReporting = {
  init({ dsn, trackRuns = true }) {
    started = true;
    if (!dsn) return;
    currentDsn = dsn;
    envelopeAddress = addressOf(dsn);
    // The arrow function takes `this` from `init`, which therefore has to be called as a method of
    // the reporter.
    globalThis.window?.addEventListener('unhandledrejection', ({ reason }) => this.captureException(reason));
    if (trackRuns) trackRun();
  },
  setTag(name, value) {
    globalTags[name] = value;
  },
  setUser(next) {
    user = next;
  },
  withScope(run) {
    const scope = { tags: {} as Record<string, string>, extra: {}, level: 'error' as ReportLevel };
    const outer = scopes;
    // A new list instead of a push: the outer one stays untouched and is put back even when `run`
    // throws. The scope covers the synchronous part of `run`; a report made there after an `await`
    // comes too late for it.
    scopes = [...outer, scope];
    const handle: ReportScope = {
      setTag: (name, value) => Object.assign(scope.tags, { [name]: value }),
      setTags: (tags) => Object.assign(scope.tags, tags),
      setExtra: (name, value) => Object.assign(scope.extra, { [name]: value }),
      setExtras: (extras) => Object.assign(scope.extra, extras),
      setLevel(level) {
        scope.level = level;
      },
    };
    try {
      run(handle);
    } finally {
      scopes = outer;
    }
  },
  captureException(error) {
    // `newReport()` is evaluated before anything is awaited, while the surrounding scope is still
    // in force.
    void capture(newReport(), { exception: { values: [exceptionOf(error)] } }, error);
  },
  captureMessage(message) {
    void capture({ ...newReport(), message }, {}, message);
  },
  addBreadcrumb(breadcrumb) {
    breadcrumbs.push({ timestamp: seconds(), ...breadcrumb });
    // Beyond 100 the oldest one goes.
    if (breadcrumbs.length > MOST_BREADCRUMBS) breadcrumbs.shift();
  },
  addReportProcessor(processor) {
    processors.push(processor);
  },
};
