import { readFileSync } from 'node:fs';
import type { LocalDevice } from './device';

const PAGE = new URL('page.html', import.meta.url);

interface Request {
  phone: string;
  torviAddress: string;
  message: string;
}

/** What the app's stand-in for the Bluetooth bridge asks. */
const bridgeCalls: Record<string, (device: LocalDevice, request: Request) => unknown> = {
  scan: ({ bridge }) => bridge.scan(),
  connect: ({ bridge }, { phone, torviAddress }) => bridge.connect(phone, torviAddress),
  isConnected: ({ bridge }, { phone, torviAddress }) => bridge.isConnected(phone, torviAddress),
  disconnect: ({ bridge }, { phone }) => bridge.disconnect(phone),
  waitForEnd: ({ bridge }) => bridge.waitForEnd(),
  call: ({ bridge }, { phone, message }) => bridge.call(phone, message),
};

/** What the owner does with the device, on its page. */
const handles: Record<string, (device: LocalDevice) => unknown> = {
  read: (device) => device.read(),
  confirm: (device) => device.press(true),
  refuse: (device) => device.press(false),
  setUp: (device) => device.createWallet(),
  menu: ({ state }) => {
    state.isInMenu = !state.isInMenu;
  },
  carry: (device) => device.carry(!device.state.isInReach),
};

export const readDevicePage = (): string => readFileSync(PAGE, 'utf8');

export async function answerDevice(device: LocalDevice, operation: string, body: string): Promise<object> {
  const run = { ...bridgeCalls, ...handles }[operation];
  if (!run) return { error: 'Not found' };
  try {
    return { result: (await run(device, JSON.parse(body || '{}'))) ?? null };
  } catch (error) {
    return { error: (error as Error).message };
  }
}
