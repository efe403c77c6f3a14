import { useContext } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { StyleSheet } from '@/ui/styleSheet';
import { size } from '@/ui/theme/size';

/** Device points at the bottom of the screen that belong to the system: home indicator or gesture bar. */
export function useBottomInset(): number {
  const insets = useContext(SafeAreaInsetsContext);
  return Math.max(size.safeAreaBottomHeight * StyleSheet.ratio, insets?.bottom ?? 0);
}
