/*
 * Turns a page component into a screen for the navigator. The page is wrapped so that its header
 * handlers are registered while it is drawn, and the wrapper carries the name and the header
 * options. The variant with help builds on the general one by adding a header button and the
 * handler that answers it.
 */
import type { ComponentType } from 'react';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import {
  type ScreenHandlers,
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { icon } from '@/ui/style';
import { commonHeaderStyle } from '../headerStyle';
import type { HelpData } from './layout';

type GetOptions = (place: Required<ScreenProps>) => object;

/** A screen of staking; the handlers answer the buttons of its header. */
export function screen<Props extends object>(
  Page: ComponentType<Props>,
  getOptions?: GetOptions,
  handlers: ScreenHandlers = {},
) {
  function StakingScreen(props: Props) {
    // The same handlers object serves every render, as it is made once when the screen is defined.
    useScreenHandlers(handlers);
    return <Page {...props} />;
  }
  StakingScreen.displayName = Page.displayName ?? Page.name;
  // The page's own options are spread last, so they win over the empty title and the common header
  // style.
  StakingScreen.navigationOptions = (place: Required<ScreenProps>) => ({
    title: '',
    headerStyle: commonHeaderStyle,
    ...getOptions?.(place),
  });
  return withScreenComponent(StakingScreen);
}

/** Makes screens whose header leads to an article of the help centre. */
export const screenWithHelper =
  ({ title, addr }: HelpData) =>
  <Props extends object>(Page: ComponentType<Props>, getOptions?: GetOptions) =>
    screen(
      Page,
      (place) => ({
        // The id must equal the key in the handlers below, or the press would find no handler. A
        // headerRight from the page's own options replaces this button.
        headerRight: () =>
          renderHeaderButtons(place.route, {
            id: 'handleHelperPress',
            icon: icon.helpBlack,
            label: t('help_center'),
          }),
        ...getOptions?.(place),
      }),
      { handleHelperPress: () => toHelpCenter(title, addr) },
    );
