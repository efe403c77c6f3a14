import { is } from '@/base/is';
import { toWebUrl } from '@/base/url';

/** Who takes part in a connection. */
export interface PeerMeta {
  name: string;
  description?: string;
  /** "-" without one. */
  url: string;
  icons: string[];
}

const toText = (value: unknown) => (is.string(value) ? value : '');

/** What a peer says of itself; it can leave out anything. */
export function toPeerMeta(value: unknown): PeerMeta {
  const { name, url, icons } = (value ?? {}) as Record<string, unknown>;
  return {
    name: toText(name),
    url: toWebUrl(url)?.href ?? '-',
    icons: Array.isArray(icons) ? icons.filter(is.string) : [],
  };
}
