import { UNCAUGHT } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import type { CrashReport } from '@/platform/crashReportingTypes';
import { showAlert } from '@/ui/dialog/showAlert';

const INDENT = ' '.repeat(8);

/** Holds the report of an uncaught exception until the user has read about it. */
export function tellUser(
  { tags, event_id: eventId }: CrashReport,
  error: unknown,
): Promise<void> | undefined {
  if (tags?.ex_type !== UNCAUGHT) return undefined;
  const lines = [
    `event id: ${eventId}`,
    `error message: ${tt(messageOf(error))}`,
    t('try_to_restart_the_app'),
  ];
  return new Promise((release) => {
    showAlert(
      t('unexpected_error_occurred'),
      lines.join(`\n${INDENT}`),
      [{ text: 'OK', onPress: () => release() }],
      { cancelable: false },
    );
  });
}
