import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';

/**
 * Opens a screen with what a link or a code says. The compiler can't know it: call it with checked names only, the
 * screens check the texts.
 */
export const openLinked = (screen: string, passProps: object): void =>
  NavigationService.navigate({ screen, passProps } as NavTarget);
