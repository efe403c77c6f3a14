import { type TextKey, t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

type IconKey = keyof typeof icon;

interface StatusHead {
  key: TextKey;
  color: string;
  source: IconKey;
}

const GREY = '#9598AB';
const BLUE = '#479FF4';
const PENDING: StatusHead = { key: 'quandrel_exchange_pending', color: BLUE, source: 'txPendingNew' };
const FAILED: StatusHead = { key: 'exchange_failed', color: color.red, source: 'txFailedNew' };

const HEADS = new Map<string | undefined, StatusHead>([
  ['SUCCESS', { key: 'exchange_success', color: '#6BC7A1', source: 'txSuccessNew' }],
  ['FAILED', FAILED],
  ['INVALID', FAILED],
  ['TIMEOUT', { key: 'quandrel_exchange_timeout', color: GREY, source: 'txFailedNew' }],
  ['CANCELED', { key: 'exchange_cancel', color: GREY, source: 'txCanceled' }],
  ['UNBROADCAST', { key: 'quandrel_exchange_broadcast', color: BLUE, source: 'txPendingNew' }],
]);

/** The head of an order's details. */
export function getStatusContent(status?: string | null) {
  const head = HEADS.get(status?.toUpperCase()) ?? PENDING;
  return { text: t(head.key), addedStyle: { color: head.color }, source: icon[head.source] };
}

const RECORD_ICONS = new Map<string | undefined, IconKey>([
  ['success', 'recordExchange'],
  ['failed', 'recordFailed'],
  ['pending', 'recordLoading'],
  ['unbroadcast', 'recordUnBoardCase'],
  ['invalid', 'recordInvalid'],
  ['timeout', 'recordTimeout'],
  ['canceled', 'recordInCancel'],
]);

export function StatusIconInRecords({ status }: { status?: string }) {
  const source = RECORD_ICONS.get(status);
  return source ? <Image source={icon[source]} style={styles.recordIcon} /> : null;
}

const styles = StyleSheet.create({ recordIcon: { width: 24, height: 24 } });
