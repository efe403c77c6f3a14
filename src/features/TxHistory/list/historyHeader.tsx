import { useLayoutEffect } from 'react';
import type { ScreenNavigation } from '@/ui/navigation/withScreenComponent';
import { NavTitle } from '@/ui/popup/NavTitle';
import { color } from '@/ui/style';

/** What the history is of, over the network's name. */
export function useHistoryHeader(navigation: ScreenNavigation | undefined, title: string, subTitle?: string) {
  useLayoutEffect(() => {
    navigation?.setOptions({
      title,
      headerTitle: () => (
        <NavTitle title={title} titleLines={1} subTitle={subTitle} subTitleColor={{ color: color.t4 }} />
      ),
    });
  }, [navigation, title, subTitle]);
}
