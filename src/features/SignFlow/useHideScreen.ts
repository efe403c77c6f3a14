import { useRef } from 'react';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, useScreenHandlers } from '@/ui/navigation/withScreenComponent';

/** Takes the sheet away, with the screens that it has opened above itself. */
export function useHideScreen({ navigation, route }: ScreenProps) {
  const isLeaving = useRef(false);

  const hideScreen = () => {
    isLeaving.current = true;
    // Below another stack, or the lock, the sheet goes as soon as it is on top again.
    if (!navigation || navigation.getParent()?.isFocused() === false) return;
    const { routes } = navigation.getState();
    const place = routes.findIndex(({ key }) => key === route?.key);
    if (place > 0) NavigationService.pop(routes.length - place);
    else if (place === 0) NavigationService.popStack();
  };

  useScreenHandlers({
    onDidFocus: () => {
      if (isLeaving.current) hideScreen();
    },
  });
  return hideScreen;
}
