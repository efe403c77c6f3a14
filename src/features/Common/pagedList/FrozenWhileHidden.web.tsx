import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { Freeze } from 'react-freeze';
import { View } from 'react-native';

/**
 * Keeps a long list as it is while another page covers it: a browser gives the rows of a hidden page no height,
 * so that the list would take all of them for visible and draw them.
 */
export function FrozenWhileHidden({ children }: { children: ReactNode }) {
  const box = useRef<View>(null);
  const [isHidden, setIsHidden] = useState(false);

  useLayoutEffect(() => {
    const element = box.current as unknown as HTMLElement;
    // Called before the rows hear of their new size, and before the page is drawn.
    const observer = new ResizeObserver(() => flushSync(() => setIsHidden(element.offsetHeight === 0)));
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return (
    <View ref={box} style={{ flex: 1 }}>
      <Freeze freeze={isHidden}>{children}</Freeze>
    </View>
  );
}
