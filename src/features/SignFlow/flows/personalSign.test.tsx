import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { recoverAddress, verifyMessage, Wallet } from 'ethers';
import { Text } from 'react-native';
import { Provider } from 'react-redux';
import type { Store } from 'redux';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { runUserCase } from '@/app/links/userCases';
import { Scheme } from '@/base/codes/scheme';
import { eventBus } from '@/base/eventBus';
import { readQRCode } from '@/features/Common/testQRCode';
import type { PreviewProps, SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { SignFlow } from '@/features/SignFlow/SignFlow';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { typedDataHash } from '@/native/keyStore/chains/typedData';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import { analytics } from '@/services/analytics/analytics';
import { addressApi } from '@/services/api/address';
import type { WalletRecord } from '@/store/models/types';
import { storeAccessor } from '@/store/storeAccessor';
import { ALICE, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { olderKeyStore } from '@/wallet/signer/signingCalls';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { SignedAddColdWalletOffline } from './SignedAddColdWalletOffline';

const { app, showAlert, NavigationService } = vi.hoisted(() => {
  const app = { sheet: undefined as SignFlowRequest | undefined, scanned: '' };
  return {
    app,
    showAlert: vi.fn(),
    NavigationService: {
      navigate: vi.fn(),
      navigateWithoutThrottle: ({ passProps }: { passProps: SignFlowRequest }) => {
        app.sheet = passProps;
      },
      getCurrentScreenName: () => 'SignFlow',
      pop: () => {},
      popToTop: vi.fn(),
    },
  };
});
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/ui/navigation/toScanner', () => ({
  toScanner: ({ scanCallback }: { scanCallback: (text: string) => void }) => scanCallback(app.scanned),
}));
vi.mock('@/native', () => import('@/native/keyStore/testNative'));
vi.mock('@/wallet/signRequest/TransactionQueueService', () => ({
  TransactionQueueService: { getInstance: () => ({ execTask: (task: () => unknown) => task() }) },
}));
vi.mock('@/features/SignFlow/previews/previewRegistry', () => ({
  previewRegistry: {
    PreviewPersonalSign: ({ message, confirmText, handleConfirm }: PreviewProps) => (
      <Text onPress={handleConfirm}>{`${confirmText} ${message}`}</Text>
    ),
  },
}));

let address = '';
let fileId = '';

beforeAll(async () => {
  const secret = { mnemonic: PHRASE, password: PASSWORD };
  const labels = { name: 'me', passwordHint: '', source: 'RECOVERED_IDENTITY' };
  const network = { network: 'MAINNET', segWit: 'P2WPKH' };
  const { identifier } = await legacyKeyStore.recoverIdentity({ ...labels, ...secret, ...network });
  const request = { chainTypes: ['ETHEREUM'], identifier, password: PASSWORD };
  const [wallet] = await legacyKeyStore.deriveWalletsFromIdentity(request);
  address = wallet?.address ?? '';
  fileId = wallet?.id ?? '';
});
beforeEach(() => vi.clearAllMocks());

/** Takes another phone in hand, which knows the address from that source. */
function startPhone(source: string): void {
  cleanup();
  startWalletStore();
  const wallet = { chainType: 'ETHEREUM', address, fileId, source } as const;
  storeAccessor.dispatch(createWallet({ wallet, network: mainnet }));
}

function showSheet(): void {
  const { getState, dispatch } = storeAccessor;
  const store = { getState, dispatch, subscribe: () => () => {} } as unknown as Store;
  render(
    <Provider store={store}>
      <SignFlow {...app.sheet} />
    </Provider>,
  );
}

const press = (text: string) => act(async () => fireEvent.click(screen.getByText(text)));
const touch = (element: HTMLElement) => act(async () => fireEvent.click(element));

const HASH = `0x${'1f'.repeat(32)}`;

test.each<[string, string, { message: string; isHex?: boolean }, (message: string, sign: string) => string]>([
  ['a message', 'personal_sign', { message: 'pay & forget? ü' }, verifyMessage],
  ['typed data', 'eth_signTypedData_v4', { message: HASH, isHex: true }, recoverAddress],
])('a watch wallet has %s signed by a cold device', async (_name, signMethod, fields, recover) => {
  const ask = () => {
    startPhone('WATCHING');
    const options = { previewType: 'PreviewPersonalSign', signMethod };
    const answer = signFlowService.ethereumPersonalSign(
      { chainType: 'ETHEREUM', address, ...fields },
      {},
      options,
    );
    showSheet();
    return answer;
  };
  void ask();
  await press(`confirm ${fields.message}`);
  const request = readQRCode();
  expect(request).toContain(`ethereum:sign-personal-${address}?`);

  startPhone('RECOVERED_IDENTITY');
  const signing = runUserCase(new Scheme(request), undefined, {} as WalletRecord, mainnet);
  showSheet();
  await press(`personal_sign ${fields.message}`);
  fireEvent.change(screen.getByTestId('transferPassword'), { target: { value: PASSWORD } });
  expect(screen.getByTestId('transferConfirmPassword').textContent).toBe('signature');
  await touch(screen.getByTestId('transferConfirmPassword'));
  await screen.findByText('scan_offline_code_or_import_signature');
  app.scanned = readQRCode();
  const closing = new Promise<void>((resolve) => eventBus.once('SignFlow/hide', resolve));
  await press('done');
  await closing;
  expect(await signing).toEqual({ signResult: undefined, signParams: undefined });

  const answer = ask();
  await press(`confirm ${fields.message}`);
  await press('next');
  await touch(screen.getByLabelText('scan'));
  await touch(screen.getByTestId('onlineQRReaderButton'));
  expect(await answer).toMatchObject({ signResult: { sign: app.scanned } });
  expect(recover(fields.message, `0x${app.scanned.replace(/^0x/, '')}`)).toBe(address);
});

test('a permit that somebody asks for shows only once its spender has been looked up', async () => {
  startPhone('RECOVERED_IDENTITY');
  vi.spyOn(analytics, 'track').mockReturnValue();
  vi.spyOn(addressApi, 'whitelistCheck').mockResolvedValue([]);
  vi.spyOn(addressApi, 'getInfo').mockResolvedValue([{ type: 'warning' }]);
  const typedData = {
    types: { EIP712Domain: [], Permit: [{ name: 'spender', type: 'address' }] },
    primaryType: 'Permit',
    domain: {},
    message: { spender: ALICE },
  };
  const message = `0x${Buffer.from(typedDataHash(JSON.stringify(typedData))).toString('hex')}`;
  void signFlowService.ethereumPersonalSign(
    { chainType: 'ETHEREUM', address, message, isHex: true },
    { typedData },
    { previewType: 'PreviewPersonalSign', signMethod: 'eth_signTypedData_v4', asker: { host: '' } },
  );
  showSheet();
  await screen.findByText(ALICE);
  expect(screen.queryByText(`confirm ${message}`)).toBeNull();
  await press('confirm');
  expect(screen.getByText(`confirm ${message}`)).toBeTruthy();
});

test.each([
  ['WATCHING', 'cannot_sign_with_watching_wallet'],
  ['TORVI', 'not_support_torvi_yet'],
])('a cold device without the keys (%s) asks for no password', async (source, text) => {
  startPhone(source);
  void runUserCase(
    new Scheme(`ethereum:sign-personal-${address}?message=hi`),
    undefined,
    {} as WalletRecord,
    mainnet,
  );
  showSheet();
  await press('personal_sign hi');
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, text);
  expect(screen.queryByTestId('transferPassword')).toBeNull();
});

test.each(['hello', '{"types":{},"message":{}}'])(
  'a cold device refuses typed data that are none: %s',
  async (message) => {
    startPhone('RECOVERED_IDENTITY');
    const scheme = `ethereum:sign-personal-${address}?signMethod=eth_signTypedData_v4&message=`;
    const request = new Scheme(scheme + encodeURIComponent(message));
    void runUserCase(request, undefined, {} as WalletRecord, mainnet);
    showSheet();
    expect(await screen.findByText('invalid_tx')).toBeTruthy();
    expect(screen.queryByText(/^personal_sign/)).toBeNull();
  },
);

const DATA = '[{"name":"data","type":"string","value":"a1b2c3d4e5"}]';
const openProof = (fields: object = {}) =>
  render(<SignedAddColdWalletOffline chainType="ETHEREUM" address={address} dataString={DATA} {...fields} />);

test.each<[string, string, object, string]>([
  ['another address', 'RECOVERED_IDENTITY', { address: ALICE }, 'address_wallet_unmatch'],
  ['a hardware wallet', 'TORVI', {}, 'not_support_torvi_yet'],
  ['unreadable data', 'RECOVERED_IDENTITY', { dataString: '{' }, 'invalid_data'],
  [
    'what is worth money on zkSync',
    'RECOVERED_IDENTITY',
    { dataString: '[{"value":"Access zkSync account.\\n\\nOnly sign this message"}]' },
    'invalid_data',
  ],
])('no proof is signed for %s', async (_name, source, fields, text) => {
  startPhone(source);
  app.sheet = undefined;
  openProof(fields);
  await press('next');
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, text);
  expect(app.sheet).toBeUndefined();
});

test.each([
  [true, 'scan_qrcode_with_watch_wallet_to_sign'],
  [false, 'scan_offline_code_or_import_signature'],
])(
  'the proof is shown, signed on a sheet and left for the first screen (new wallet: %s)',
  async (isAddWatch, content) => {
    startPhone('RECOVERED_IDENTITY');
    openProof({ isAddWatch });
    expect(screen.getByText('a1b2c3d4e5')).toBeTruthy();
    await press('next');
    expect(app.sheet).toMatchObject({
      signMode: 'offlineSignAddColdWallet',
      signParams: { chainType: 'ETHEREUM', address, typedData: JSON.parse(DATA), isHex: false },
      options: { i18Text: { offlineQRCode: { title: 'personal_sign', content } } },
    });
    app.sheet?.options.onSignComplete?.({}, { chainType: 'ETHEREUM' });
    await waitFor(() => expect(NavigationService.popToTop).toHaveBeenCalledOnce());
  },
);

test('only a signature by the keys of the address proves that it can be watched', async () => {
  startPhone('RECOVERED_IDENTITY');
  const proof = { data: 'a1b2c3d4e5', isHex: false, password: PASSWORD };
  const own = await olderKeyStore.sign({ ...proof, id: fileId });
  startWalletStore();
  const onSignComplete = vi.fn();
  void signFlowService.ethereumSignAddColdWallet(
    { chainType: 'ETHEREUM', address: address.toLowerCase(), typedData: JSON.parse(DATA) },
    { isAddWatch: 1 },
    { onSignComplete },
  );
  showSheet();
  const { params, targetAddress } = new Scheme(readQRCode());
  expect(targetAddress).toBe(address);
  expect(params).toEqual({ data: DATA, isAddWatch: '1', minVersion: '2.9.8' });

  await press('next');
  const answer = async (text: string) => {
    app.scanned = text;
    await touch(screen.getByLabelText('scan'));
    await touch(screen.getByTestId('onlineQRReaderButton'));
  };
  await answer(await Wallet.createRandom().signMessage(proof.data));
  await waitFor(() => expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'signature_not_match_watch'));
  expect(onSignComplete).not.toHaveBeenCalled();
  await answer(own);
  await waitFor(() => expect(onSignComplete.mock.lastCall?.[0]).toEqual({ sign: own }));
});
