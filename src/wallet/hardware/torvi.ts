import { type ChainType, isEos, isTezos } from '@/base/chainTypes';
import type { TorviDevice } from '@/store/state';
import { SEGWIT_P2WPKH, TORVI } from '@/store/wallets/sources';
import { callHardwareDevice, getBridge, ZELQMethods } from './device';
import type { Message } from './messages';

/** The failure of a request that the user has declined on the device. */
export const TORVI_USER_NOT_CONFIRMED = 'torvi_user_not_confirmed';

/** In seconds. */
const TIMEOUT = 12;

/** The device speaks a language whatever its region. */
export const initBluetooth = async ({ locale }: { locale: string }) =>
  getBridge().initBluetooth({ locale: locale.split('-')[0] ?? '' });

export const startScan = async ({ timeout = TIMEOUT }: { timeout?: number } = {}) =>
  getBridge().startScan({ timeout });

export const stopScan = async () => getBridge().stopScan({});

export const connect = async ({ id, timeout = TIMEOUT, ...device }: TorviDevice & { timeout?: number }) =>
  getBridge().connect({ torviAddress: id, timeout, ...device });

export const isTorviConnected = async (id: string) => getBridge().isTorviConnected({ torviAddress: id });

export const disconnect = async (id: string) => getBridge().disconnect({ torviAddress: id });

export const activeDevice = () => callHardwareDevice(ZELQMethods.DEVICE_ACTIVATE);

/** Whether the device is a genuine one. */
export const checkDevice = () => callHardwareDevice(ZELQMethods.DEVICE_SECURE_CHECK);

export async function checkUpdate() {
  const answer = await callHardwareDevice(ZELQMethods.CHECK_UPDATE);
  const availableAppList = answer.availableAppList.map(({ appName, appLogo, ...app }) => ({
    name: appName,
    logo: appLogo,
    ...app,
  }));
  return { ...answer, availableAppList };
}

export const downloadApp = (appName: string) => callHardwareDevice(ZELQMethods.APP_DOWNLOAD, { appName });

export const updateApp = (appName: string) => callHardwareDevice(ZELQMethods.APP_UPDATE, { appName });

export interface AccountRequest {
  chainType: ChainType;
  path: string;
  network?: string;
  segWit?: string;
}

/** An account of the device; which of the optional fields there are depends on the chain. */
export interface DeviceAccount {
  chainType: string;
  address: string;
  path?: string;
  encXPub?: string;
  externalAddress?: Message<'api.ExternalAddress'> | null;
  publicKeys?: Message<'api.EosWallet.PubKeyInfo'>[];
  tezosPublicKey?: Message<'api.PubKeyResult'>;
  segWit?: string;
  source: typeof TORVI;
}

/** EOS names its account by public keys; there the flag is a text, empty for "no". */
const toAccountParams = ({ chainType, network, path, segWit }: AccountRequest) => ({
  chainType,
  network,
  path,
  isSegWit: isEos(chainType) ? '' : segWit === SEGWIT_P2WPKH,
});

export async function getWallet(request: AccountRequest): Promise<DeviceAccount> {
  const { chainType, path, segWit } = request;
  const method = isEos(chainType) ? ZELQMethods.GET_PUB_KEY : ZELQMethods.GET_ADDRESS;
  const account = (await callHardwareDevice(method, toAccountParams(request))) as DeviceAccount;
  const keys = isTezos(chainType) && {
    tezosPublicKey: await callHardwareDevice(ZELQMethods.GET_PUB_KEY, { chainType, path }),
  };
  return { ...account, ...keys, segWit, source: TORVI };
}

/** Lets the device keep the account, so that it can show its address. */
export const setWalletAddress = (request: AccountRequest) =>
  callHardwareDevice(
    isEos(request.chainType) ? ZELQMethods.REGISTER_PUB_KEY : ZELQMethods.REGISTER_ADDRESS,
    toAccountParams(request),
  );

export const calcExternalAddress = (request: AccountRequest & { externalIdx: number }) =>
  callHardwareDevice(ZELQMethods.CALC_EXTERNAL_ADDRESS, request);

/** How far the device is set up: "life_time_device_inited", "..._device_activated" or "..._wallet_ready". */
export const getLifeTime = async () => ({
  status: (await callHardwareDevice(ZELQMethods.GET_LIFE_TIME)).lifeTime,
});

export const getVersion = () => callHardwareDevice(ZELQMethods.GET_FIRMWARE_VERSION);

/** "FF" while the device charges. */
export const getBatteryPower = () => callHardwareDevice(ZELQMethods.GET_BATTERY_POWER);

export const setDeviceName = (bleName: string) => callHardwareDevice(ZELQMethods.SET_BLE_NAME, { bleName });

/** "unbound", "bound_this" or "bound_other". */
export const bindCheck = async () => (await callHardwareDevice(ZELQMethods.BIND_CHECK)).bindStatus;

export const bindAcquire = (bindCode: string) => callHardwareDevice(ZELQMethods.BIND_ACQUIRE, { bindCode });

export const displayBindingCode = () => callHardwareDevice(ZELQMethods.BIND_DISPLAY_CODE);

export const hardWalletDeviceHub = {
  TORVI_USER_NOT_CONFIRMED,
  initBluetooth,
  startScan,
  stopScan,
  connect,
  isTorviConnected,
  disconnect,
  activeDevice,
  checkDevice,
  checkUpdate,
  downloadApp,
  updateApp,
  getWallet,
  calcExternalAddress,
  getLifeTime,
  getVersion,
  getBatteryPower,
  setDeviceName,
  setWalletAddress,
  bindCheck,
  bindAcquire,
  displayBindingCode,
};
