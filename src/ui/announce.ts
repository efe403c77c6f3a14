import { useEffect } from 'react';
import { AccessibilityInfo, Platform } from 'react-native';

/** Has an iPhone read a text out. The other systems do so by themselves where a live region changes. */
export function announce(text?: string): void {
  if (Platform.OS === 'ios' && text)
    AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
}

export const useAnnouncement = (text?: string) => useEffect(() => announce(text), [text]);
