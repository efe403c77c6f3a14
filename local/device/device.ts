import { randomInt } from 'node:crypto';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import type { ChainType } from '@/base/chainTypes';
import { decodeMessage, encodeMessage, type MessageName } from '@/wallet/hardware/messages';
import { type Answer, appletOf, type Fields, openKeys } from './keys';

const PHRASE = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
const CODE_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';
/** How long it installs an applet or activates itself. */
const WORK_MS = 400;

interface Applet {
  /** Empty while it isn't installed. */
  installed: string;
  latest: string;
  /** The maker wants every device to have it. */
  isRequired?: boolean;
}

const firstApplets = (): Record<string, Applet> => ({
  Ethereum: { installed: '', latest: '1.0.0', isRequired: true },
  TRV: { installed: '', latest: '1.0.0', isRequired: true },
  ...Object.fromEntries(
    [
      ...['Bitcoin', 'Cosmos', 'EOS', 'TRON', 'Nervos', 'Bitcoin Cash', 'Litecoin'],
      ...['Kusama', 'Polkadot', 'Filecoin', 'Tezos'],
    ].map((name) => [name, { installed: '', latest: '1.0.0' }]),
  ),
});

/** What the device waits for its button with. */
interface Question {
  lines: string[];
  answer: (isConfirmed: boolean) => void;
}

export interface PressOptions {
  /** The connection breaks before the answer has left the device. */
  losesConnection?: boolean;
}

/** A hardware wallet with keys of its own. What its owner does with it are the functions; the rest is told over the bridge. */
export function makeDevice() {
  const address = 'C8:47:8C:00:41:59';
  const keys = openKeys(PHRASE);
  const makeCode = () =>
    Array.from({ length: 8 }, () => CODE_LETTERS[randomInt(CODE_LETTERS.length)]).join('');

  const state = {
    name: 'Torvi 4159',
    isInReach: true,
    isInMenu: false,
    lifeTime: 'life_time_device_inited',
    bindCode: makeCode(),
    /** The phone that it is bound to. */
    owner: '',
    isCodeShown: false,
    /** In percent; "FF" while it charges. */
    battery: '87',
    firmware: '2.4.1',
    /** "update" asks for a newer app. */
    sdkMode: 'none',
    /** Applets that this firmware is too old for. */
    tooNew: [] as string[],
    applets: firstApplets(),
  };
  let connectedPhone = '';
  let question: Question | undefined;
  let endings: (() => void)[] = [];

  function endConnection(): void {
    connectedPhone = '';
    question = undefined;
    const waiting = endings;
    endings = [];
    for (const end of waiting) end();
  }

  const connectionEnd = () => new Promise<void>((resolve) => endings.push(resolve));

  /** Whatever the device does ends with the connection. */
  const whileConnected = <Result>(work: Promise<Result>): Promise<Result> =>
    Promise.race([
      work,
      connectionEnd().then(() => {
        throw new Error('torvi_disconnected');
      }),
    ]);

  const takeTime = () => whileConnected(new Promise((resolve) => setTimeout(resolve, WORK_MS)));

  async function confirm(fields: Fields): Promise<void> {
    const { payment, receiver, sender, fee } = fields as Record<string, string | undefined>;
    const lines = Object.entries({ Pay: payment, To: receiver, From: sender, Fee: fee })
      .filter(([, text]) => text)
      .map(([name, text]) => `${name}: ${text}`);
    const isConfirmed = await whileConnected(
      new Promise<boolean>((answer) => {
        question = { lines: lines.length > 0 ? lines : ['Sign a message'], answer };
      }),
    );
    if (!isConfirmed) throw new Error('torvi_user_not_confirmed');
  }

  function describeApplet([appName, applet]: [string, Applet]) {
    const { installed, latest, isRequired } = applet;
    const waiting = installed ? 'update' : 'install';
    const isWaiting = installed ? installed !== latest : isRequired;
    return {
      appName,
      appLogo: '',
      installedVersion: installed || 'none',
      latestVersion: latest,
      lastUpdated: '',
      installMode: isWaiting ? waiting : 'none',
    };
  }

  async function install(appName: string): Promise<{ addressRegisterList: string[] }> {
    const applet = state.applets[appName];
    if (!applet) throw new Error('torvi_tsm_device_unsupport_applet');
    if (state.tooNew.includes(appName)) throw new Error('torvi_tsm_cos_version_unsupport_applet');
    await takeTime();
    applet.installed = applet.latest;
    return { addressRegisterList: appName === 'TRV' ? [] : [appName] };
  }

  function requireApplet(chainType: ChainType): void {
    if (!state.applets[appletOf(chainType)]?.installed) throw new Error('torvi_does_not_support_this_method');
  }

  /** For what the applet of a chain does. */
  const withApplet = (run: (fields: Fields) => Promise<Answer>) => (fields: Fields) => {
    requireApplet(fields.chainType);
    return run(fields);
  };

  /** A request that can't be signed is refused before the user is asked. */
  const withButton = (sign: (fields: Fields) => Promise<Answer>) =>
    withApplet(async (fields) => {
      const signed = await sign(fields);
      await confirm(fields);
      return signed;
    });

  const actions: Record<string, (fields: Fields) => Answer | Promise<Answer>> = {
    get_life_time: () => ['deviceapi.GetLifeTimeRes', { lifeTime: state.lifeTime }],
    check_update: () => [
      'deviceapi.CheckUpdateRes',
      {
        seId: 'local',
        sn: '4159',
        status: state.lifeTime === 'life_time_device_inited' ? 'inactivated' : 'activated',
        sdkMode: state.sdkMode,
        availableAppList: Object.entries(state.applets).map(describeApplet),
      },
    ],
    bind_check: () => {
      const bindStatus = state.owner === connectedPhone ? 'bound_this' : 'bound_other';
      return ['deviceapi.BindCheckRes', { bindStatus: state.owner ? bindStatus : 'unbound' }];
    },
    bind_display_code: () => {
      // Once it has an owner, only that owner's phone shows the code.
      state.isCodeShown = !state.owner;
      return ['api.CommonResponse', { result: 'ok' }];
    },
    bind_acquire: ({ bindCode }) => {
      if (String(bindCode).toUpperCase() !== state.bindCode) throw new Error('authcode_error');
      state.owner = connectedPhone;
      state.isCodeShown = false;
      return ['deviceapi.BindAcquireRes', { bindResult: 'ok' }];
    },
    device_activate: async () => {
      await takeTime();
      state.lifeTime = 'life_time_device_activated';
      return ['api.CommonResponse', { result: 'ok' }];
    },
    device_secure_check: () => ['api.CommonResponse', { result: 'ok' }],
    app_download: async ({ appName }) => ['deviceapi.AppDownloadRes', await install(String(appName))],
    app_update: async ({ appName }) => ['deviceapi.AppUpdateRes', await install(String(appName))],
    get_battery_power: () => ['deviceapi.GetBatteryPowerRes', { batteryPower: state.battery }],
    get_firmware_version: () => ['deviceapi.GetFirmwareVersionRes', { firmwareVersion: state.firmware }],
    get_ble_name: () => ['deviceapi.GetBleNameRes', { bleName: state.name }],
    set_ble_name: ({ bleName }) => {
      state.name = String(bleName);
      return ['api.CommonResponse', { result: 'ok' }];
    },
    get_address: withApplet(keys.readAccount),
    register_address: withApplet(keys.readAccount),
    get_pub_key: withApplet(keys.readPublicKey),
    register_pub_key: withApplet(keys.readPublicKey),
    calc_external_address: withApplet(keys.readSubAddress),
    sign_tx: withButton(keys.signTransaction),
    sign_message: withButton(keys.signMessage),
  };

  /** Only these work for a phone that the device isn't bound to. */
  const isForAnyone =
    /^(get_life_time|check_update|bind_.*|get_battery_power|get_firmware_version|get_ble_name)$/;

  async function run(hex: string): Promise<Answer> {
    const { method, param } = decodeMessage('api.TorviAction', hexToBytes(hex));
    const action = Object.hasOwn(actions, method) ? actions[method] : undefined;
    if (!action) throw new Error('torvi_does_not_support_this_method');
    if (state.isInMenu || question) throw new Error('torvi_in_menu_page');
    if (!isForAnyone.test(method) && state.owner !== connectedPhone) throw new Error('torvi_bound_other');
    const fields = param ? decodeMessage(param.type_url as MessageName, param.value) : {};
    return action(fields as Fields);
  }

  /** The native side of the Bluetooth bridge, for one phone. */
  const bridge = {
    scan: () => (state.isInReach ? [{ address, name: state.name }] : []),
    connect: (phone: string, torviAddress: string): boolean => {
      if (!state.isInReach || torviAddress !== address) throw new Error('torvi_ble_find_device_failed');
      if (connectedPhone !== phone) endConnection();
      connectedPhone = phone;
      return true;
    },
    isConnected: (phone: string, torviAddress: string) =>
      torviAddress === address && connectedPhone === phone,
    disconnect: (phone: string): boolean => {
      if (connectedPhone === phone) endConnection();
      return true;
    },
    waitForEnd: connectionEnd,
    async call(phone: string, message: string): Promise<string> {
      try {
        if (!connectedPhone || connectedPhone !== phone) throw new Error('torvi_disconnected');
        const [name, fields] = await run(message);
        if (connectedPhone !== phone) throw new Error('torvi_disconnected');
        return bytesToHex(encodeMessage(name, fields as never));
      } catch (error) {
        const { message: text } = error as Error;
        throw new Error(bytesToHex(encodeMessage('api.ErrorResponse', { isSuccess: false, error: text })));
      }
    },
  };

  return {
    address,
    state,
    bridge,
    /** Its display, line by line. */
    read(): string[] {
      if (question) return question.lines;
      if (state.isCodeShown) return ['Pairing code', state.bindCode];
      return [state.isInMenu ? 'Menu' : state.name];
    },
    press(isConfirmed: boolean, { losesConnection = false }: PressOptions = {}): void {
      const { answer } = question ?? {};
      question = undefined;
      if (losesConnection) endConnection();
      else answer?.(isConfirmed);
    },
    /** Sets PIN and wallet up on the device. */
    createWallet(): void {
      if (state.lifeTime === 'life_time_device_activated') state.lifeTime = 'life_time_wallet_ready';
    },
    /** As it came from a phone before. */
    install(...names: string[]): void {
      for (const name of names) {
        const applet = state.applets[name];
        if (applet) applet.installed = applet.latest;
      }
    },
    /** A newer applet for the device. */
    release(appName: string, latest: string): void {
      const applet = state.applets[appName];
      if (applet) applet.latest = latest;
    },
    /** Carries it out of reach or back; the connection breaks. */
    carry(isInReach: boolean): void {
      state.isInReach = isInReach;
      if (!isInReach) endConnection();
    },
  };
}

export type LocalDevice = ReturnType<typeof makeDevice>;
