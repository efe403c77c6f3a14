import type { RefObject } from 'react';
import type { View } from 'react-native';
import { captureRef, captureScreen as captureWholeScreen } from 'react-native-view-shot';
import type { CaptureOptions } from './screenCaptureTypes';

const fullOptions = ({ format = 'png', quality = 0.8 }: CaptureOptions) =>
  ({ format, quality, result: 'data-uri' }) as const;

/** A picture of the view as a data URI. */
export const captureView = (ref: RefObject<View | null>, options: CaptureOptions = {}): Promise<string> =>
  captureRef(ref, fullOptions(options));

export const captureScreen = (options: CaptureOptions = {}): Promise<string> =>
  captureWholeScreen(fullOptions(options));
