import { APP_DOWNLOAD_URL } from '@/base/buildConfig';
import type { ChainType } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { showAlert } from '@/ui/dialog/showAlert';
import { showBottomConfirm } from '@/ui/dialog/showBottomConfirm';
import type { ImageSource } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { icon } from '@/ui/style';
import { bindCheck, checkUpdate } from '@/wallet/hardware/torvi';
import { type AppletInfo, CONNECTION_APPLET, findAppletRow, hasMode } from './applets';
import { BackToHomeModal } from './BackToHomeModal';
import { type Device, handleConnect } from './connection';
import { deviceQueue } from './deviceQueue';
import { unbindDevice } from './unbind';

/** Until then whatever the caller shows has gone. */
export const PROMPT_DELAY = 2000;
const NAMED_APPLETS = 3;

/** Shows what a device, or the way to it, has failed with. */
export function alertError(error: unknown): void {
  const message = messageOf(error);
  if (message === 'torvi_in_menu_page') BackToHomeModal();
  else showAlert(null, tt(message));
}

interface UpdateConfirm {
  title: string;
  message: string;
  icon: ImageSource;
  onConfirm: () => void;
}

export const UpdateConfirmModal = (options: UpdateConfirm): void =>
  showBottomConfirm({ ...options, rightButton: { title: t('upgrade_now') } });

export function handleUpdateApp(): void {
  UpdateConfirmModal({
    title: t('please_update_velmora'),
    message: t('please_update_sdk'),
    icon: icon.torviUpdate,
    onConfirm: () => void openUrl(APP_DOWNLOAD_URL).catch(doNothing),
  });
}

export function handleUpdateApplet(applets: AppletInfo[], device: Device): void {
  const names = applets.map(({ name }) => name);
  const shown = names.slice(0, NAMED_APPLETS).join('、');
  UpdateConfirmModal({
    title: t('please_update_torvi'),
    message: t('found_renewable_$applets', {
      applets: names.length > NAMED_APPLETS ? `${shown}...` : shown,
    }),
    icon: icon.torviUpdate,
    onConfirm: () =>
      NavigationService.navigateWithoutThrottle({
        screen: 'HardWalletAppletManage',
        passProps: { device, updateNow: true },
      }),
  });
}

async function unbind({ id }: Device): Promise<void> {
  try {
    await unbindDevice(id);
    NavigationService.restartApp();
    NavigationService.navigateWithoutThrottle({ screen: 'HardWalletSearchDevice' });
  } catch (error) {
    showAlert(null, tt(messageOf(error)));
  }
}

/** Offers to unbind a device that isn't bound to this phone; its answer isn't waited for. */
export async function handleBindCheck(device: Device): Promise<string> {
  const bindStatus = await bindCheck();
  if (bindStatus !== 'bound_this') {
    showAlert(null, t('hardware_has_been_bound_pls_unbind'), [
      { text: t('cancel'), style: 'cancel' },
      { text: t('confirm'), onPress: () => void unbind(device) },
    ]);
  }
  return bindStatus;
}

/** Whether an applet that the operation needs waits for the user. */
function isRelevant({ name, installMode }: AppletInfo, chainType: ChainType | undefined): boolean {
  const row = findAppletRow(name);
  if (!row || !(hasMode(installMode, 'update') || hasMode(installMode, 'install'))) return false;
  return name === CONNECTION_APPLET || !chainType || row.chainType === chainType;
}

/** True when app or applets must be updated first; the user is asked a little later. */
export async function handleUpdateCheck(device: Device, chainType?: ChainType): Promise<boolean> {
  const { sdkMode, availableAppList } = await checkUpdate();
  const applets = availableAppList.filter((applet) => isRelevant(applet, chainType));
  if (hasMode(sdkMode, 'update')) setTimeout(handleUpdateApp, PROMPT_DELAY);
  else if (applets.length > 0) setTimeout(() => handleUpdateApplet(applets, device), PROMPT_DELAY);
  else return false;
  return true;
}

async function check(device: Device, chainType?: ChainType): Promise<boolean> {
  if (!(await handleConnect(device))) return false;
  if ((await handleBindCheck(device)) !== 'bound_this') return false;
  return !(await handleUpdateCheck(device, chainType));
}

/**
 * Whether the paired device is connected and ready for one operation; else the user has been told what to do.
 * Failures are the caller's to show, with `alertError`.
 */
export async function connectWithCheck(device: Device | undefined, chainType?: ChainType): Promise<boolean> {
  if (!device) throw new Error('please_connect_torvi_first');
  return deviceQueue.run(() => check(device, chainType));
}
