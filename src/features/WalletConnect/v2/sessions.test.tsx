/*
 * Tests how sessions, links and proposals are handled, with one fake client in place of the
 * WalletConnect library. The fake keeps the registered listeners, so a test raises a proposal by
 * calling the listener itself, and its `sessions` array decides which sessions stand. Before each
 * test there are two of them, 'old' and 'new', and the sign client is created again. Proposals are
 * followed through a stub of the navigation, whose onClosed callback plays the user's answer.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { startWalletStore } from '@/store/wallets/testStore';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { endOtherSessions } from '@/wallet/walletConnect/disconnect';
import { getTopic } from '@/wallet/walletConnect/links';
import { createSignClient, getSessions } from '@/wallet/walletConnect/signClient';
import { hasSession, isUsed, noteConnecting } from '@/wallet/walletConnect/usedLinks';
import { subscribe, updateSession } from './walletConnectV2Service';

/**
 * The session has one account on two chains. Its pairing topic ties it to the fake pairings: 'old'
 * belongs to 'link-old'.
 */
const makeSession = (topic: string, events: string[]) => ({
  topic,
  pairingTopic: `link-${topic}`,
  namespaces: { eip155: { accounts: ['eip155:1:0xA', 'eip155:56:0xA'], methods: [], events } },
});

const client = vi.hoisted(() => ({
  sessions: [] as { topic: string }[],
  update: vi.fn(async (_: { topic: string }) => {}),
  emit: vi.fn(async (_: object) => {}),
  disconnect: vi.fn(async (_: { topic: string }) => {}),
  listeners: {} as Record<string, (event: object) => void>,
  // Listeners lie in a plain object that vi.clearAllMocks doesn't touch, so they outlast the test
  // that subscribed them.
  on: (name: string, listener: (event: object) => void) => {
    client.listeners[name] = listener;
  },
  reject: vi.fn(async (_: { id: number }) => {}),
  session: {
    getAll: () => client.sessions,
    // A getter, so the topics follow whenever a test replaces the array.
    get keys() {
      return client.sessions.map(({ topic }) => topic);
    },
  },
  pairing: { getAll: () => [{ topic: 'link-old' }, { topic: 'link-new' }] },
}));
vi.mock('@walletconnect/sign-client', () => ({ SignClient: { init: async () => client } }));

beforeEach(async () => {
  vi.clearAllMocks();
  startWalletStore();
  client.sessions = [makeSession('old', []), makeSession('new', ['accountsChanged'])];
  await createSignClient();
});

test('the newest session is the current one, and its DApp hears of another account in both ways', async () => {
  // The event fails, yet the update has to stand: updateSession doesn't wait for the event and
  // swallows its error.
  client.emit.mockRejectedValue(new Error('offline'));
  await updateSession({ address: '0xB', chainType: 'ETHEREUM' });
  expect(client.update.mock.calls.map(([{ topic }]) => topic)).toEqual(['new']);
  const event = { name: 'accountsChanged', data: ['0xB'] };
  // Two chains are connected, but the event goes out once, for the first of them.
  expect(client.emit.mock.calls).toEqual([[{ topic: 'new', chainId: 'eip155:1', event }]]);

  // Only 'old' is left, which lists no events. It is updated, making two updates in all, while the
  // count of emitted events stays at one.
  client.sessions = client.sessions.slice(0, 1);
  await updateSession({ address: '0xB', chainType: 'ETHEREUM' });
  expect(client.update).toHaveBeenCalledTimes(2);
  expect(client.emit).toHaveBeenCalledOnce();
});

test('a new session ends all others and their pairings, but not its own', async () => {
  const [session] = getSessions();
  if (session) await endOtherSessions(session);
  // 'link-new' is spared because it is the pairing of the session that stays.
  expect(client.disconnect.mock.calls.map(([{ topic }]) => topic)).toEqual(['old', 'link-old']);
});

test('a link is used while it is connected and once its session stands', () => {
  expect(getTopic('wc:link-new@2?relay-protocol=irn&symKey=ab')).toBe('link-new');
  expect(['wc:link-old@2?a=b', 'wc:link-other@2?a=b'].map(hasSession)).toEqual([true, false]);
  const forget = noteConnecting('wc:link-other@2?a=b');
  // The link differs from the noted one after the topic, so the topic alone counts.
  expect(isUsed('wc:link-other@2?a=c')).toBe(true);
  forget();
  expect(isUsed('wc:link-other@2?a=b')).toBe(false);
});

test('a DApp that is refused proposes again only after a pause, and after some refusals to nobody', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  const open = vi.spyOn(NavigationService, 'navigateWithoutThrottle').mockImplementation(() => {});
  subscribe();
  const propose = (id: number, pairingTopic = 'link-pushy') =>
    client.listeners.session_proposal?.({ id, params: { pairingTopic } });
  const answer = async (isConnected: boolean) => {
    const params = open.mock.lastCall?.[0].passProps as { onClosed: (isConnected: boolean) => void };
    params.onClosed(isConnected);
    // Advancing by nothing lets the pending promise callbacks run before the test goes on.
    await vi.advanceTimersByTimeAsync(0);
  };
  // The first proposal opens at once. The second and third come right after a refusal: after 2900
  // ms the count is still the old one, and at 3000 ms the screen opens.
  for (let count = 1; count <= 3; count++) {
    propose(count);
    await vi.advanceTimersByTimeAsync(2900);
    expect(open).toHaveBeenCalledTimes(count === 1 ? 1 : count - 1);
    await vi.advanceTimersByTimeAsync(100);
    expect(open).toHaveBeenCalledTimes(count);
    await answer(false);
  }
  // These proposals were shown, and then the service leaves the answer to the screen.
  expect(client.reject).not.toHaveBeenCalled();
  // After three refusals the fourth proposal opens no screen, and the service rejects it itself.
  propose(4);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(open).toHaveBeenCalledTimes(3);
  expect(client.reject).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 4 }));

  // Refusals count for their own pairing, so another one opens without a pause.
  propose(5, 'link-other');
  await vi.advanceTimersByTimeAsync(0);
  expect(open).toHaveBeenCalledTimes(4);
  // Closes the last proposal; left open, it would hold back those of the next test.
  await answer(true);
  open.mockRestore();
  vi.useRealTimers();
});

test("a proposal that nobody waits for doesn't take the place of another", async () => {
  const shown: string[] = [];
  const close: (() => void)[] = [];
  const open = vi.spyOn(NavigationService, 'navigateWithoutThrottle').mockImplementation((target) => {
    const { proposal, onClosed } = target.passProps as {
      proposal: { params: { pairingTopic: string } };
      onClosed: (isConnected: boolean) => void;
    };
    shown.push(proposal.params.pairingTopic);
    // Keeps a way to close each screen, in the order in which they opened.
    close.push(() => onClosed(true));
  });
  subscribe();
  const propose = async (id: number, pairingTopic: string) => {
    client.listeners.session_proposal?.({ id, params: { pairingTopic } });
    // A timer runs after the waiting promise callbacks, so whatever may open at once has opened by
    // then.
    await new Promise((resolve) => setTimeout(resolve));
  };
  await propose(1, 'honest');
  await propose(2, 'thief');
  expect(shown).toEqual(['honest']);
  // A link that is being connected doesn't wait, so this one opens over 'honest'.
  const forget = noteConnecting('wc:scanned@2?a=b');
  await propose(3, 'scanned');
  expect(shown).toEqual(['honest', 'scanned']);
  forget();
  // Closing 'honest' frees no place, because those who wait now wait for 'scanned'.
  close[0]?.();
  await propose(4, 'another thief');
  expect(shown).toEqual(['honest', 'scanned']);
  close[1]?.();
  // Both waiting proposals wake when 'scanned' closes. The first to go on takes the place and the
  // other waits again, so the length is three and not four.
  await vi.waitFor(() => expect(shown).toHaveLength(3));
  open.mockRestore();
});
