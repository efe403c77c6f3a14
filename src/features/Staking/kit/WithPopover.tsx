/*
 * Opens a popover at its children when they are pressed. The place is measured anew on each press,
 * and the way to close the popover is kept for when the component goes away.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { Pressable, type View } from 'react-native';
import { showPopover } from '@/features/Common/popover';

interface Props {
  /** What a press shows below the children. */
  content: ReactNode;
  children: ReactNode;
}

export function WithPopover({ content, children }: Props) {
  const anchor = useRef<View>(null);
  const close = useRef<(() => void) | undefined>(undefined);
  // Without this an open popover would outlive the page that opened it.
  useEffect(() => () => close.current?.(), []);
  const open = () =>
    anchor.current?.measureInWindow((x, y, width, height) => {
      // Kept in a ref, as nothing drawn here depends on it.
      close.current = showPopover({ place: { x, y, width, height }, text: content });
    });
  return (
    <Pressable ref={anchor} accessibilityRole="button" hitSlop={8} onPress={open} style={row}>
      {children}
    </Pressable>
  );
}

const row = { flexDirection: 'row', alignItems: 'center', flexShrink: 1 } as const;
