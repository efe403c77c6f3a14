import { useLayoutEffect } from 'react';
import { t } from '@/i18n/translate';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';

const renderDone = (route: NonNullable<ScreenProps['route']>, id: string, isEnabled: boolean) => () =>
  renderHeaderButtons(route, { id, title: t('done'), testID: 'done', disabled: !isEnabled });

/** The header button "done", which calls the screen's handler of this id. */
export function useDoneButton({ navigation, route }: ScreenProps, id: string, isEnabled: boolean): void {
  useLayoutEffect(() => {
    if (route) navigation?.setOptions({ headerRight: renderDone(route, id, isEnabled) });
  }, [navigation, route, id, isEnabled]);
}
