import { doNothing } from '@/base/errorReporter';
import { is } from '@/base/is';
import { messageOf } from '@/base/text';
import { t } from '@/i18n/translate';
import type { AlertButton } from '@/platform/alertTypes';
import { setString } from '@/platform/clipboard';
import { pickImage } from '@/platform/imagePicker';
import type { PickedImage } from '@/platform/imagePickerTypes';
import { toFeedback } from '@/services/support/pages';
import { openShareSheet } from '@/services/support/sharing';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { handlePermission, toScanner } from '@/ui/navigation/toScanner';
import type { ToastOptions } from '@/ui/toast/Toast';
import { toFields, toOptionalText, toText } from './payload';
import { DAPP_ERROR_CODES, type DAppBridge, type DAppHandler } from './types';

const alert: DAppHandler = (bridge, _id, message) => bridge.alert('', toText(message));

const confirm: DAppHandler = (bridge, messageId, payload) => {
  const { title, message, cancelText, confirmText } = toFields(payload);
  const cancel = () => bridge.invokeAPICallback({ messageId, err: { message: 'canceled' }, result: null });
  const accept = () => bridge.invokeAPICallback({ messageId, err: null, result: true });
  bridge.alert(toText(title), toText(message), [
    { text: toText(cancelText) || t('cancel'), style: 'cancel', onPress: cancel },
    { text: toText(confirmText) || t('confirm'), onPress: accept },
  ]);
};

const TOAST_TYPES: unknown[] = ['info', 'warning', 'loading', 'success'] satisfies ToastOptions['type'][];
const ALIGNMENTS: unknown[] = ['top', 'center', 'bottom'] satisfies ToastOptions['align'][];
const MODELS: unknown[] = ['banner', 'alert'] satisfies ToastOptions['model'][];
const LONGEST_TOAST = 10_000;

/** The options of a page that a toast can draw. */
function readToastOptions(payload: unknown): ToastOptions {
  const { type, message, align, model, duration } = toFields(payload);
  const isDuration = is.number(duration) && duration >= 0 && duration <= LONGEST_TOAST;
  return {
    ...(TOAST_TYPES.includes(type) && { type: type as ToastOptions['type'] }),
    ...(ALIGNMENTS.includes(align) && { align: align as ToastOptions['align'] }),
    ...(MODELS.includes(model) && { model: model as ToastOptions['model'] }),
    ...(isDuration && { duration }),
    message: Array.isArray(message) ? message.map(toText) : toText(message),
  };
}

const toast: DAppHandler = async (bridge, messageId, payload) => {
  await bridge.showToast(readToastOptions(payload));
  bridge.invokeAPICallback({ messageId, err: null, result: true });
};

const toastInfo: DAppHandler = async (bridge, messageId, message) => {
  await bridge.showToast({ type: 'info', align: 'top', message: toText(message) });
  bridge.invokeAPICallback({ messageId, err: null, result: true });
};

const showLoading: DAppHandler = (bridge, _id, message) =>
  bridge.showToast({ type: 'loading', align: 'center', model: 'alert', message: toText(message) });

const hideLoading: DAppHandler = async (bridge, messageId) => {
  await bridge.hideToast();
  bridge.invokeAPICallback({ messageId, err: null, result: true });
};

const share: DAppHandler = async (bridge, messageId, payload) => {
  const { title, message, url, type } = toFields(payload);
  try {
    const content = {
      title: toOptionalText(title),
      message: toOptionalText(message),
      url: toOptionalText(url),
      type: toOptionalText(type),
    };
    await bridge.ask((onShown) => {
      onShown();
      return openShareSheet(content);
    });
    bridge.invokeAPICallback({ messageId, err: null, result: true });
  } catch {
    bridge.invokeAPICallback({ messageId, err: { message: 'user not share' }, result: null });
  }
};

const scanQRCode: DAppHandler = (bridge, messageId) => {
  const scanCallback = (text: string) => {
    NavigationService.pop();
    bridge.invokeAPICallback({ messageId, err: null, result: text });
  };
  void toScanner({ type: 'callback', from: 'DApp', scanCallback });
};

const setClipboard: DAppHandler = (bridge, _id, text) => {
  const tell = () => bridge.showToast({ type: 'info', align: 'top', message: t('copied') });
  setString(toText(text)).then(tell, doNothing);
};

/** Where the picture comes from; nothing when the user wants none. */
const chooseSource = (bridge: DAppBridge, texts: Record<string, unknown>) =>
  new Promise<'camera' | 'library' | undefined>((resolve) => {
    const { title, cancelButtonTitle, takePhotoButtonTitle, chooseFromLibraryButtonTitle } = texts;
    const buttons: AlertButton[] = [
      { text: toText(takePhotoButtonTitle) || t('take_photo'), onPress: () => resolve('camera') },
      {
        text: toText(chooseFromLibraryButtonTitle) || t('choose_from_library'),
        onPress: () => resolve('library'),
      },
      { text: toText(cancelButtonTitle) || t('cancel'), style: 'cancel', onPress: () => resolve(undefined) },
    ];
    bridge.alert(toText(title) || t('select_picture'), null, buttons);
  });

async function choosePicture(bridge: DAppBridge, payload: unknown): Promise<PickedImage | null> {
  const options = toFields(payload);
  const source = await chooseSource(bridge, options);
  if (!source) return null;
  const fromCamera = source === 'camera';
  if (fromCamera) await handlePermission();
  const media = (['video', 'mixed'] as const).find((kind) => kind === options.mediaType);
  return pickImage({ fromCamera, media, allowsEditing: options.allowsEditing !== false });
}

const selectPicture: DAppHandler = async (bridge, messageId, payload) => {
  try {
    const image = await choosePicture(bridge, payload);
    if (!image) {
      const err = { message: t('user_canceled'), code: DAPP_ERROR_CODES.USER_CANCELED };
      bridge.invokeAPICallback({ messageId, err, result: null });
      return;
    }
    const { mimeType, base64, width, height } = image;
    const fileSize = Math.floor((base64.replace(/=+$/, '').length * 3) / 4);
    const result = { data: `data:${mimeType};base64,${base64}`, width, height, fileSize };
    bridge.invokeAPICallback({ messageId, err: null, result });
  } catch (error) {
    bridge.invokeAPICallback({ messageId, err: { message: messageOf(error) }, result: null });
  }
};

/** What a page may use of the phone. */
export const native: Record<string, DAppHandler> = {
  alert,
  confirm,
  toastInfo,
  toast,
  showLoading,
  hideLoading,
  share,
  scanQRCode,
  setClipboard,
  selectPicture,
  toFeedback: () => toFeedback(),
};
