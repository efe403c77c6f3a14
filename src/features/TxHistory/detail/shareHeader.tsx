import { useLayoutEffect } from 'react';
import { t } from '@/i18n/translate';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import { icon } from '@/ui/style';

interface Options extends ScreenProps {
  title: string;
  canShare: boolean;
}

/** The header of a page that can be shared as a picture; a press calls the screen's `handleShare`. */
export function useShareHeader({ navigation, route, title, canShare }: Options): void {
  useLayoutEffect(() => {
    if (!route) return;
    const button = { id: 'handleShare', icon: icon.dappShare, label: t('share'), testID: 'share' };
    navigation?.setOptions({
      title,
      headerRight: () => (canShare ? renderHeaderButtons(route, button) : undefined),
    });
  }, [navigation, route, title, canShare]);
}
