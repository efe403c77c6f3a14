import { doNothing } from '@/base/errorReporter';
import { notify } from '@/features/Dapp/flows/questions';
import { t } from '@/i18n/translate';
import { alert } from '@/platform/alert';
import type { AlertButton } from '@/platform/alertTypes';
import type { DAppBridge } from './types';

/** Takes the dialog back that a page has brought about. */
let takeBack = doNothing;

/** Tells what a page wants to be told, in its turn. */
function showPageNotice({ ask, dappView }: DAppBridge, title: string, message: string | null): void {
  const show = () =>
    new Promise<void>((resolve) => {
      const options = { cancelable: true, onDismiss: resolve };
      takeBack = alert(title, message, [{ text: t('ok'), onPress: resolve }], options);
    });
  void notify(dappView.getOriginHost?.() ?? '', ask, show);
}

/** Asks what a page wants to know, in its turn. Where it may not ask, the answer is "no". */
function showPageQuestion(
  { ask }: DAppBridge,
  title: string,
  message: string | null,
  buttons: AlertButton[],
): void {
  const no = buttons.find(({ style }) => style === 'cancel');
  const choose = (onShown: () => void) =>
    new Promise<AlertButton>((resolve, reject) => {
      const answers = buttons.map((button) => ({
        ...button,
        onPress: () => (button === no ? reject(new Error('user_canceled')) : resolve(button)),
      }));
      takeBack = alert(title, message, answers, { cancelable: false });
      onShown();
    });
  ask(choose).then(
    ({ onPress }) => onPress?.(),
    () => no?.onPress?.(),
  );
}

/** Shows a dialog that a page has brought about. */
export function showPageAlert(
  bridge: DAppBridge,
  title: string,
  message: string | null,
  buttons?: AlertButton[],
): void {
  if (buttons) showPageQuestion(bridge, title, message, buttons);
  else showPageNotice(bridge, title, message);
}

/** Another screen or a sheet takes the page's place. */
export const closePageAlert = (): void => takeBack();
