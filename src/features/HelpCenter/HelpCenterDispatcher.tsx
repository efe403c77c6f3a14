import { useEffect } from 'react';
import { doNothing } from '@/base/errorReporter';
import { t } from '@/i18n/translate';
import { renderCommonLottieLoading } from '@/ui/buttons/LottieLoading';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { getArticleById } from './helpCenterClient';
import type { ResourceType } from './helpCenterLinks';

interface Props {
  type?: ResourceType;
  id: string;
  title?: string;
}

function HelpCenterDispatcherScreen({ type, id, title }: Props) {
  useEffect(() => {
    let isOpen = true;
    const replace = (screen: string, passProps: object) =>
      isOpen && NavigationService.replaceWithoutThrottle({ screen, passProps });
    if (type === 'category') replace('Sections', { id, title });
    if (type === 'article')
      getArticleById(id).then(({ article }) => replace('Article', { article }), doNothing);
    return () => {
      isOpen = false;
    };
  }, [type, id, title]);
  return renderCommonLottieLoading();
}

HelpCenterDispatcherScreen.displayName = 'HelpCenterDispatcher';
HelpCenterDispatcherScreen.navigationOptions = () => ({ title: t('help_and_feedback') });

/** Finds the page of a link to the help centre. */
export const HelpCenterDispatcher = withScreenComponent(HelpCenterDispatcherScreen);
