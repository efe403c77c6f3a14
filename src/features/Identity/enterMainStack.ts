import { CommonActions } from '@react-navigation/native';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { ScreenNavigation } from '@/ui/navigation/withScreenComponent';

/** Leaves all open screens, and what they hold, for a fresh main stack. */
export function enterMainStack(navigation: ScreenNavigation | undefined): void {
  const enter = () =>
    navigation?.dispatch(CommonActions.reset({ index: 0, routes: [{ name: 'MainStack' }] }));
  if (NavigationService.isLockScreen()) NavigationService.addDelayTask(enter);
  else enter();
}
