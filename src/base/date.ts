import dayjs from 'dayjs';
import localizedFormat from 'dayjs/plugin/localizedFormat';
import relativeTime from 'dayjs/plugin/relativeTime';
import 'dayjs/locale/de';
import 'dayjs/locale/es';
import 'dayjs/locale/fr';
import 'dayjs/locale/ja';
import 'dayjs/locale/ko';
import 'dayjs/locale/ru';
import 'dayjs/locale/vi';
import 'dayjs/locale/zh-cn';
import 'dayjs/locale/zh-hk';
import 'dayjs/locale/zh-tw';

dayjs.extend(localizedFormat);
dayjs.extend(relativeTime);

const dateLocales: Record<string, string> = {
  'zh-CN': 'zh-cn',
  'en-US': 'en',
  'zh-Hant-US': 'zh-tw',
  'zh-Hant-TW': 'zh-tw',
  'zh-Hant-HK': 'zh-hk',
  'ru-RU': 'ru',
  'de-DE': 'de',
  'ja-JP': 'ja',
  'ko-KR': 'ko',
  'fr-FR': 'fr',
  'es-ES': 'es',
  'vi-VN': 'vi',
};

/** A date for screens: its `format` writes it in the app's language. */
export const dateLib = (date?: dayjs.ConfigType): dayjs.Dayjs => dayjs(date);

/** Makes dates follow the app locale. */
export function updateMomentLocal(appLocale: string | null | undefined): void {
  dayjs.locale(dateLocales[appLocale ?? ''] ?? 'en');
}

/** Each unit, and how many of it at most are told by it. */
const DURATIONS = [
  { unit: 'm', seconds: 60, most: 59 },
  { unit: 'h', seconds: 3600, most: 23 },
  { unit: 'd', seconds: 86_400, most: 29 },
  { unit: 'M', seconds: 2_628_000, most: 11 },
  { unit: 'y', seconds: 31_536_000, most: Infinity },
] as const;

/** A length of time in words, such as "5 months". */
export function formatDuration(seconds: number): string {
  const fits = ({ seconds: length, most }: (typeof DURATIONS)[number]) =>
    Math.round(seconds / length) <= most;
  const { unit, seconds: length } = DURATIONS.find(fits) ?? DURATIONS[4];
  const count = Math.round(seconds / length);
  const key = seconds <= 44 ? 's' : unit.repeat(count <= 1 ? 1 : 2);
  const texts: Record<string, unknown> = dayjs.Ls[dayjs.locale()]?.relativeTime ?? {};
  const words = texts[key];
  return typeof words === 'function'
    ? words(count, true, key, false)
    : String(words).replace('%d', String(count));
}

export const fromNow = (date: dayjs.ConfigType): string => dateLib(date).fromNow();

const EOS_REFUND_DELAY = 72 * 3600 * 1000;
const HOUR = 3600 * 1000;
const MINUTE = 60 * 1000;

/** The time until an EOS refund can be claimed; the chain writes its UTC times without a zone. */
export function getEosRefundTime(requestTime: string | null | undefined): string | null {
  if (!requestTime) return null;
  const remaining = Date.parse(`${requestTime}+00:00`) + EOS_REFUND_DELAY - Date.now();
  if (!(remaining > 0)) return '';
  const hours = Math.floor(remaining / HOUR);
  const minutes = Math.floor((remaining % HOUR) / MINUTE);
  return `${hours ? `${hours}h ` : ''}${minutes ? `${minutes}m` : ''}`;
}
