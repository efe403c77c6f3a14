import { useEffect, useRef, useState } from 'react';
import { doNothing } from '@/base/errorReporter';
import { t } from '@/i18n/translate';
import { dispatch } from '@/store/storeAccessor';
import { updateTorvi } from '@/store/wallets/walletActions';
import { usePage } from '@/ui/navigation/usePage';
import { isDeviceAtWork } from '@/wallet/hardware/device';
import { eventEmitter } from '@/wallet/hardware/deviceEvents';
import { disconnect, getBatteryPower, getVersion, isTorviConnected } from '@/wallet/hardware/torvi';
import type { Device } from './connection';
import { deviceQueue } from './deviceQueue';
import { alertError, connectWithCheck } from './gate';

const POLL_MS = 5000;
export const NO_BATTERY_VALUE = '--';

export type ConnectStatus = 'connected' | 'connecting' | 'unconnected';

/** Whether a device is connected, and what it tells of itself while it is. */
export function useDeviceStatus({ id, name }: Device) {
  const [connectStatus, setConnectStatus] = useState<ConnectStatus>('unconnected');
  const [batteryPower, setBatteryPower] = useState(NO_BATTERY_VALUE);
  const [isUpdating, setIsUpdating] = useState(false);
  const isConnecting = useRef(false);
  const page = usePage();
  const isGone = useRef(false);
  /** A device that has just been renamed is to be found under its new name. */
  const latestName = useRef(name);
  latestName.current = name;

  const readDevice = async () => {
    if (!(await isTorviConnected(id))) return;
    setIsUpdating(true);
    try {
      const battery = await getBatteryPower();
      const { firmwareVersion: version } = await getVersion();
      setBatteryPower(battery.batteryPower);
      dispatch(updateTorvi({ id, version }));
    } finally {
      setIsUpdating(false);
    }
  };
  /** The page keeps its last values where the device doesn't answer. */
  const updateStatus = () => deviceQueue.run(readDevice).catch(doNothing);

  /** A device that needs something from the user first may be connected all the same. */
  const connectDevice = async () => {
    setConnectStatus('connecting');
    try {
      const isConnected =
        (await connectWithCheck({ id, name: latestName.current })) || (await isTorviConnected(id));
      setConnectStatus(isConnected ? 'connected' : 'unconnected');
    } catch (error) {
      setConnectStatus('unconnected');
      throw error;
    }
  };

  /** Without a word where the device is out of reach. */
  const connectQuietly = async () => {
    isConnecting.current = true;
    await connectDevice().then(updateStatus, doNothing);
    isConnecting.current = false;
  };

  const connect = async () => {
    if (isConnecting.current || isGone.current) return;
    isConnecting.current = true;
    try {
      await page.during(t('connecting'), connectDevice);
      void updateStatus();
    } catch (error) {
      if (!isGone.current) alertError(error);
    } finally {
      isConnecting.current = false;
    }
  };

  const disconnectDevice = async () => {
    // At once: it ends whatever the device is busy with, or hangs in.
    await page
      .during(t('disconnecting'), () => disconnect(id))
      .then(() => setConnectStatus('unconnected'), doNothing);
  };

  const first = useRef({ connectQuietly, updateStatus });
  useEffect(() => {
    isGone.current = false;
    const listener = eventEmitter.addListener('torvi_disconnected', () => setConnectStatus('unconnected'));
    const timer = setInterval(() => {
      if (!deviceQueue.isBusy() && !isDeviceAtWork()) void first.current.updateStatus();
    }, POLL_MS);
    void first.current.connectQuietly();
    return () => {
      isGone.current = true;
      listener.remove();
      clearInterval(timer);
    };
  }, []);

  return { connectStatus, batteryPower, isUpdating, connect, disconnect: disconnectDevice };
}
