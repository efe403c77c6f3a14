/*
 * Stands in for the Bluetooth module by turning scans, connections and messages into POST requests
 * to HOST. What listeners need to hear goes through DeviceEventEmitter: the start and end of a
 * scan, each device found, and the end of a connection.
 */
import { DeviceEventEmitter } from 'react-native';
import { deviceInfo } from '@/platform/deviceInfo';
import { setting } from '@/platform/settings';
import type { HardWalletModule } from './types';

// A hardware wallet that runs on the developer's machine, reached over HTTP in place of Bluetooth.

const HOST = setting('LOCAL_NETWORK', globalThis.location?.origin ?? '');

const emit = (event: string, payload?: unknown) => void DeviceEventEmitter.emit(event, payload);

async function ask<Answer>(operation: string, fields: object = {}): Promise<Answer> {
  // The phone id is written after the fields, so it wins over a field of that name.
  const response = await fetch(`${HOST}/device/${operation}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...fields, phone: deviceInfo.getUniqueId() }),
  });
  const { result, error } = await response.json();
  // The body decides, not the HTTP status: a truthy error rejects with its text.
  if (error) throw new Error(error);
  return result;
}

interface Found {
  address: string;
  name: string;
}

let scanEnd: ReturnType<typeof setTimeout> | undefined;

async function startScan({ timeout }: { timeout: number }): Promise<void> {
  // Drops the timer of an earlier scan, which would otherwise announce the end of this one too
  // soon.
  clearTimeout(scanEnd);
  emit('torvi_scan_started');
  scanEnd = setTimeout(() => emit('torvi_scan_finished'), timeout * 1000);
  for (const device of await ask<Found[]>('scan')) emit('torvi_found', device);
}

async function connect(options: { torviAddress: string }): Promise<boolean> {
  const isConnected = await ask<boolean>('connect', options);
  // Answered when the connection has ended.
  ask('waitForEnd', options).then(
    () => emit('torvi_disconnected'),
    () => {
      // The machine's program was ended.
    },
  );
  // The caller gets this while the waitForEnd request is still pending.
  return isConnected;
}

export const localDevice: HardWalletModule = {
  initBluetooth: async () => {},
  startScan,
  stopScan: async () => clearTimeout(scanEnd),
  connect,
  isTorviConnected: (options) => ask('isConnected', options),
  disconnect: (options) => ask('disconnect', options),
  callTorviApi: (message) => ask('call', { message }),
};
