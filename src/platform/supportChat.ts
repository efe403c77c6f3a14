import { openUrl } from './linking';
import { setting } from './settings';

let widget = '';
let fields: Record<string, string> = {};

const getPage = () => setting('SUPPORT_CHAT_URL', '');

function showChat() {
  const page = getPage();
  if (!page) return;
  const address = new URL(page);
  address.searchParams.set('widget', widget);
  // The part behind "#" reaches the page's own script, but no server log.
  address.hash = new URLSearchParams(fields).toString();
  openUrl(address.href).catch(() => undefined);
}

/** The support chat: the page SUPPORT_CHAT_URL of the build; nothing in a build without one. */
export const Beacon = {
  isSetUp: (): boolean => getPage() !== '',
  init(widgetId: string): void {
    widget = widgetId;
    fields = {};
  },
  /** The chat opens a moment later, so that an `identify` right after this call reaches it. */
  open(): void {
    setTimeout(showChat, 0);
  },
  identify(record: Record<string, string>): void {
    fields = record;
  },
};
