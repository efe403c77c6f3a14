import type { Orientation } from './orientationTypes';

// The browser window keeps its own shape.
export async function lockPortrait(): Promise<void> {}
export async function lockLandscape(): Promise<void> {}

export const getOrientation = async (): Promise<Orientation> =>
  window.innerWidth > window.innerHeight ? 'LANDSCAPE-LEFT' : 'PORTRAIT';
