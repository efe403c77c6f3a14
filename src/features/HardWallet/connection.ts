import { selectLocale } from '@/store/deviceSelectors';
import {
  bindCheck,
  checkDevice,
  checkUpdate,
  connect,
  getLifeTime,
  initBluetooth,
  isTorviConnected,
  startScan,
} from '@/wallet/hardware/torvi';
import { isAppletInstallSupported, isAppletUpdateSupported } from './applets';

/** A paired device, or one that was found just now. */
export interface Device {
  id: string;
  name?: string;
}

/** How far a device is set up. The device may know more bind states than these. */
export type DeviceLifecycleState =
  'unbound' | 'bound_other' | 'inactivated' | 'activated' | 'update' | 'ready' | (string & {});

const LifeTime = {
  fresh: 'life_time_device_inited',
  activated: 'life_time_device_activated',
  ready: 'life_time_wallet_ready',
};

const startBluetooth = () => initBluetooth({ locale: selectLocale() });

/** For some seconds; what is found comes as events. */
export async function handleScan(timeout = 12): Promise<void> {
  await startBluetooth();
  await startScan({ timeout });
}

export async function handleConnect(
  device: Device & { timeout?: number; isConnectDirectly?: boolean },
): Promise<boolean> {
  await startBluetooth();
  if (await isTorviConnected(device.id)) return true;
  await startScan({ timeout: 1 });
  return Boolean(await connect({ ...device }));
}

export const isInactivated = async (): Promise<boolean> => (await getLifeTime()).status === LifeTime.fresh;

/** What the connected device needs next. */
export async function getLifecycle(): Promise<DeviceLifecycleState> {
  const { status: lifeTime } = await getLifeTime();
  if (lifeTime !== LifeTime.fresh) {
    const { status, availableAppList } = await checkUpdate();
    if (status === 'inactivated') return 'inactivated';
    const isWaiting = availableAppList.some(
      (applet) => isAppletUpdateSupported(applet) || isAppletInstallSupported(applet),
    );
    if (isWaiting) return 'update';
  }
  const bindStatus = await bindCheck();
  if (bindStatus !== 'bound_this') return bindStatus;
  if (lifeTime === LifeTime.fresh) return 'inactivated';
  if (lifeTime === LifeTime.activated) return 'activated';
  await checkDevice();
  return lifeTime === LifeTime.ready ? 'ready' : 'inactivated';
}
