/** What this folder's modules load at their first use: reading codes and taking pictures of views. */
export const platformParts: (() => Promise<unknown>)[] = [
  () => import('html2canvas-pro'),
  () => import('./codeDecoder'),
];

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

const RETRY_PAUSE = 1000;

/** Runs the script of the app, which the page only fetches, and then what needs it; tries until it comes. */
export function whenLoaded(run: () => void): void {
  const link = document.querySelector<HTMLLinkElement>('#app-script');
  if (!link) {
    // The development server has all in one script.
    run();
    return;
  }
  const script = document.createElement('script');
  script.src = link.href;
  script.onload = run;
  script.onerror = () => {
    script.remove();
    setTimeout(() => whenLoaded(run), RETRY_PAUSE);
  };
  document.head.append(script);
}
