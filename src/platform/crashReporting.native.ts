import * as Sentry from '@sentry/react-native';
import type { CrashReporting } from './crashReportingTypes';
import { scrub } from './reportScrubber';

// The client runs its processors, which tell the user, only with an address to report to.
const UNUSED_DSN = 'https://none@crash-reporting.invalid/0';

/** Reports to the crash-reporting service named by the DSN. */
export const crashReporting: CrashReporting = {
  init({ dsn, trackRuns = true }) {
    const reports = dsn !== '';
    Sentry.init({
      dsn: dsn || UNUSED_DSN,
      enableNative: reports,
      enableAutoSessionTracking: reports && trackRuns,
      sendDefaultPii: false,
      // The app has a handler of its own for uncaught exceptions, and tells the user of each, also of a repeated one.
      integrations: (defaults) => [
        ...defaults.filter(({ name }) => name !== 'ReactNativeErrorHandlers' && name !== 'Dedupe'),
        Sentry.reactNativeErrorHandlersIntegration({ onerror: false }),
      ],
      beforeSend: (event) => (reports ? scrub(event) : null),
      // The addresses of requests hold the keys to users' own nodes.
      beforeBreadcrumb: (breadcrumb) => (breadcrumb.type === 'http' ? null : scrub(breadcrumb)),
    });
  },
  setTag: (name, value) => Sentry.setTag(name, value),
  setUser: (user) => Sentry.setUser(user),
  withScope: (run) => Sentry.withScope((scope) => run(scope)),
  captureException(error) {
    Sentry.captureException(error);
  },
  captureMessage(message) {
    Sentry.captureMessage(message);
  },
  addBreadcrumb: (breadcrumb) => Sentry.addBreadcrumb(breadcrumb),
  addReportProcessor(processor) {
    Sentry.addEventProcessor(async (event, hint) => {
      await processor(event, hint.originalException);
      return event;
    });
  },
};
