import { useLayoutEffect } from 'react';
import { t } from '@/i18n/translate';
import { icon } from '@/ui';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, useScreenHandlers } from '@/ui/navigation/withScreenComponent';

/** Gives the page of a session the button that leaves it; the pages below only led there. */
export function useDownButton({ navigation, route }: Required<ScreenProps>): void {
  useScreenHandlers({
    close: NavigationService.popToTop,
    onBackHandlerEvent: () => {
      NavigationService.popToTop();
      return true;
    },
  });
  useLayoutEffect(() => {
    const button = { id: 'close', icon: icon.walletConnectDown, label: t('back') };
    navigation.setOptions({ headerLeft: () => renderHeaderButtons(route, button) });
  }, [navigation, route]);
}
