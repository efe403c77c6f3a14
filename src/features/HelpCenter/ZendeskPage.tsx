/*
 * Wraps a help-centre page in a screen whose header button opens a sheet to copy or share the
 * page's public link. The press goes from the header to the screen's handlers and from there to
 * the sheet through its ref. The link is made from the current props only when an option is
 * chosen.
 */
import { type ComponentType, useRef } from 'react';
import { View } from 'react-native';
import { doNothing } from '@/base/errorReporter';
import { copyText } from '@/features/Common/copyText';
import { t } from '@/i18n/translate';
import { openShareSheet } from '@/services/support/sharing';
import { ActionSheet, type ActionSheetHandle } from '@/ui';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { icon } from '@/ui/style';

/**
 * Names both the header button and its handler; if the two differed, a press would find no
 * handler.
 */
const SHARE_COPY_LINK_ACTION_ID = 'handleShareAndCopyLink';

/** A page of the help centre, whose public link can be copied and shared. */
export function ZendeskPage<Props extends object>(
  Page: ComponentType<Props>,
  getCurrentLink: (props: Props) => string,
) {
  // Each call of ZendeskPage makes a new component type, so it belongs at module level. Called
  // during a render, it would make React mount the page anew and lose its state.
  function LinkedPage(props: Props & ScreenProps) {
    const sheet = useRef<ActionSheetHandle>(null);
    useScreenHandlers({ [SHARE_COPY_LINK_ACTION_ID]: () => sheet.current?.show() });
    // Who leaves the sheet without sharing has changed their mind.
    const share = () =>
      openShareSheet({ title: t('help_and_feedback'), url: getCurrentLink(props) }).catch(doNothing);
    // The index follows the order of options: 0 copies and any other shares, so the two have to
    // change together.
    return (
      <View style={fill}>
        <Page {...props} />
        <ActionSheet
          ref={sheet}
          options={[t('copy'), t('share')]}
          cancelText={t('cancel')}
          onPress={(index) => void (index === 0 ? copyText(getCurrentLink(props)) : share())}
        />
      </View>
    );
  }
  // Only the name is taken from the page. Navigation options set on the page itself are not
  // carried over, and the header is the one below.
  LinkedPage.displayName = Page.displayName;
  LinkedPage.navigationOptions = ({ route }: Required<ScreenProps>) => ({
    title: t('help_and_feedback'),
    headerRight: () =>
      renderHeaderButtons(route, {
        id: SHARE_COPY_LINK_ACTION_ID,
        testID: 'linkActions',
        icon: icon.moreActionBlack,
        label: t('share'),
      }),
  });
  return withScreenComponent<Props & ScreenProps>(LinkedPage);
}

const fill = { flex: 1 } as const;
