import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { APP_HOST_CONFIG, buildEnvConfig } from '@/base/buildConfig';
import { eventBus } from '@/base/eventBus';
import { DOMAINS } from '@/platform/gateway';
import type { ApiError } from '@/services/http/apiError';
import { authFailedHandle, autoAuthByPassword } from '@/services/login/login';
import { PeriodicTask } from '@/services/tasks/tasks';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import { notePrompt } from '@/ui/dialog/openPrompt';
import { get, jsonrpc, post, sendRequest } from './client';
import { getQuandrelRestfulHostV5, getRailsHost } from './hosts';
import { isOwnBackend } from './ownHosts';
import { setRelogin } from './relogin';
import { type Answer, type Received, startServer } from './testServer';

interface Prompt {
  onConfirm(password: string): void;
  onCancel(): void;
}

const app = vi.hoisted(() => ({
  token: null as string | null,
  tokenTime: null as number | null,
  isOffline: false,
  identifier: 'identity-1',
  screen: 'Assets' as string | null,
  delayedTasks: [] as (() => void)[],
  prompts: [] as Prompt[],
  alerts: [] as { message: string; buttons?: { onPress?: () => void }[] }[],
}));

vi.mock('@/store/localData/globalSelectors', () => ({
  selectEnv: () => 'DEVELOPMENT',
  selectIsOffline: () => app.isOffline,
  selectDiffTime: () => 600,
}));
vi.mock('@/store/deviceSelectors', () => ({
  selectAuthToken: () => app.token,
  selectAuthTokenTimestamp: () => app.tokenTime,
  selectLocale: () => 'en-US',
  selectCurrency: () => 'USD',
}));
vi.mock('@/store/deviceActions', () => ({
  updateAuthToken: (token: string) => ({ type: 'token', token }),
  updateAuthTokenTimestamp: (time: number) => ({ type: 'time', time }),
}));
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectIdentity: () => ({ identifier: app.identifier }),
}));
vi.mock('@/native', () => ({
  nativeModule: () => ({
    async signAuthenticationMessage({ password }: { password: string }) {
      // Long enough for other calls to be refused meanwhile.
      await new Promise((resolve) => setTimeout(resolve, 50));
      if (password !== 'right') throw new Error('password_incorrect');
      return 'signature';
    },
  }),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    getCurrentScreenName: () => app.screen,
    addDelayTask: (task: () => void) => app.delayedTasks.push(task),
  },
}));
vi.mock('@/ui/toast/Toast', () => ({ Toast: { hide: async () => {} } }));
vi.mock('@/ui/dialog/showPrompt', () => ({ showPrompt: (prompt: Prompt) => app.prompts.push(prompt) }));
vi.mock('@/base/errorReporter', () => ({
  addBreadcrumb: () => {},
  addQuandrelBreadcrumb: () => {},
  captureQuandrelException: () => {},
}));
vi.mock('@/native/nativeModules', () => ({ tokenWidget: { refreshGasWidget: async () => {} } }));
vi.mock('@/ui/dialog/showAlert', () => ({
  showAlert: (_title: string, message: string, buttons?: []) => app.alerts.push({ message, buttons }),
}));
vi.mock('@/platform/gateway', async (load) => ({
  ...(await load<object>()),
  getEndpoint: async () => ({ purge: (url: string) => url.replace('127.0.0.1', 'localhost') }),
}));

type Server = Awaited<ReturnType<typeof startServer>>;

let own: Server;
let foreign: Server;
let answer: (request: Received) => Answer;

const ok = { body: { result: 'done' } };

beforeAll(async () => {
  setRelogin(authFailedHandle);
  own = await startServer((request) => answer(request));
  foreign = await startServer((request) => answer(request));
  Object.assign(APP_HOST_CONFIG.DEVELOPMENT, buildEnvConfig(own.url));
  storeAccessor.getState = () => ({ quandrel: { apiConfig: {} } }) as RootState;
  storeAccessor.dispatch = ((action: { token?: string; time?: number }) => {
    app.token = action.token ?? app.token;
    app.tokenTime = action.time ?? app.tokenTime;
  }) as typeof storeAccessor.dispatch;
});

afterAll(() => Promise.all([own.stop(), foreign.stop()]));

beforeEach(() => {
  Object.assign(app, { token: 'old', tokenTime: null, isOffline: false, identifier: 'identity-1' });
  app.prompts.length = 0;
  app.alerts.length = 0;
  own.received.length = 0;
  foreign.received.length = 0;
  answer = () => ok;
});

afterEach(() => PeriodicTask.removeAll());

describe('headers', () => {
  const calls = {
    get: (url: string) => get(url, { page: 1 }),
    post: (url: string) => post(url, { page: 1 }),
    jsonrpc: (url: string) => jsonrpc.get(url, 'a.method', []),
  };

  it.each(Object.entries(calls))(
    '%s shows the token and ids to the own backend alone',
    async (_name, call) => {
      await call(`${getRailsHost()}/path`);
      await call(`${foreign.url}/path`);
      expect(own.received[0]?.headers).toMatchObject({
        authorization: 'Token old',
        'x-identifier': 'identity-1',
        'x-locale': 'en-US',
        'x-currency': 'USD',
        'x-device-token': expect.any(String),
      });
      const names = Object.keys(foreign.received[0]?.headers ?? {});
      expect(names.filter((name) => name.startsWith('x-') || name === 'authorization')).toEqual([]);
    },
  );

  it('counts hosts that the gateway put in place of the own ones as own', async () => {
    const moved = (url: string) => url.replace('127.0.0.1', 'localhost');
    await get(moved(own.url));
    await get(moved(foreign.url));
    expect(own.received[0]?.headers).toHaveProperty('authorization');
    expect(foreign.received[0]?.headers).not.toHaveProperty('authorization');
  });

  it('counts no host as own that remote configuration names', async () => {
    const { getState } = storeAccessor;
    onTestFinished(() => {
      storeAccessor.getState = getState;
    });
    storeAccessor.getState = () => ({ quandrel: { apiConfig: { restful: foreign.url } } }) as RootState;
    await get(getQuandrelRestfulHostV5());
    expect(foreign.received[0]?.headers).not.toHaveProperty('authorization');
  });

  it.each([
    [`https://${DOMAINS.main.ident}/a`, true],
    [`https://quotes.${DOMAINS.exchange.ident}:8443/a`, true],
    [`http://${DOMAINS.main.ident}/a`, false],
    [`https://not${DOMAINS.main.ident}/a`, false],
    [`https://${DOMAINS.main.ident}.thief.test/a`, false],
    [`https://${DOMAINS.main.ident}@thief.test/a`, false],
    ['about:blank', false],
    ['', false],
  ])('%s may see the login: %s', async (url, isOwn) => {
    expect(await isOwnBackend(url)).toBe(isOwn);
  });

  it('lays extra headers over the common ones, while those of a JSON-RPC call replace them', async () => {
    await post(getRailsHost(), {}, { 'X-LOCALE': 'fr', 'X-SEND-BY-RELAYER': '1' });
    await jsonrpc.get(getRailsHost(), 'a.method', [], 1000, { 'X-OWN': '1' });
    expect(own.received[0]?.headers).toMatchObject({ 'x-locale': 'fr', 'x-send-by-relayer': '1' });
    expect(own.received[1]?.headers).not.toHaveProperty('authorization');
  });
});

describe('outcomes', () => {
  it.each<[string, Answer, string]>([
    ['an empty body', { body: '' }, 'null response'],
    ['an HTML page', { status: 502, body: '<HTML>down</HTML>' }, '502: network_error'],
    ['a plain text', { status: 500, body: 'out of order' }, 'out of order'],
    ['an error record', { status: 400, body: { error: { message: 'bad_amount' } } }, 'bad_amount'],
    ['an error text', { status: 400, body: { error: 'bad_token' } }, 'bad_token'],
    ['a list', { status: 400, body: [{ id: 'bad_id' }] }, 'bad_id'],
    ['JSON without an error', { status: 400, body: { x: 1 } }, 'Request failed with status code 400'],
  ])('makes an ApiError of %s', async (_name, given, message) => {
    answer = () => given;
    const error = await get(`${foreign.url}/`).catch((failure: ApiError) => failure);
    expect(String(error)).toBe(message);
  });

  it('tells results, null included, from errors of a JSON-RPC answer', async () => {
    const call = () => jsonrpc.get(foreign.url, 'a.method');
    answer = () => ({ body: { result: null } });
    await expect(call()).resolves.toBeNull();
    answer = () => ({ body: { id: 1 } });
    await expect(call()).rejects.toThrow('result is undefined');
    answer = () => ({ body: { error: { code: -32000, message: 'nonce too low', data: '0x' } } });
    await expect(call()).rejects.toMatchObject({ code: -32000, message: 'nonce too low', data: '0x' });
    expect(foreign.received[0]?.body).toEqual({ jsonrpc: '2.0', id: 1, method: 'a.method' });
  });

  it('sends no JSON-RPC call while offline, but plain requests', async () => {
    app.isOffline = true;
    await expect(jsonrpc.get(foreign.url, 'a.method')).rejects.toThrow('network_request_failed');
    await get(foreign.url);
    expect(foreign.received).toHaveLength(1);
  });
});

describe('an answer 401', () => {
  const call = () => jsonrpc.get(getRailsHost(), 'a.method');
  const refusalOf = (promise: Promise<unknown>) => promise.then(String, (error: Error) => error.message);
  const calledMethods = () => own.received.map(({ body }) => (body as { method: string }).method);

  beforeEach(() => {
    answer = ({ headers, body }) => {
      if ((body as { method?: string }).method === 'authService.auth')
        return { body: { result: { Token: 'new' } } };
      return headers.authorization === 'Token new' ? ok : { status: 401, body: { error: 'unauthorized' } };
    };
  });

  it('opens one prompt for many calls and replays only the one that waits', async () => {
    const signedIn = vi.fn();
    eventBus.once('auth/done', signedIn);
    const first = post(getRailsHost(), { method: 'order' }, { 'X-SEND-BY-RELAYER': '1' });
    await vi.waitFor(() => expect(app.prompts).toHaveLength(1));
    await expect(refusalOf(call())).resolves.toBe('login modal is visible');

    app.prompts[0]?.onConfirm('right');
    await expect(first).resolves.toEqual(ok.body);
    expect(signedIn).toHaveBeenCalledOnce();
    expect(calledMethods()).toEqual(['order', 'a.method', 'authService.auth', 'order']);
    // By the clock of the backend.
    const signed = own.received[2]?.body as { params: number[] } | undefined;
    expect(signed?.params[0]).toBeGreaterThan(Date.now() / 1000 + 590);
    expect(own.received[3]?.headers).toMatchObject({ authorization: 'Token new', 'x-send-by-relayer': '1' });
  });

  it('fails the call in silence when the user cancels, and lets polls go on', async () => {
    const poll = new PeriodicTask(() => {}, null, 60000, true);
    const paused = vi.spyOn(poll, 'pause');
    const resumed = vi.spyOn(poll, 'resume');
    const waiting = refusalOf(call());
    await vi.waitFor(() => expect(app.prompts).toHaveLength(1));
    app.prompts[0]?.onCancel();
    await expect(waiting).resolves.toBe('user_canceled');
    expect(app.alerts).toEqual([]);
    expect(paused).toHaveBeenCalledOnce();
    expect(resumed).toHaveBeenCalledOnce();
  });

  it('asks nobody again for a call that was on its way when the user canceled', async () => {
    const startedAt = Date.now() - 1;
    const waiting = refusalOf(call());
    await vi.waitFor(() => expect(app.prompts).toHaveLength(1));
    app.prompts.pop()?.onCancel();
    await waiting;
    const replay = vi.fn();
    await expect(authFailedHandle(replay, startedAt, 'wallet.getUnspent')).rejects.toThrow('user_canceled');
    expect([app.prompts, replay.mock.calls]).toEqual([[], []]);
  });

  it('asks nobody again who has canceled for what the app wants by itself, for ten minutes', async () => {
    const cancel = async (waiting: Promise<unknown>) => {
      await vi.waitFor(() => expect(app.prompts).toHaveLength(1));
      app.prompts.pop()?.onCancel();
      await expect(refusalOf(waiting)).resolves.toBe('user_canceled');
    };
    const getPrices = () => jsonrpc.get(getRailsHost(), 'market.getPrices');
    const getCoins = () => jsonrpc.get(getRailsHost(), 'wallet.getUnspent');
    await cancel(getCoins());
    const quiet = [getPrices(), get(`${getRailsHost()}/config/networks`)].map(refusalOf);
    await expect(Promise.all(quiet)).resolves.toEqual(['user_canceled', 'user_canceled']);
    expect(app.prompts).toEqual([]);
    await cancel(getCoins());

    const now = Date.now();
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now + 600_001);
    await cancel(getPrices());
    clock.mockRestore();
  });

  it('lets an open prompt be answered first', async () => {
    const end = notePrompt();
    const waiting = call();
    await vi.waitFor(() => expect(own.received).toHaveLength(1));
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(app.prompts).toEqual([]);
    end();
    await vi.waitFor(() => expect(app.prompts).toHaveLength(1));
    app.prompts[0]?.onConfirm('right');
    await waiting;
  });

  it('fails the call on a wrong password and offers another try, which replays nothing', async () => {
    const waiting = refusalOf(call());
    await vi.waitFor(() => expect(app.prompts).toHaveLength(1));
    app.prompts[0]?.onConfirm('wrong');
    await expect(waiting).resolves.toBe('password_incorrect');
    expect(app.alerts[0]?.message).toBe('password_incorrect');

    app.alerts[0]?.buttons?.[0]?.onPress?.();
    app.prompts[1]?.onConfirm('right');
    await vi.waitFor(() => expect(app.token).toBe('new'));
    expect(calledMethods()).toEqual(['a.method', 'authService.auth']);
  });

  it('waits for the sign-in with a password just typed, and asks for it only when that fails', async () => {
    const signIn = autoAuthByPassword('right');
    await expect(Promise.all(Array.from({ length: 12 }, call))).resolves.toHaveLength(12);
    await signIn;
    expect(app.prompts).toEqual([]);

    Object.assign(app, { token: 'old', tokenTime: null });
    autoAuthByPassword('wrong').catch(() => {});
    const waiting = call();
    await vi.waitFor(() => expect(app.prompts).toHaveLength(1));
    app.prompts[0]?.onConfirm('right');
    await waiting;
  });

  it('is replayed at once behind a fresh token, nine times in a row', async () => {
    const outcomes: string[] = [];
    for (let count = 0; count < 11; count += 1) {
      app.tokenTime = Date.now() - 3000;
      app.token = 'old';
      outcomes.push(await refusalOf(call()));
    }
    expect(outcomes).toEqual([...Array(9).fill('unauthorized'), 'retry too many times!', 'unauthorized']);
    expect(app.prompts).toEqual([]);
  });

  it('is replayed when the call had left before the login, however many there are', async () => {
    app.tokenTime = Date.now() - 6000;
    const replay = vi.fn();
    const calls = Array.from({ length: 12 }, () => authFailedHandle(replay, Date.now() - 7000, 'a.method'));
    await Promise.all(calls);
    expect(replay).toHaveBeenCalledTimes(12);
    expect(app.prompts).toEqual([]);
  });

  it('asks for the password as soon as the app shows its first screen', async () => {
    app.screen = null;
    const waiting = call();
    await vi.waitFor(() => expect(app.delayedTasks).toHaveLength(1));
    app.screen = 'Assets';
    expect(app.prompts).toEqual([]);
    app.delayedTasks[0]?.();
    app.prompts[0]?.onConfirm('right');
    await waiting;
  });

  it('asks for the password when the clock was set back behind the token', async () => {
    app.tokenTime = Date.now() + 60000;
    const waiting = refusalOf(call());
    await vi.waitFor(() => expect(app.prompts).toHaveLength(1));
    app.prompts[0]?.onCancel();
    await waiting;
  });

  it.each([
    ['without an identity', () => call(), 'no identifier'],
    ['of another host', () => jsonrpc.get(foreign.url, 'a.method'), 'unauthorized'],
    [
      'to headers of its own',
      () => sendRequest({ method: 'post', url: getRailsHost(), data: {} }),
      'unauthorized',
    ],
  ])('%s never asks for the password', async (_name, send, message) => {
    app.identifier = '';
    await expect(refusalOf(send())).resolves.toBe(message);
    expect(app.prompts).toEqual([]);
  });
});
