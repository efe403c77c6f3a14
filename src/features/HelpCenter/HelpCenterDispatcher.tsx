/*
 * Turns the type and id of a help-centre link into the page that shows it, with a loading
 * animation in the meantime. It replaces its own route instead of pushing, so that going back does
 * not lead to the animation again. Sections loads by id and can open at once, while Article is
 * given the whole record, which is fetched first.
 */
import { useEffect } from 'react';
import { doNothing } from '@/base/errorReporter';
import { t } from '@/i18n/translate';
import { renderCommonLottieLoading } from '@/ui/buttons/LottieLoading';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { RouteTarget } from '@/ui/navigation/navTarget';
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
    // Belongs to one run of the effect. The cleanup clears it, so an article that arrives after
    // the user has left, or after the props have changed, no longer replaces the page then on
    // show.
    let isOpen = true;
    const replace = (target: RouteTarget) => isOpen && NavigationService.replaceWithoutThrottle(target);
    if (type === 'category') replace({ screen: 'Sections', passProps: { id, title } });
    if (type === 'article') {
      getArticleById(id).then(
        ({ article }) => replace({ screen: 'Article', passProps: { article } }),
        doNothing,
      );
    }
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
