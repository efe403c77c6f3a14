const idle = () =>
  new Promise<unknown>((resolve) => {
    // Safari lacks the first.
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve);
    else setTimeout(resolve, 100);
  });

/** Fetches parts of the app one by one while nothing else happens, so that they open at once and offline. */
export async function loadWhileIdle(loads: (() => Promise<unknown>)[]): Promise<void> {
  // The development server would have to build each of them.
  if (__DEV__) return;
  for (const load of loads) {
    await idle();
    // Whoever opens the part tries again, and is told.
    await load().catch(() => undefined);
  }
}

/** Runs it as soon as the page has all the scripts that it names itself. */
export function whenLoaded(run: () => void): void {
  if (document.readyState === 'complete') run();
  else addEventListener('load', run, { once: true });
}
