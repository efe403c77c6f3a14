import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { size } from '@/ui/theme/size';

/**
 * Where a layer lies in the window, for what points at a place of the window. The app is a column in the middle
 * of a wide one, and a layer may be as wide as either.
 */
export function useOwnFrame() {
  const layer = useRef<View>(null);
  const [frame, setFrame] = useState({ x: 0, width: size.windowWidth });
  const onLayout = () =>
    layer.current?.measureInWindow((x, _y, width) => {
      if (width > 0) setFrame({ x, width });
    });
  return {
    /** From the layer's edge to the left edge of the column. */
    columnLeft: (frame.width - size.windowWidth) / 2,
    toLayer: (windowX: number) => windowX - frame.x,
    layerProps: { ref: layer, onLayout },
  };
}
