import { isBitcoinLike, isNervos } from '@/base/chainTypes';
import { nativeModule } from '@/native';
import { type Codec, callMethod, findIn, type NativeApi } from '@/native/bridges/nativeCall';
import type { HardWalletModule } from '@/native/types';
import { eventEmitter } from './deviceEvents';
import { decodeMessage, encodeMessage, type Message, type MessageInput, type MessageName } from './messages';

/** The calls that tell of a connection answer with a true value for "yes". */
export function getBridge(): HardWalletModule {
  const bridge = nativeModule('HardWalletAPI');
  if (!bridge) throw new Error('please_update_sdk');
  return bridge;
}

/** What a hardware wallet can be asked for. */
export const ZELQMethods = {
  APP_DOWNLOAD: 'app_download',
  APP_UPDATE: 'app_update',
  DEVICE_ACTIVATE: 'device_activate',
  DEVICE_SECURE_CHECK: 'device_secure_check',
  CHECK_UPDATE: 'check_update',
  BIND_DISPLAY_CODE: 'bind_display_code',
  BIND_CHECK: 'bind_check',
  BIND_ACQUIRE: 'bind_acquire',
  GET_FIRMWARE_VERSION: 'get_firmware_version',
  GET_BATTERY_POWER: 'get_battery_power',
  GET_LIFE_TIME: 'get_life_time',
  GET_BLE_NAME: 'get_ble_name',
  SET_BLE_NAME: 'set_ble_name',
  GET_ADDRESS: 'get_address',
  REGISTER_ADDRESS: 'register_address',
  GET_PUB_KEY: 'get_pub_key',
  REGISTER_PUB_KEY: 'register_pub_key',
  SIGN_TX: 'sign_tx',
  SIGN_MESSAGE: 'sign_message',
  CALC_EXTERNAL_ADDRESS: 'calc_external_address',
} as const;

type DeviceCodec = Codec<MessageName>;

const methods = {
  app_download: ['deviceapi.AppDownloadReq', 'deviceapi.AppDownloadRes'],
  app_update: ['deviceapi.AppUpdateReq', 'deviceapi.AppUpdateRes'],
  device_activate: ['deviceapi.SetBleNameReq', 'api.CommonResponse'],
  device_secure_check: ['deviceapi.SetBleNameReq', 'api.CommonResponse'],
  check_update: [null, 'deviceapi.CheckUpdateRes'],
  bind_display_code: ['deviceapi.SetBleNameReq', 'api.CommonResponse'],
  bind_check: [null, 'deviceapi.BindCheckRes'],
  bind_acquire: ['deviceapi.BindAcquireReq', 'deviceapi.BindAcquireRes'],
  get_firmware_version: [null, 'deviceapi.GetFirmwareVersionRes'],
  get_battery_power: [null, 'deviceapi.GetBatteryPowerRes'],
  get_life_time: [null, 'deviceapi.GetLifeTimeRes'],
  get_ble_name: [null, 'deviceapi.GetBleNameRes'],
  set_ble_name: ['deviceapi.SetBleNameReq', 'api.CommonResponse'],
  register_pub_key: ['api.PubKeyParam', 'api.EosWallet'],
  calc_external_address: ['api.ExternalAddressParam', 'api.ExternalAddress'],
} as const satisfies Record<string, DeviceCodec>;

const publicKey = ['api.PubKeyParam', 'api.PubKeyResult'] as const;
const coinFork = ['common.SignParam', 'btcforkapi.BtcForkTxOutput', 'btcforkapi.BtcForkTxInput'] as const;
const substrate = [
  'common.SignParam',
  'substrateapi.SubstrateTxOut',
  'substrateapi.SubstrateRawTxIn',
] as const;

/** As above, by chain type. */
const chainMethods = {
  get_pub_key: { TEZOS: publicKey, COSMOS: publicKey, EOS: ['api.PubKeyParam', 'api.EosWallet'] },
  sign_tx: {
    ETHEREUM: ['common.SignParam', 'ethapi.EthTxOutput', 'ethapi.EthTxInput'],
    BITCOIN: ['common.SignParam', 'btcapi.BtcTxOutput', 'btcapi.BtcTxInput'],
    LITECOIN: coinFork,
    BITCOINCASH: coinFork,
    EOS: ['common.SignParam', 'eosapi.EosTxOutput', 'eosapi.EosTxInput'],
    COSMOS: ['common.SignParam', 'cosmosapi.CosmosTxOutput', 'cosmosapi.CosmosTxInput'],
    FILECOIN: ['common.SignParam', 'filecoinapi.FilecoinTxOutput', 'filecoinapi.FilecoinTxInput'],
    KUSAMA: substrate,
    POLKADOT: substrate,
    TRON: ['common.SignParam', 'tronapi.TronTxOutput', 'tronapi.TronTxInput'],
    NERVOS: ['common.SignParam', 'nervosapi.CkbTxOutput', 'nervosapi.CkbTxInput'],
    TEZOS: ['common.SignParam', 'tezosapi.TezosTxOutput', 'tezosapi.TezosTxInput'],
  },
  sign_message: {
    ETHEREUM: ['common.SignParam', 'ethapi.EthMessageOutput', 'ethapi.EthMessageInput'],
    EOS: ['common.SignParam', 'eosapi.EosMessageOutput', 'eosapi.EosMessageInput'],
    TRON: ['common.SignParam', 'tronapi.TronMessageOutput', 'tronapi.TronMessageInput'],
  },
} as const satisfies Record<string, Record<string, DeviceCodec>>;

type Methods = typeof methods;
type Transactions = (typeof chainMethods)['sign_tx'];
type Messages = (typeof chainMethods)['sign_message'];

/** The chains whose transactions the device signs, and those whose messages. */
export type DeviceChain = keyof Transactions;
export type DeviceMessageChain = keyof Messages;

/** What the device takes of a transaction, and of a message. */
export type DeviceTransaction<Chain extends DeviceChain> = MessageInput<Transactions[Chain][2]>;
export type DeviceMessage<Chain extends DeviceMessageChain> = MessageInput<Messages[Chain][2]>;

/** Answers whose fields depend on the chain. */
interface ChainResults {
  get_address: Message<'api.AddressResult'> & Partial<Message<'api.BitcoinWallet'>>;
  register_address: ChainResults['get_address'];
  get_pub_key: Message<'api.PubKeyResult'> & Partial<Message<'api.EosWallet'>>;
}

/** What these take is the same on each chain. */
interface ChainParams {
  get_address: 'api.AddressParam';
  register_address: 'api.AddressParam';
  get_pub_key: 'api.PubKeyParam';
}

/** Those that sign are the signer's alone. */
export type DeviceMethod = keyof Methods | keyof ChainResults;

type ParamName<Method extends DeviceMethod> = Method extends keyof ChainParams
  ? ChainParams[Method]
  : Method extends keyof Methods
    ? Methods[Method][0]
    : never;
export type DeviceParams<Method extends DeviceMethod> =
  ParamName<Method> extends MessageName ? MessageInput<ParamName<Method>> : Record<string, never>;

export type DeviceResult<Method extends DeviceMethod> = Method extends keyof ChainResults
  ? ChainResults[Method]
  : Method extends keyof Methods
    ? Message<Methods[Method][1]>
    : never;

/** Where the account lies, and what the device shows for the user to confirm. */
export type DeviceSignRequest<Chain, Input> = Omit<
  MessageInput<'common.SignParam'>,
  'chainType' | 'input'
> & {
  chainType: Chain;
  /** The transaction or message in the chain's own fields. */
  input: Input;
};

/** The type of `callHardwareDevice` for the methods that sign. */
export interface DeviceSigningCall {
  <Chain extends DeviceChain>(
    method: 'sign_tx',
    request: DeviceSignRequest<Chain, DeviceTransaction<Chain>>,
  ): Promise<Message<Transactions[Chain][1]>>;
  <Chain extends DeviceMessageChain>(
    method: 'sign_message',
    request: DeviceSignRequest<Chain, DeviceMessage<Chain>>,
  ): Promise<Message<Messages[Chain][1]>>;
}

function findCodec(method: string, chainType: unknown): DeviceCodec {
  if (method === ZELQMethods.GET_ADDRESS || method === ZELQMethods.REGISTER_ADDRESS) {
    const hasExtendedKey = isBitcoinLike(chainType) || isNervos(chainType);
    return ['api.AddressParam', hasExtendedKey ? 'api.BitcoinWallet' : 'api.AddressResult'];
  }
  const tables: Record<string, Record<string, DeviceCodec>> = chainMethods;
  const byChain = Object.hasOwn(tables, method) ? tables[method] : undefined;
  const refusal = 'torvi_does_not_support_this_method';
  if (byChain) return findIn(byChain, String(chainType), refusal);
  return findIn<DeviceCodec>(methods, method, refusal);
}

const device: NativeApi<MessageName> = {
  actionName: 'api.TorviAction',
  failureName: 'api.ErrorResponse',
  encodeMessage,
  decodeMessage,
  call: (message) => getBridge().callTorviApi(message),
};

let openCalls = 0;

/** Whether the device still owes an answer, such as a signature that its user has yet to confirm. */
export const isDeviceAtWork = (): boolean => openCalls > 0;

/** A device that has gone owes no answer any more: without this, one that hangs would keep all others waiting. */
async function untilDisconnected<Answer>(answer: Promise<Answer>): Promise<Answer> {
  let stopListening = () => {};
  const end = new Promise<never>((_, reject) => {
    const fail = () => reject(new Error('torvi_disconnected'));
    const listener = eventEmitter.addListener('torvi_disconnected', fail);
    stopListening = () => listener.remove();
  });
  try {
    return await Promise.race([answer, end]);
  } finally {
    stopListening();
  }
}

/** Runs a method of the connected device; its failures are errors whose message is the device's text. */
export async function callHardwareDevice<Method extends DeviceMethod>(
  method: Method,
  params?: DeviceParams<Method>,
): Promise<DeviceResult<Method>> {
  const codec = findCodec(method, (params as { chainType?: unknown } | undefined)?.chainType);
  openCalls += 1;
  try {
    const answer = callMethod(device, codec, method, params ?? {});
    return (await untilDisconnected(answer)) as DeviceResult<Method>;
  } finally {
    openCalls -= 1;
  }
}
