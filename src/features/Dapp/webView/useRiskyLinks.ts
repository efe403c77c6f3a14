import { useRef, useState } from 'react';
import { getDomainToWarnOf } from './risk';

interface PageRequest {
  url: string;
  /** Missing where only the page itself is told of. */
  isTopFrame?: boolean;
}

/** Keeps a page from the risky sites that it leads to, by a link or a redirect, until the user has decided. */
export function useRiskyLinks(routeUrl: string) {
  const [heldUrl, setHeldUrl] = useState<string>();
  const [openedUrl, setOpenedUrl] = useState<string>();
  /** Whoever sees the first page has been warned of it. */
  const accepted = useRef<(string | undefined)[]>(undefined);
  accepted.current ??= [getDomainToWarnOf(routeUrl)];

  return {
    /** The site that the user is being warned of. */
    heldUrl,
    /** Where he has gone on to. */
    openedUrl,
    hold({ url, isTopFrame = true }: PageRequest): boolean {
      const domain = isTopFrame ? getDomainToWarnOf(url) : undefined;
      if (!domain || accepted.current?.includes(domain)) return false;
      setHeldUrl(url);
      return true;
    },
    stay: () => setHeldUrl(undefined),
    goOn(): void {
      if (!heldUrl) return;
      accepted.current?.push(getDomainToWarnOf(heldUrl));
      setOpenedUrl(heldUrl);
      setHeldUrl(undefined);
    },
  };
}
