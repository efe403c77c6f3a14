import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { takeRequestedWork } from '@/store/afterReducer';
import { transactionQueueReducer } from '@/store/slices/transactionQueue';
import type { RootState, StoreDispatch } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import { ALICE, BOB, mainnet, startWalletStore, tron } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { SignParams, TransactionParams } from '@/wallet/signRequest/signParams';
import type { SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { signFlowService } from './signFlowService';
import { TransactionQueueService } from './TransactionQueueService';

const { showAlert, validateSignRequest } = vi.hoisted(() => ({
  showAlert: vi.fn(),
  validateSignRequest: vi.fn(),
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('./validation/validate', () => ({ validateSignRequest }));

const REFUSED = { message: 'Exceed the task queue limit.', code: 1002 };

interface OpenSheet {
  signMode: string;
  signParams: SignParams;
  previewParams: object;
  options: Required<SignFlowOptions>;
  requestId: number;
}

let sheets: OpenSheet[] = [];
let routes = ['Home', 'SignFlowModal'];

/** The queue starts its tasks as the app's own store does: right after the reducer, within the dispatch. */
function startStore() {
  startWalletStore();
  const { getState, dispatch } = storeAccessor;
  let transactionQueue = transactionQueueReducer(undefined, { type: 'START' });
  Object.assign(storeAccessor, {
    getState: () => ({ ...getState(), transactionQueue }) as RootState,
    dispatch: ((action: Parameters<typeof transactionQueueReducer>[1]) => {
      transactionQueue = transactionQueueReducer(transactionQueue, action);
      for (const work of takeRequestedWork()) work();
      return dispatch(action);
    }) as StoreDispatch,
  });
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  dispatch(createWallet({ wallet: { chainType: 'TRON', address: 'T1' }, network: tron }));
}

beforeEach(() => {
  sheets = [];
  routes = ['Home', 'SignFlowModal'];
  let current = 'Home';
  const state = () => ({
    stale: false as const,
    type: 'stack',
    key: 'root',
    index: 0,
    routeNames: routes,
    routes: [{ key: current, name: current }],
  });
  NavigationService.setTopLevelNavigator({
    canGoBack: () => true,
    getRootState: state,
    getCurrentRoute: () => ({ key: current, name: current }),
    dispatch: (action) => {
      const { name, params } = (action as unknown as { payload: { name: string; params: object } }).payload;
      current = name;
      sheets.push((params as { params: OpenSheet }).params);
    },
  });
  showAlert.mockClear();
  validateSignRequest.mockReset();
  startStore();
});
afterEach(() => {
  vi.useRealTimers();
});

const request = (fields: object = {}) => ({ chainType: 'ETHEREUM' as const, to: BOB, ...fields });
const send = (options?: SignFlowOptions, fields?: object) =>
  signFlowService.ethereumSignTransaction(request(fields), { from: ALICE }, options);
const lastSheet = () => sheets.at(-1) as OpenSheet;

test('one request is open at a time, and its end admits the next at once', async () => {
  const first = send();
  expect(lastSheet()).toMatchObject({ signMode: 'onlineTransaction', signParams: { chainId: 1, gas: '0' } });
  await expect(send()).rejects.toEqual(REFUSED);
  expect(sheets).toHaveLength(1);

  lastSheet().options.onSignComplete('signature', request());
  expect(await first).toEqual({ signResult: 'signature', signParams: request() });
  const second = send({ throwError: true });
  lastSheet().options._rejectFn(new Error('no gas'));
  await expect(second).rejects.toThrow('no gas');
  void send();
  expect(sheets.map(({ requestId }) => requestId - (sheets[0]?.requestId ?? 0))).toEqual([0, 1, 2]);
});

test.each([
  [undefined, { value: undefined }],
  [true, { reason: new Error('user_canceled') }],
])('leaving the sheet ends the request once (throwError: %s)', async (throwError, outcome) => {
  const calls: unknown[] = [];
  const onSignComplete = () => calls.push('completed');
  const sending = send({ throwError, onSignComplete, onSignCancel: (...args) => calls.push(args) });
  const { options } = lastSheet();
  options.onSignCancel();
  options.onSignComplete('late signature', request());
  options.onSignCancel();
  expect((await Promise.allSettled([sending]))[0]).toMatchObject(outcome);
  // The caller would have sent what the user has left.
  expect(calls).toEqual([[], []]);
});

test('a signature stands when its sheet closes, and a failing completion does not hold it back', async () => {
  const onSignCancel = vi.fn();
  const onSignComplete = vi.fn(() => {
    throw new Error('not sent');
  });
  const sending = send({ onSignComplete, onSignCancel, throwError: true });
  const { options } = lastSheet();
  expect(() => options.onSignComplete('signature', request(), true)).toThrow('not sent');
  options.onSignCancel();
  expect(await sending).toEqual({ signResult: 'signature', signParams: request() });
  expect(onSignComplete).toHaveBeenCalledWith('signature', request(), true);
  expect(onSignCancel).toHaveBeenCalledOnce();
});

test('a request that can not start is told, or rejects, and opens nothing', async () => {
  validateSignRequest.mockImplementation(() => {
    throw new Error('invalid amount');
  });
  await expect(send({ throwError: true })).rejects.toThrow('invalid amount');
  const sending = send();
  expect(showAlert.mock.lastCall?.[1]).toBe('invalid amount');
  await expect(send()).rejects.toEqual(REFUSED);
  showAlert.mock.lastCall?.[2][0].onPress();
  expect(await sending).toBeUndefined();
  expect(sheets).toEqual([]);

  validateSignRequest.mockReset();
  routes = ['Home'];
  await expect(send({ throwError: true })).rejects.toThrow();
});

test('a request that the next one replaces ends as cancelled and keeps its hands off the queue', async () => {
  const first = send({ throwError: true });
  TransactionQueueService.getInstance().clear();
  // One that never opens leaves the sheet to the request that it shows.
  await expect(send({ throwError: true }, { chainId: 56 })).rejects.toThrow('invalid_chainId');
  expect(await Promise.race([first, 'open'])).toBe('open');
  const second = send();
  await expect(first).rejects.toThrow('user_canceled');
  await expect(send()).rejects.toEqual(REFUSED);
  lastSheet().options.onSignCancel();
  expect(await second).toBeUndefined();
});

test('a transaction is tied to the network that it names', async () => {
  const start = async (entry: keyof typeof signFlowService, signParams: object, from = ALICE) => {
    const sign = signFlowService[entry] as typeof signFlowService.ethereumSignTransaction;
    const sending = sign(
      signParams as TransactionParams<'ETHEREUM'>,
      { from },
      { throwError: true, isCold: from === BOB },
    );
    const failure = sending.then(
      () => '',
      (error: Error) => error.message,
    );
    const sheet = sheets.pop();
    sheet?.options.onSignCancel(new Error('opened'));
    return [await failure, sheet?.signParams.chainId];
  };
  expect(await start('ethereumSignTransaction', request({ chainId: '0x89' }))).toEqual(['opened', 137]);
  expect(await start('ethereumSignTransaction', request({ chainId: 56 }))).toEqual([
    'invalid_chainId',
    undefined,
  ]);
  expect(await start('ethereumSignTransaction', request({ chainId: 56 }), BOB)).toEqual(['opened', 56]);
  expect(await start('tronSignTransaction', { chainType: 'TRON', chainId: '195' }, 'T1')).toEqual([
    'opened',
    '195',
  ]);
  expect(await start('tronSignTransaction', { chainType: 'TRON', chainId: 1 }, 'T1')).toEqual([
    'network_not_match',
    undefined,
  ]);
});

test('messages are signed by the address that they name, cold devices offline', () => {
  const message = { chainType: 'ETHEREUM' as const, address: ALICE, message: 'hello' };
  void signFlowService.ethereumPersonalSign(message, undefined, { isCold: true });
  expect(lastSheet()).toMatchObject({ signMode: 'offlinePersonalSign', previewParams: { from: ALICE } });
  lastSheet().options.onSignCancel();
});

test('hide closes the open sheet and resolves when it is gone', async () => {
  vi.useFakeTimers();
  const close = vi.fn();
  eventBus.once('SignFlow/hide', close);
  const hidden = vi.fn();
  void signFlowService.hide().then(hidden);
  expect(close).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(799);
  expect([close.mock.calls.length, hidden.mock.calls.length]).toEqual([1, 0]);
  await vi.advanceTimersByTimeAsync(1);
  expect(hidden).toHaveBeenCalledOnce();
});
