/*
 * Runs the device wallet's calls against a fake native bridge and checks both what reaches the
 * device and what the caller gets back. The fake decodes each request with message declarations
 * written here, apart from the app's own, so a wrong field number or type in the app shows up
 * instead of cancelling out on both sides. A test queues its answers as hex first, then makes the
 * call, then compares the result and the recorded `requests`. The later tests cover failures, an
 * absent bridge and the plain Bluetooth operations, for which they put in a bridge of their own.
 */
import protobuf from 'protobufjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { signMessage, signTransaction } from '@/wallet/signer/signingCalls';
import { callHardwareDevice } from './device';
import * as torvi from './torvi';

/**
 * Vitest lifts `vi.mock` above the imports, so what its factory uses has to be made in
 * `vi.hoisted`. It is a holder object rather than a bare value so that a test can swap `bridge`
 * later.
 */
const { native } = vi.hoisted(() => ({ native: { bridge: undefined as object | undefined } }));
// The bridge is read at each call of `nativeModule`, so assigning `native.bridge` inside a test
// takes effect without importing the modules again.
vi.mock('@/native', () => ({ nativeModule: () => native.bridge }));

/** The messages as the device itself declares them. */
const declarations = `
  syntax = "proto3";
  message Any { string type_url = 1; bytes value = 2; }
  message TorviAction { string method = 1; Any param = 2; }
  message ErrorResponse { bool isSuccess = 1; string error = 2; }
  message AddressParam { string chainType = 1; string path = 2; string network = 3; bool isSegWit = 4; }
  message PubKeyParam { string chainType = 1; string path = 2; string network = 3; string isSegWit = 4; }
  message PubKeyResult { string path = 1; string chainType = 2; string pubKey = 3; string derivedMode = 4; }
  message ExternalAddress { string address = 1; string derivedPath = 2; string type = 3; }
  message BitcoinWallet { string path = 1; string chainType = 2; string address = 3; string encXPub = 4;
    ExternalAddress externalAddress = 5; }
  message EosWallet { string chainType = 1; string address = 2; repeated PubKeyInfo publicKeys = 3;
    message PubKeyInfo { string path = 1; string derivedMode = 2; string publicKey = 3; } }
  message SetBleNameReq { string bleName = 1; }
  message CommonResponse { string result = 1; }
  message CheckUpdateRes { string seId = 1; string sn = 2; string status = 3; string sdkMode = 4;
    repeated AvailableAppBean availableAppList = 5; }
  message AvailableAppBean { string appName = 1; string appLogo = 2; string installedVersion = 3;
    string lastUpdated = 4; string latestVersion = 5; string installMode = 6; }
  message SignParam { string chainType = 1; string path = 2; string network = 3; Any input = 4;
    string payment = 5; string receiver = 6; string sender = 7; string fee = 8; }
  message TronMessageInput { string message = 2; bool isHex = 4; bool isTronHeader = 5; }
  message TronTxInput { string rawData = 2; }
  message SubstrateRawTxIn { string rawData = 1; }
  message EthMessageInput { string message = 1; bool isPersonalSign = 2; }
  message Signed { string signature = 1; string txHash = 2; }
  message EosMessageInput { string data = 1; string pubkey = 2; bool isHex = 3; }
  message FilecoinTxInput { string to = 1; string from = 2; uint64 nonce = 3; string value = 4;
    int64 gasLimit = 5; string gasFeeCap = 6; string gasPremium = 7; uint64 method = 8; string params = 9; }
  message FilecoinTxOutput { string cid = 1; FilecoinTxInput message = 2; Signature signature = 3; }
  message Signature { uint32 type = 1; string data = 2; }
`;
/**
 * Without `keepCase`, protobufjs would rename `type_url` to `typeUrl`, and `unpack` would no
 * longer find the type.
 */
const { root } = protobuf.parse(declarations, { keepCase: true });
/**
 * The declarations have no packages, so everything up to the last dot is dropped:
 * "tronapi.TronTxInput" is looked up as "TronTxInput". The package is therefore checked only where
 * a case expects the full name as `message`.
 */
const typeOf = (name: string) => root.lookupType(name.replace(/^.*\./, ''));
/**
 * Fields left out are not written, so the app has to fill in their defaults when it decodes the
 * answer.
 */
const toHex = (name: string, fields: object) =>
  Buffer.from(typeOf(name).encode(typeOf(name).fromObject(fields)).finish()).toString('hex');

type Packed = { type_url: string; value: Uint8Array } | undefined;

/**
 * Turns a packed parameter into a plain object that can be compared, with the type's name under
 * `message`. A nested `input` is packed the same way and is unpacked by recursion.
 */
function unpack(any: Packed): object | undefined {
  if (!any) return undefined;
  // The rest pattern copies own properties only, and a single field that wasn't on the wire is not
  // one of them. An expected `isHex: false` is thus met only if the app really wrote the false.
  const { input, ...fields } = typeOf(any.type_url).decode(any.value) as { input?: Packed };
  // The fields come after the type's name, so a message with a `message` field of its own replaces
  // it: a Tron message shows "hi" there, not its type.
  return { message: any.type_url, ...fields, ...(input && { input: unpack(input) }) };
}

/**
 * One entry for each call of the bridge, in the order of sending.
 */
let requests: object[] = [];
let answers: string[] = [];

// Both lists and the bridge are renewed, since some tests replace the bridge and leave it so.
beforeEach(() => {
  requests = [];
  answers = [];
  native.bridge = {
    callTorviApi: async (hex: string) => {
      // The bridge takes bare lower-case hex: no "0x" and never an empty text.
      expect(hex).toMatch(/^[\da-f]+$/);
      const { method, param } = typeOf('TorviAction').decode(Buffer.from(hex, 'hex')) as unknown as {
        method: string;
        param?: Packed;
      };
      requests.push({ method, param: unpack(param) });
      // Answers are used up in the order in which they were queued; after the last one the device
      // answers with an empty text.
      return answers.shift() ?? '';
    },
  };
});

const path = "m/44'/0'/0'";
const network = 'MAINNET';
const texts = { payment: '1 A', receiver: 'B', sender: 'C', fee: '2 A' };

/**
 * `sent` is matched as a subset, so a case may leave fields out, as the Filecoin one does with
 * `gasLimit`; `result` has to be equal as a whole. Without `answer` the bridge gives its empty
 * text.
 */
interface Case {
  call: () => Promise<unknown>;
  sent: object;
  answer?: [name: string, fields: object];
  result?: unknown;
}

/**
 * Builds the expected signing request. `input` is spread last, so its `message` wins over one in
 * `expected`.
 */
const signs = (chainType: string, input: object, expected: object) => ({
  message: 'common.SignParam',
  chainType,
  path,
  network,
  ...texts,
  input: { ...expected, ...input },
});
const signed = { signature: '0a0b', txHash: 'hash' };

test.each<[string, Case]>([
  [
    'a question without parameters',
    { call: torvi.bindCheck, sent: { method: 'bind_check', param: undefined }, result: '' },
  ],
  [
    'a command with an empty parameter',
    {
      call: torvi.activeDevice,
      sent: { method: 'device_activate', param: { message: 'deviceapi.SetBleNameReq' } },
      answer: ['CommonResponse', { result: 'ok' }],
      result: { result: 'ok' },
    },
  ],
  [
    'the applets',
    {
      call: torvi.checkUpdate,
      sent: { method: 'check_update', param: undefined },
      answer: [
        'CheckUpdateRes',
        { sn: '7', availableAppList: [{ appName: 'ETH', appLogo: 'l', installMode: 'i' }] },
      ],
      result: {
        ...{ seId: '', sn: '7', status: '', sdkMode: '' },
        availableAppList: [
          {
            name: 'ETH',
            logo: 'l',
            installedVersion: '',
            lastUpdated: '',
            latestVersion: '',
            installMode: 'i',
          },
        ],
      },
    },
  ],
  [
    'a Bitcoin account',
    {
      // The text "P2WPKH" travels as a true flag, yet the result carries the text again.
      // `chainType` comes from the answer, not from the request, and `source` is added by the app.
      call: () => torvi.getWallet({ chainType: 'BITCOIN', network, path, segWit: 'P2WPKH' }),
      sent: {
        method: 'get_address',
        param: { message: 'api.AddressParam', chainType: 'BITCOIN', path, network, isSegWit: true },
      },
      answer: ['BitcoinWallet', { path, address: '3a', encXPub: 'x', externalAddress: { address: '3b' } }],
      result: {
        ...{ path, chainType: '', address: '3a', encXPub: 'x', segWit: 'P2WPKH', source: 'TORVI' },
        externalAddress: { address: '3b', derivedPath: '', type: '' },
      },
    },
  ],
  [
    'an EOS account',
    {
      // EOS is asked for public keys instead of an address, and `PubKeyParam` declares `isSegWit`
      // as a string where `AddressParam` has a bool.
      call: () => torvi.getWallet({ chainType: 'EOS', network, path, segWit: 'NONE' }),
      sent: {
        method: 'get_pub_key',
        param: { message: 'api.PubKeyParam', chainType: 'EOS', path, network, isSegWit: '' },
      },
      answer: ['EosWallet', { chainType: 'EOS', publicKeys: [{ path, publicKey: 'EOS8' }] }],
      result: {
        ...{ chainType: 'EOS', address: '', segWit: 'NONE', source: 'TORVI' },
        publicKeys: [{ path, derivedMode: '', publicKey: 'EOS8' }],
      },
    },
  ],
  [
    'a Tron message',
    {
      // A signed message gives the signature alone, without a hash.
      call: () =>
        signMessage({
          ...{ chainType: 'TRON', path, network, ...texts },
          input: { message: 'hi', isHex: false, isTronHeader: true },
        }),
      sent: {
        method: 'sign_message',
        param: signs('TRON', { message: 'hi' }, { isHex: false, isTronHeader: true }),
      },
      answer: ['Signed', { signature: '0a0b' }],
      result: { sign: '0a0b' },
    },
  ],
  [
    'a Tron transaction',
    {
      // The answer has a `txHash`, but for Tron the result's hash is null all the same.
      call: () => signTransaction({ chainType: 'TRON', path, network, ...texts, input: { rawData: '0a' } }),
      sent: {
        method: 'sign_tx',
        param: signs('TRON', {}, { message: 'tronapi.TronTxInput', rawData: '0a' }),
      },
      answer: ['Signed', signed],
      result: { hash: null, sign: '0a0b' },
    },
  ],
  [
    'a Filecoin transaction',
    {
      // Filecoin answers in a form of its own: `cid` becomes the hash, and the whole signature
      // object, not a text, becomes `sign`.
      call: () =>
        signTransaction({
          chainType: 'FILECOIN',
          path,
          network,
          ...texts,
          input: { to: 'f1', gasLimit: 9 },
        }),
      sent: {
        method: 'sign_tx',
        param: signs('FILECOIN', {}, { message: 'filecoinapi.FilecoinTxInput', to: 'f1' }),
      },
      answer: ['FilecoinTxOutput', { cid: 'bafy', signature: { type: 1, data: 'ab' } }],
      result: { hash: 'bafy', sign: { type: 1, data: 'ab' } },
    },
  ],
])('%s travels as the device reads and writes it', async (_name, { call, sent, answer, result }) => {
  answers = answer ? [toHex(...answer)] : [];
  expect(await call()).toEqual(result);
  // Matching against an array also compares its length, so the call must have made exactly one
  // request.
  expect(requests).toMatchObject([sent]);
});

test('a Tezos account comes with its public key', async () => {
  // `getWallet` makes two calls for Tezos, first for the address and then for the key, so the
  // answers have to stand in that order.
  answers = [toHex('PubKeyResult', {}), toHex('PubKeyResult', { pubKey: 'edpk' })];
  const account = await torvi.getWallet({ chainType: 'TEZOS', network, path });
  expect(account.tezosPublicKey?.pubKey).toBe('edpk');
  expect(requests).toMatchObject([{ method: 'get_address' }, { method: 'get_pub_key' }]);
});

// The prefix is added where it is lacking and not doubled where the device has already sent it.
test.each([
  ['0a0b', '0x0a0b'],
  ['0x0a0b', '0x0a0b'],
])('an Ethereum signature %s is handed on as %s', async (signature, sign) => {
  answers = [toHex('Signed', { signature })];
  const request = { chainType: 'ETHEREUM' as const, path, input: { message: 'hi', isPersonalSign: true } };
  expect(await signMessage(request)).toEqual({ sign });
  // The caller's own input must stay as it was, so whatever the signer changes for the device has
  // to go into a copy.
  expect(request.input).toEqual({ message: 'hi', isPersonalSign: true });
});

test('what the device does not do for a chain is never sent', async () => {
  const unsupported = 'torvi_does_not_support_this_method';
  await expect(callHardwareDevice('get_pub_key', { chainType: 'ETHEREUM' })).rejects.toThrow(unsupported);
  await expect(signMessage({ chainType: 'BITCOIN' as never, input: {} })).rejects.toThrow(unsupported);
  // "constructor" is a name that plain objects inherit, so a lookup that didn't ask for own
  // properties would find something and go on.
  await expect(signTransaction({ chainType: 'constructor' as never, input: {} })).rejects.toThrow(
    unsupported,
  );
  // The refusal comes before the bridge is reached, not as an answer from it.
  expect(requests).toEqual([]);
});

// A refusal arrives as an error whose message is the hex of an `ErrorResponse`, and its text is
// passed on. The second message isn't hex, so a general text takes its place and the "0a0b0c" in
// it goes no further.
test.each([
  [
    'a refusal on the device',
    toHex('ErrorResponse', { error: 'torvi_user_not_confirmed' }),
    'torvi_user_not_confirmed',
  ],
  ['a failure of another form', 'failed to send 0a0b0c', 'unexpected_error_occurred'],
])('%s is told by its text', async (_name, message, text) => {
  native.bridge = { callTorviApi: () => Promise.reject(new Error(message)) };
  // A plain string would also match a part of the message; the anchors demand that nothing else
  // stands in it.
  await expect(torvi.getVersion()).rejects.toThrow(new RegExp(`^${text}$`));
});

// Checked for both routes: a request packed as a message and an operation called directly on the
// bridge.
test('an app without the Bluetooth part says so', async () => {
  native.bridge = undefined;
  await expect(torvi.getVersion()).rejects.toThrow('please_update_sdk');
  await expect(torvi.startScan()).rejects.toThrow('please_update_sdk');
});

// Shows what the wrappers fill in or rename: "zh-CN" is cut to "zh", a missing timeout becomes 12
// while a given 3 stays, and `id` turns into `torviAddress`.
test.each([
  [() => torvi.initBluetooth({ locale: 'zh-CN' }), 'initBluetooth', { locale: 'zh' }],
  [() => torvi.startScan(), 'startScan', { timeout: 12 }],
  [() => torvi.stopScan(), 'stopScan', {}],
  [() => torvi.connect({ id: 'a', name: 'T' }), 'connect', { torviAddress: 'a', timeout: 12, name: 'T' }],
  [() => torvi.connect({ id: 'a', timeout: 3 }), 'connect', { torviAddress: 'a', timeout: 3 }],
  [() => torvi.isTorviConnected('a'), 'isTorviConnected', { torviAddress: 'a' }],
  [() => torvi.disconnect('a'), 'disconnect', { torviAddress: 'a' }],
])('%s calls the bridge', async (call, name, options) => {
  const operation = vi.fn(async () => true);
  // The bridge has only the one operation, so a wrapper that called another name would fail.
  native.bridge = { [name]: operation };
  expect(await call()).toBe(true);
  expect(operation).toHaveBeenCalledWith(options);
});
