import { messageOf } from '@/base/text';
import { getOrientation, lockLandscape, lockPortrait } from '@/platform/orientation';
import { openLink } from '@/ui/navigation/links';
import { toFields, toText } from './payload';
import type { DAppHandler } from './types';

const closeDapp: DAppHandler = ({ dappView }) => dappView.close();
const goBack: DAppHandler = ({ dappView }) => dappView.goBack();
const toggleNavbar: DAppHandler = ({ dappView }) => dappView.toggleNavbar();
const setTitle: DAppHandler = ({ dappView }, _, title) => dappView.setTitle(toText(title));

/** A page opens what a link may open, with the parameters that a link may set. */
const routeTo: DAppHandler = (_bridge, _id, payload) => {
  const { screen, passProps } = toFields(payload);
  const params = Object.entries(toFields(passProps)).map(([name, value]) => [name, toText(value)]);
  openLink(`velmorav2://navigate/${encodeURIComponent(toText(screen))}?${new URLSearchParams(params)}`);
};

const readOrientation: DAppHandler = async (bridge, messageId) =>
  bridge.invokeAPICallback({ messageId, err: null, result: await getOrientation() });

const setOrientation: DAppHandler = async (bridge, messageId, orientation) => {
  try {
    if (orientation === 'landscape') await lockLandscape();
    if (orientation === 'portrait') await lockPortrait();
    bridge.invokeAPICallback({ messageId, err: null, result: true });
  } catch (error) {
    bridge.invokeAPICallback({ messageId, err: { message: messageOf(error) }, result: null });
  }
};

const configure: DAppHandler = (bridge, messageId, payload) => {
  try {
    bridge.dappView.configureNavigator(toFields(payload));
    bridge.invokeAPICallback({ messageId, err: null, result: true });
  } catch (error) {
    bridge.invokeAPICallback({ messageId, err: { message: messageOf(error) }, result: null });
  }
};

/** What a page may do to the screen around it. */
export const navigator: Record<string, DAppHandler> = {
  closeDapp,
  goBack,
  toggleNavbar,
  routeTo,
  setOrientation,
  getOrientation: readOrientation,
  setTitle,
  configure,
};
