import type { NetworkRecord, WalletRecord } from '@/store/models/types';

export interface LinkRouter {
  /** Opens what the URL stands for; false when it is none of the app's, or may not be opened by a link. */
  handleUrl(url: string, wallet?: WalletRecord, network?: NetworkRecord): boolean;
  /** Opens the URL now, or once the app shows a screen and is unlocked. */
  preHandleUrl(url: string): void;
}

let router: LinkRouter = { handleUrl: () => false, preHandleUrl: () => {} };

/** The shell, which knows all screens, says how links are opened. */
export function setLinkRouter(next: LinkRouter): void {
  router = next;
}

export const openLink: LinkRouter['handleUrl'] = (...link) => router.handleUrl(...link);
export const openLinkWhenReady: LinkRouter['preHandleUrl'] = (url) => router.preHandleUrl(url);
