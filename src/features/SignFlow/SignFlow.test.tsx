/*
 * Runs the signing sheet from request to answer: each test asks signFlowService for a personal
 * signature, works the drawn sheet and checks the promise and the callbacks. The key store, the
 * device call, the alert and the flow registry are replaced, while navigation and the sheet's own
 * code are real. One wallet is derived for the whole run, but the store and the mounted app are
 * built anew before each test. That setup has an order: store, wallet record, rendering, then
 * handing the navigator to NavigationService. Tests change the signing road by changing the
 * wallet's source or its enableDK.
 */
import {
  NavigationContainer,
  type NavigationContainerRef,
  type ParamListBase,
} from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { verifyMessage } from 'ethers';
import { Text } from 'react-native';
import { Provider } from 'react-redux';
import type { Store } from 'redux';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { hardWalletService } from '@/features/HardWallet/hardWalletService';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import { takeRequestedWork } from '@/store/afterReducer';
import { genWalletId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import { transactionQueueReducer } from '@/store/slices/transactionQueue';
import type { RootState, StoreDispatch } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import { mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet, updateWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { sealMessage } from '@/wallet/signer/seal';
import { getSignMessage } from '@/wallet/signer/signParameters';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { MessageParams } from '@/wallet/signRequest/signParams';
import type { SignFlowOptions, SignResult } from '@/wallet/signRequest/signRequest';
import { TransactionQueueService } from '@/wallet/signRequest/TransactionQueueService';
import type { SignFlowProps } from './flowTypes';
import { SignFlow } from './SignFlow';
import { SignFlowBase, useSignFlow } from './SignFlowBase';
import { toTask } from './steps/useSigner';
import { useSigning } from './steps/useSigning';

/**
 * Mock factories are lifted above the imports, so what they read has to be hoisted with them.
 */
const { showAlert, keyStore, device } = vi.hoisted(() => ({
  showAlert:
    vi.fn<(title: string | null, text: string, buttons?: { text: string; onPress?: () => void }[]) => void>(),
  keyStore: { hold: undefined as Promise<void> | undefined },
  device: { signMessage: vi.fn<() => Promise<unknown>>() },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
// Spread last, device replaces signMessage while the other signing calls of the real module stay.
vi.mock('@/wallet/signer/signingCalls', async (load) => ({ ...(await load<object>()), ...device }));
vi.mock('@/native', async () => {
  // Imported inside the factory, since the file's own imports aren't ready when a lifted factory
  // runs.
  const { testKeyStore } = await import('@/native/keyStore/testKeyStore');
  const { KpxAPI, WalletAPI } = testKeyStore();
  const slow = {
    ...WalletAPI,
    personalSign: async (request: Parameters<typeof WalletAPI.personalSign>[0]) => {
      // Read at each call: undefined lets the signature go straight on, while a promise set by a
      // test keeps it waiting until that test resolves it.
      await keyStore.hold;
      return WalletAPI.personalSign(request);
    },
  };
  return { nativeModule: (name: string) => (name === 'KpxAPI' ? KpxAPI : slow) };
});

/** The shortest flow with every road of the online ones. */
function MessageFlow({ request }: SignFlowProps<MessageParams>) {
  const flow = useSignFlow(request, ['preview', 'password', 'onlineQRCode', 'onlineQRReader']);
  const { message } = request.signParams;
  const signing = useSigning(flow, {
    getTask: () => {
      // Without a message to sign the `&&` below hands back the empty value, so no task is made.
      const asked = getSignMessage(request.signParams, {}, flow.wallet?.fileId);
      return asked && toTask(sealMessage(asked));
    },
    // Reads the module's address when it is called, by which time beforeAll has filled it.
    getOnlineUrlScheme: () => `ethereum:sign-personal-${address}`,
  });
  // While loading, the label gets three dots. A search for the exact text "confirm" then finds
  // nothing, so a test can't press a busy button by mistake.
  const { handleConfirm, handleCancel, confirmText, loading } = signing.getPreviewProps('confirm');
  return (
    <SignFlowBase
      flow={flow}
      steps={{
        preview: () => (
          <>
            <Text>{String(message)}</Text>
            <Text onPress={handleConfirm}>{loading ? `${confirmText}...` : confirmText}</Text>
            <Text onPress={handleCancel}>leave</Text>
          </>
        ),
        password: signing.renderPassword,
        onlineQRCode: signing.renderOnlineQRCode,
        onlineQRReader: signing.renderOnlineQRReader,
      }}
    />
  );
}
// Holds a single mode on purpose of the last test: a request of another mode finds no entry here
// and falls through to the unavailable flow.
vi.mock('./flows/flowRegistry', () => ({
  flowRegistry: { onlinePersonalSign: (props: SignFlowProps<MessageParams>) => <MessageFlow {...props} /> },
}));

const Root = createStackNavigator();
const Sheets = createStackNavigator();
const Home = () => <Text>home</Text>;
const Scanner = () => <Text>scanner</Text>;
/**
 * Scanner sits in the same nested stack as the sheet, so removing the SignFlowModal route from the
 * root takes both away.
 */
const SignFlowModal = () => (
  <Sheets.Navigator screenOptions={{ animation: 'none' }}>
    <Sheets.Screen name="SignFlow" component={SignFlow} />
    <Sheets.Screen name="Scanner" component={Scanner} />
  </Sheets.Navigator>
);

let address = '';
let fileId = '';

// Runs once for all tests, so the identity and its keys outlive each of them; only the store is
// made anew. A test that caches a derived key therefore has to delete it itself.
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

/** The slices that the sheet needs, with the queue started after its reducer as in the app. */
function startStore(): Store {
  startWalletStore();
  // Taken out before Object.assign below overwrites them on the same object. Reading them from
  // storeAccessor later would make the new dispatch call itself without end.
  const { getState, dispatch } = storeAccessor;
  const listeners = new Set<() => void>();
  // An undefined state and an action that the reducer doesn't know give its initial state.
  let transactionQueue = transactionQueueReducer(undefined, { type: 'START' });
  const store = {
    // `state` is declared further down, which works because update() fills it before the store is
    // handed to anyone.
    getState: () => state,
    dispatch: ((action: Parameters<typeof transactionQueueReducer>[1]) => {
      // The order matters: both reducers run, update() joins their results, and the requested work
      // starts only then, so it reads a state that already holds this action. Listeners come last
      // and see what that work has changed as well.
      transactionQueue = transactionQueueReducer(transactionQueue, action);
      const answer = dispatch(action);
      update();
      for (const work of takeRequestedWork()) work();
      for (const listener of listeners) listener();
      return answer;
    }) as StoreDispatch,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  let state: RootState;
  const update = () => {
    // A new object for each action, but the same one between actions, which is what subscribers
    // compare to see whether something has changed.
    state = { ...getState(), transactionQueue, device: {} } as RootState;
  };
  update();
  // Code that reads storeAccessor and components below the Provider now share one state.
  Object.assign(storeAccessor, store);
  return store as unknown as Store;
}

const setWallet = (fields: Partial<WalletRecord>) =>
  act(() => void storeAccessor.dispatch(updateWallet({ id: genWalletId('ETHEREUM', address), ...fields })));

beforeEach(() => {
  // Several tests count calls or read the last one, so calls of an earlier test must not remain.
  vi.clearAllMocks();
  keyStore.hold = undefined;
  const store = startStore();
  const wallet = { chainType: 'ETHEREUM', address, fileId, source: 'RECOVERED_IDENTITY' } as const;
  // Has to precede any request, because the sheet looks up its sender in the store by chain and
  // address.
  storeAccessor.dispatch(createWallet({ wallet, network: mainnet }));
  const container = { current: null as NavigationContainerRef<ParamListBase> | null };
  render(
    <Provider store={store}>
      <NavigationContainer
        ref={(value) => {
          container.current = value;
        }}
      >
        <Root.Navigator screenOptions={{ animation: 'none', headerShown: false }}>
          <Root.Screen name="Home" component={Home} />
          <Root.Screen name="SignFlowModal" component={SignFlowModal} />
        </Root.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  // render has already committed here, so the ref holds the container.
  NavigationService.setTopLevelNavigator(container.current);
});

const open = (message: string, options: SignFlowOptions = {}) => {
  let answer: ReturnType<typeof signFlowService.ethereumPersonalSign> | undefined;
  act(() => {
    // act runs its callback at once, so the promise is assigned before open returns it. It is
    // handed out pending, and the test decides when to await it.
    answer = signFlowService.ethereumPersonalSign(
      { chainType: 'ETHEREUM', address, message },
      undefined,
      options,
    );
  });
  return answer as NonNullable<typeof answer>;
};
/** Nothing is drawn within `act`, so the button has to be there before. */
async function press(text: string): Promise<void> {
  const button = await screen.findByText(text);
  // The async form of act also lets the promises that the click starts go on before the test
  // continues.
  await act(async () => void fireEvent.click(button));
}
const typePassword = async (password: string) => {
  // Waits for the field, as the password step may not be drawn yet; the confirm button comes with
  // it and can be read directly.
  fireEvent.change(await screen.findByTestId('transferPassword'), { target: { value: password } });
  await act(async () => fireEvent.click(screen.getByTestId('transferConfirmPassword')));
};
const hide = () => act(() => signFlowService.hide());
const isOpen = () => screen.queryByTestId('signSheet') !== null;

test('a wrong password is told in its step; the right one signs, and nothing keeps it', async () => {
  const onSignComplete = vi.fn();
  const answer = open('hello', { onSignComplete });
  await press('confirm');
  await typePassword('wrong');
  // The wrong password leaves the request pending: the same sheet takes a second try, and `answer`
  // settles with that one.
  expect(await screen.findByText('password_incorrect')).toBeTruthy();
  expect(onSignComplete).not.toHaveBeenCalled();

  await typePassword(PASSWORD);
  const { signResult, signParams } = (await answer) as SignResult;
  const { sign } = signResult as { sign: string };
  // The prefix is removed if present and then put back, so "ab" and "0xab" both become "0xab".
  // verifyMessage recovers the signer from text and signature, which equals the address only if
  // this key signed exactly "hello".
  expect(verifyMessage('hello', `0x${sign.replace(/^0x/, '')}`)).toBe(address);
  expect(signParams).toMatchObject({ from: address, rawSignParams: { data: 'hello' } });
  // Searches everything that was passed to the callback, at whatever depth, for the password.
  expect(JSON.stringify(onSignComplete.mock.calls)).not.toContain(PASSWORD);
  // The sheet is still open after signing, so its field can be checked; it is emptied a little
  // later than the promise settles.
  await waitFor(() => expect(screen.getByTestId('transferPassword')).toHaveProperty('value', ''));
  await hide();
  expect(isOpen()).toBe(false);
});

test.each([
  ['its cancel control', () => press('leave')],
  ['the back key', async () => void fireEvent.keyDown(document, { key: 'Escape' })],
  ['another way out of its route', async () => act(() => NavigationService.popStack())],
])('leaving the sheet by %s ends the request once', async (_way, leave) => {
  const onSignCancel = vi.fn();
  const answer = open('hello', { throwError: true, onSignCancel });
  // The handler is attached before leaving, so the rejection that throwError asks for is never
  // left unhandled.
  const outcome = answer.catch((error: Error) => error.message);
  await screen.findByText('hello');
  await leave();
  expect(await outcome).toBe('user_canceled');
  // The sheet reports its cancel after the mask has faded, 150 ms later, so it doesn't vanish at
  // once.
  await waitFor(() => expect(isOpen()).toBe(false));
  // Closing the sheet and losing its route can both end the request, but the caller must hear of
  // it once.
  expect(onSignCancel).toHaveBeenCalledOnce();
  expect(screen.getByText('home')).toBeTruthy();
});

test.each([
  ['the user has left', () => void eventBus.emit('SignFlow/hide')],
  ['the user has gone back', () => void fireEvent.keyDown(document, { key: 'Escape' })],
])('a signature that comes after %s is used by no one', async (_name, withdraw) => {
  let release = () => {};
  // Keeps the key store waiting at personalSign, so the user can withdraw while the signature is
  // under way.
  keyStore.hold = new Promise((resolve) => {
    release = resolve;
  });
  const onSignComplete = vi.fn();
  const answer = open('pay', { onSignComplete });
  await press('confirm');
  await typePassword(PASSWORD);
  // The hide event closes the sheet, whereas Escape in the password step merely returns to the
  // preview. Either way the running signature has lost its purpose.
  act(withdraw);
  // Only now does the key store answer, after the withdrawal.
  await act(async () => release());
  await hide();
  // Without throwError an ended request resolves to undefined instead of rejecting.
  expect(await answer).toBeUndefined();
  expect(onSignComplete).not.toHaveBeenCalled();
});

test('a completion that fails after the user has left is told all the same', async () => {
  let fail = (_error: Error) => {};
  const onSignComplete = () =>
    new Promise((_, reject) => {
      // Hands the reject function out, so the test chooses the moment of failure.
      fail = reject;
    });
  const answer = open('pay', { onSignComplete });
  await press('confirm');
  await typePassword(PASSWORD);
  // Settles although the completion is still pending: the answer doesn't wait for what the caller
  // does with the signature.
  await answer;
  await hide();
  await act(async () => fail(new Error('not sent')));
  await waitFor(() => expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'not sent'));
});

test('a request that arrives in the open sheet begins from nothing', async () => {
  const first = open('one');
  await press('confirm');
  await screen.findByTestId('transferPassword');
  // The app empties the queue whenever it comes back to the foreground.
  act(() => TransactionQueueService.getInstance().clear());
  const second = open('two');
  // The first request ends without a result when the second takes its place.
  expect(await first).toBeUndefined();
  expect(screen.getByText('two')).toBeTruthy();
  // The first request had reached the password step; the second starts at its preview, as a new
  // request id mounts a new sheet.
  expect(screen.queryByTestId('transferPassword')).toBeNull();
  await press('leave');
  expect(await second).toBeUndefined();
});

test('biometric signing needs no password, and falls back to it when the key is gone', async () => {
  // With the derived key cached and enableDK set, pressing confirm is enough and no password is
  // typed.
  await legacyKeyStore.cacheDerivedKey({ id: fileId, password: PASSWORD });
  setWallet({ enableDK: true });
  const answer = open('hello');
  await press('confirm');
  expect((await answer)?.signResult).toHaveProperty('sign');
  await hide();

  // The record still says enableDK, but the key is gone, so the next signature must fail and fall
  // back.
  await legacyKeyStore.deleteDerivedKey(fileId);
  void open('again');
  await press('confirm');
  await waitFor(() => expect(showAlert).toHaveBeenCalled());
  // The failure also switches the wallet's own setting off, so later requests start with the
  // password.
  expect(selectWalletById(genWalletId('ETHEREUM', address))?.enableDK).toBe(false);
  // Presses the last button of the alert, which leads on to the password step.
  act(() => showAlert.mock.lastCall?.[2]?.at(-1)?.onPress?.());
  expect(await screen.findByTestId('transferPassword')).toBeTruthy();
  await hide();
});

test('a watch wallet shows its request to a cold device', async () => {
  // enableDK is set as well, to show that the source decides: even so the request goes to the QR
  // code.
  setWallet({ source: 'WATCHING', enableDK: true });
  const answer = open('hello');
  await press('confirm');
  expect(await screen.findByRole('img', { name: 'qrcode' })).toBeTruthy();
  await press('next');
  expect(screen.getByTestId('onlineQRReaderButton').getAttribute('aria-disabled')).toBe('true');
  // The sheet takes along what it has opened above itself.
  act(() => NavigationService.navigateWithoutThrottle({ screen: 'Scanner' }));
  expect(await screen.findByText('scanner')).toBeTruthy();
  await hide();
  expect(screen.queryByText('scanner')).toBeNull();
  expect(isOpen()).toBe(false);
  expect(await answer).toBeUndefined();
});

test('a hardware wallet signs itself; what it answers after the user has left is dropped', async () => {
  setWallet({ source: 'TORVI', enableDK: false });
  vi.spyOn(hardWalletService, 'connectWithCheck').mockResolvedValue(true);
  // Answers one call; the second request below sets its own answer.
  device.signMessage.mockResolvedValueOnce({ sign: '0xaa' });
  const onSignComplete = vi.fn();
  const signed = open('one', { onSignComplete });
  // The flow asked for the label "confirm", but for this source useSigning puts its own in place.
  await press('sign_by_torvi');
  expect((await signed)?.signResult).toMatchObject({ sign: '0xaa' });
  expect(onSignComplete).toHaveBeenCalledWith({ sign: '0xaa' }, expect.anything(), true);
  await hide();

  let refuse = (_error: Error) => {};
  device.signMessage.mockReturnValueOnce(
    new Promise((_, reject) => {
      refuse = reject;
    }),
  );
  const left = open('two', { onSignComplete });
  await press('sign_by_torvi');
  // While the device is busy, leaving raises a question instead of closing. The sheet stays open
  // until the alert's last button is pressed.
  await press('leave');
  expect(showAlert.mock.lastCall?.[0]).toBe('exit_the_signature');
  expect(isOpen()).toBe(true);
  act(() => showAlert.mock.lastCall?.[2]?.at(-1)?.onPress?.());
  expect(await left).toBeUndefined();

  const next = open('three');
  // The device refuses the second request while the third is already on show.
  await act(async () => refuse(new Error('torvi_user_not_confirmed')));
  // Longer than the 150 ms that a closing sheet takes to report its cancel, so a third request
  // ended by mistake would be gone by the next check.
  await act(() => new Promise((resolve) => setTimeout(resolve, 300)));
  expect(screen.getByText('three')).toBeTruthy();
  await press('leave');
  await next;
  // The one call belongs to the first request; the second was given the same callback and never
  // reached it.
  expect(onSignComplete).toHaveBeenCalledOnce();
});

test('a request of a mode without a flow is told to be unavailable', async () => {
  // isCold leads to a mode that the mocked registry doesn't hold.
  const answer = open('hello', { isCold: true });
  expect(await screen.findByText('current_version_is_not_available')).toBeTruthy();
  await act(async () => fireEvent.click(screen.getByLabelText('close')));
  expect(await answer).toBeUndefined();
});
