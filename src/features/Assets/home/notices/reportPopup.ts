import { track } from '@/services/analytics/analytics';

type Notice = Partial<Record<'type' | 'category' | 'title' | 'url', string | null>>;

/** Reports what the user did with a notice: 1 followed it, 0 took it away. */
export function reportPopup({ type, category, title, url }: Notice, result: 0 | 1): void {
  track('popupall$click', { type, category, title, ...(url && { url }), result });
}
