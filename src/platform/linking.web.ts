// A page address may carry an app link behind "#link=", percent-encoded.
function takeLink(): string | null {
  const page = globalThis.window;
  const link = new URLSearchParams(page?.location?.hash.slice(1)).get('link');
  // The link may hold a session key: it must not stay in the address bar and the history.
  if (link) page.history.replaceState(page.history.state, '', page.location.pathname + page.location.search);
  return link;
}

export const getInitialUrl = async (): Promise<string | null> => takeLink();

export function onUrl(listener: (url: string) => void): () => void {
  const page = globalThis.window;
  const report = () => {
    const link = takeLink();
    if (link) listener(link);
  };
  page?.addEventListener('hashchange', report);
  // One may have come before anybody listened.
  report();
  return () => page?.removeEventListener('hashchange', report);
}

const canOpenUrl = (url: string): boolean =>
  /^[a-z][a-z\d+.-]*:/i.test(url) && !/^(javascript|data|vbscript|blob|file):/i.test(url);

export async function openUrl(url: string): Promise<void> {
  if (!canOpenUrl(url)) throw new Error(`Cannot open the address ${url}`);
  window.open(url, '_blank', 'noopener,noreferrer');
}

/** A browser has no settings page that an app may open. */
export async function openSettings(): Promise<void> {}
