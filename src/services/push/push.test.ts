/*
 * Checks what FirebaseMessage, syncToken and the topic functions send out, with messaging, the
 * HTTP client, the backend and the device data replaced. A test sets the current topics, the token
 * or the version in the shared device object and runs subscribeTopics or syncDevice. Topic changes
 * then show up in device.calls, the registration in device.sync and reported errors in
 * captureException.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { captureException } from '@/base/errorReporter';
import { filterSensitiveInfo } from '@/services/push/registration';
import { diffTopics, getTopics } from '@/services/push/topics';
import type { WalletRecord } from '@/store/models/types';
import { FirebaseMessage, handleOpenNotification } from './push';

const device = vi.hoisted(() => ({
  locale: 'zh-TW',
  version: '2.9.5.13480',
  topics: [] as string[],
  calls: [] as string[],
  messaging: {
    getToken: vi.fn(async () => ''),
    subscribeToTopic: vi.fn(),
    unsubscribeFromTopic: vi.fn(),
  },
  sync: vi.fn(async (_record: object) => {}),
  preHandleUrl: vi.fn(),
}));

vi.mock('@/platform/pushMessaging', () => ({ pushMessaging: device.messaging }));
vi.mock('@/base/errorReporter', () => ({ captureException: vi.fn() }));
vi.mock('@/base/device', () => ({
  getReadableVersion: () => device.version,
  getDeviceToken: () => 'token',
  getDeviceLocale: () => 'zh-Hant-TW',
  getTimeZone: () => 'Asia/Taipei',
}));
// The rejection makes syncToken fall back to an empty text for deimos.
vi.mock('@/native/nativeModules', () => ({ phobos: { deimos: () => Promise.reject(new Error('none')) } }));
vi.mock('@/store/localData/globalSelectors', () => ({
  selectEnv: () => 'PRODUCTION',
  selectTerms: () => ({ version: '1.0.0' }),
}));
vi.mock('@/store/deviceSelectors', () => ({ selectLocale: () => device.locale }));
vi.mock('@/services/http/hosts', () => ({ getIIDInfoHost: () => 'https://iid' }));
vi.mock('@/services/http/client', () => ({
  // The subscribed names are the keys of rel.topics; their values are not read.
  get: async () => ({ rel: { topics: Object.fromEntries(device.topics.map((name) => [name, {}])) } }),
}));
vi.mock('@/services/api/api', () => ({ api: { device: { sync: device.sync } } }));
vi.mock('@/services/notifications/notifications', () => ({ notificationCenter: {} }));
vi.mock('@/ui/navigation/links', () => ({ openLinkWhenReady: device.preHandleUrl }));
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectAllWallets: () => [],
  selectIdentity: () => ({ identifier: 'me' }),
}));

/**
 * In the order in which getTopics builds them: the environment in lower case, 'zh-TW' with an
 * underscore, and '2.9.5.13480' split into the version and the build.
 */
const WANTED = [
  'env__production',
  'lang__zh_TW',
  'os__web',
  'app_version__2.9.5',
  'build_version__build_13480',
];
const withoutBuild = WANTED.slice(0, 4);

beforeEach(() => {
  vi.clearAllMocks();
  device.calls = [];
  const record = (mark: string) => async (name: string) => {
    // The name is logged one microtask after the call, so a change is not yet visible when the
    // call returns.
    await Promise.resolve();
    device.calls.push(mark + name);
  };
  device.messaging.subscribeToTopic.mockImplementation(record('+'));
  device.messaging.unsubscribeFromTopic.mockImplementation(record('-'));
});

// One differing kind is swapped in place, the new topic first. A missing kind makes
// subscribeTopics drop all current topics and then subscribe to all wanted ones, even though
// 'old__1' keeps both lists at five names. On a new device the lengths 0 and 5 differ, and there
// is nothing to drop.
test.each([
  ['nothing when they fit', WANTED, []],
  [
    'one pair for one change',
    [...withoutBuild, 'build_version__build_1'],
    ['+build_version__build_13480', '-build_version__build_1'],
  ],
  [
    'all anew when a kind is missing',
    [...withoutBuild, 'old__1'],
    [...withoutBuild.map((name) => `-${name}`), '-old__1', ...WANTED.map((name) => `+${name}`)],
  ],
  ['all on a new device', [], WANTED.map((name) => `+${name}`)],
])('topics change by %s', async (_case, current, expected) => {
  device.topics = current;
  expect(getTopics()).toEqual(WANTED);
  await new FirebaseMessage().subscribeTopics();
  // subscribeTopics does not wait for the changes it starts, so the log is polled until it is
  // complete.
  await vi.waitFor(() => expect(device.calls).toEqual(expected));
});

test('of two topics of one kind the first counts', () => {
  // 'os__ios' comes first and hides 'os__web', so the kind counts as changed; env has no current
  // topic, hence undefined.
  expect(diffTopics(['os__ios', 'os__web'], ['os__web', 'env__x'])).toEqual([
    ['os__ios', 'os__web'],
    [undefined, 'env__x'],
  ]);
});

test('a device without a push token is registered, and failures do not reach the caller', async () => {
  const push = new FirebaseMessage();
  device.topics = WANTED;
  await push.syncDevice();
  // An empty token counts as a failed attempt; after three of them the token is null and the
  // registration goes on.
  expect(device.messaging.getToken).toHaveBeenCalledTimes(3);
  const record = { pushToken: null, pushType: 'fcm', deimos: '', identifier: 'me', platform: 'web' };
  expect(device.sync).toHaveBeenCalledWith(expect.objectContaining(record));
  expect(captureException).not.toHaveBeenCalled();

  device.messaging.getToken.mockResolvedValue('fresh');
  // With three numbers the version does not match in getTopics, which throws after the token has
  // been stored. syncDevice catches the error and reports it once.
  device.version = '2.9.5';
  await push.syncDevice();
  expect(push.pushToken).toBe('fresh');
  expect(captureException).toHaveBeenCalledOnce();
});

test('the backend does not learn the names and extended keys of wallets', () => {
  const wallet = {
    id: 'w',
    name: 'Savings',
    encXPub: 'x',
    backup: {},
    address: '0x1',
    chainType: 'ETHEREUM',
  };
  expect(filterSensitiveInfo([wallet as unknown as WalletRecord])).toEqual([
    { address: '0x1', chainType: 'ETHEREUM' },
  ]);
});

test('only an opened notification opens its link', () => {
  const deeplink = 'velmorav2://navigate/About';
  const notificationEventType = 'notificationOpened' as const;
  handleOpenNotification({ extras: { deeplink } });
  // The text is not valid JSON; the parse error is swallowed and no link is opened.
  handleOpenNotification({ notificationEventType, extras: '{' });
  // A link that is not text is ignored.
  handleOpenNotification({ notificationEventType, extras: { deeplink: 1 } });
  handleOpenNotification({ notificationEventType });
  expect(device.preHandleUrl).not.toHaveBeenCalled();
  handleOpenNotification({ notificationEventType, extras: { deeplink } });
  // Extras may arrive as an object or as JSON text; both lead to the same link.
  handleOpenNotification({ notificationEventType, extras: JSON.stringify({ deeplink }) });
  expect(device.preHandleUrl.mock.calls).toEqual([[deeplink], [deeplink]]);
});
