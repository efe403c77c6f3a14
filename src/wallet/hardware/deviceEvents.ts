/*
 * Lets callers subscribe to what the hardware wallet's native module reports, with the listener's
 * payload typed by the event's name.
 */
import { DeviceEventEmitter, NativeEventEmitter, type NativeModule } from 'react-native';
import { buildModule } from '@/native/buildModules';

interface DeviceEvents {
  torvi_scan_started: undefined;
  torvi_found: { address: string; name: string };
  /** The scan's time has run out. */
  torvi_scan_finished: undefined;
  torvi_scan_failed: unknown;
  torvi_disconnected: undefined;
}

/** What the Bluetooth side tells unasked. */
export const eventEmitter = {
  addListener<Event extends keyof DeviceEvents>(
    event: Event,
    listener: (payload: DeviceEvents[Event]) => void,
  ): { remove(): void } {
    const bridge = buildModule('HardWalletAPI');
    // Without the module the listener goes on React Native's global emitter, so callers still get
    // a subscription they can remove.
    const emitter = bridge ? new NativeEventEmitter(bridge as NativeModule) : DeviceEventEmitter;
    return emitter.addListener(event, listener);
  },
};
