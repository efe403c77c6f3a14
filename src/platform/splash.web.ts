import type { ReactElement } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';

const NEXT_START = 'velmora.nextStart';

let drawing: Root | undefined;

const getSplash = () => document.getElementById('splash');

/** The page itself shows the start picture (public/index.html). */
export async function keepSplash(): Promise<void> {}

export async function hideSplash(): Promise<void> {
  getSplash()?.remove();
  // Not while another tree is being drawn.
  setTimeout(() => {
    drawing?.unmount();
    drawing = undefined;
  });
}

/** Puts a copy of the first page in the place of the start picture. */
export function drawSplash(copy: ReactElement): void {
  const splash = getSplash();
  if (!splash) return;
  splash.removeAttribute('aria-hidden');
  const root = createRoot(splash);
  drawing = root;
  flushSync(() => root.render(copy));
}

/** Takes the copy away in the same drawing that brings the page itself. */
export function replaceSplash(): void {
  if (drawing) void hideSplash();
}

/** What the next start opens, for the start picture, which doesn't wait for the data. */
export function rememberNextStart(page: 'landing' | 'home'): void {
  try {
    localStorage.setItem(NEXT_START, page);
  } catch {
    // The browser lets the page store nothing: the next start shows the plain picture.
  }
}

export function opensOnLanding(): boolean {
  try {
    return localStorage.getItem(NEXT_START) !== 'home';
  } catch {
    return false;
  }
}
