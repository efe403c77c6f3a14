import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { CaptureOptions } from './screenCaptureTypes';

async function draw(
  element: HTMLElement,
  { format = 'png', quality = 0.8 }: CaptureOptions,
): Promise<string> {
  const { default: html2canvas } = await import('html2canvas-pro');
  const canvas = await html2canvas(element, { useCORS: true, logging: false });
  return canvas.toDataURL(format === 'jpg' ? 'image/jpeg' : 'image/png', quality);
}

/** A picture of the view as a data URI. */
export async function captureView(
  ref: RefObject<View | null>,
  options: CaptureOptions = {},
): Promise<string> {
  const element: unknown = ref.current;
  if (!(element instanceof HTMLElement)) throw new Error('The view to capture is not on the screen');
  return draw(element, options);
}

export const captureScreen = (options: CaptureOptions = {}): Promise<string> => draw(document.body, options);
