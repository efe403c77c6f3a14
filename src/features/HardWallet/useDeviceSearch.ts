import { useEffect, useRef, useState } from 'react';
import { doNothing } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { eventEmitter } from '@/wallet/hardware/deviceEvents';
import { stopScan } from '@/wallet/hardware/torvi';
import { type Device, handleScan } from './connection';

const SCAN_DELAY = 2000;

/** Searches for devices without pause, until a connection begins or the screen closes. */
export function useDeviceSearch() {
  const [devices, setDevices] = useState<Device[]>([]);
  const [errorMessage, setErrorMessage] = useState('');
  const isConnecting = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const scanSoon = useRef(() => {
    clearTimeout(timer.current);
    timer.current = setTimeout(
      () => void handleScan().catch((error) => setErrorMessage(messageOf(error) || 'torvi_scan_failed')),
      SCAN_DELAY,
    );
  }).current;

  useEffect(() => {
    const listeners = [
      eventEmitter.addListener('torvi_found', ({ address: id, name }) =>
        setDevices((known) => (known.some((device) => device.id === id) ? known : [...known, { id, name }])),
      ),
      eventEmitter.addListener('torvi_scan_finished', () => {
        if (!isConnecting.current) scanSoon();
      }),
      eventEmitter.addListener('torvi_scan_failed', (failure) =>
        setErrorMessage(String(failure || 'torvi_scan_failed')),
      ),
    ];
    scanSoon();
    return () => {
      for (const listener of listeners) listener.remove();
      clearTimeout(timer.current);
      stopScan().catch(doNothing);
    };
  }, [scanSoon]);

  const retry = () => {
    setErrorMessage('');
    scanSoon();
  };
  const setConnecting = (isOn: boolean) => {
    isConnecting.current = isOn;
    if (isOn) clearTimeout(timer.current);
  };

  return { devices, hasFailed: Boolean(errorMessage), setConnecting, retry };
}
