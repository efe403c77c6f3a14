import { beforeEach, expect, test, vi } from 'vitest';
import { KEYS, storage } from '@/base/storage';

const toast = vi.hoisted(() => ({ show: vi.fn(), isShown: vi.fn(() => false) }));
vi.mock('@/ui/toast/Toast', () => ({ Toast: toast }));

beforeEach(async () => {
  vi.useFakeTimers({ now: 1_000_000, toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  await storage.removeItem(KEYS.REFUSED_QUESTIONS);
});

/** The module as it is after a start of the app. */
async function startApp() {
  vi.resetModules();
  const { ask, forgive, notify } = await import('./questions');
  // By then it has read what the last run left.
  await ask('nobody', async () => {});
  const shown: string[] = [];
  const outcomes: string[] = [];
  let answer = (_answer: 'yes' | 'no') => {};
  const put = (name: string, asker = 'evil.example') =>
    void ask(asker, (onShown) => {
      onShown();
      shown.push(name);
      return new Promise<void>((resolve, reject) => {
        answer = (given) => (given === 'yes' ? resolve() : reject(new Error('user_canceled')));
      });
    }).then(
      () => outcomes.push(`${name}: yes`),
      ({ message }) => outcomes.push(`${name}: ${message}`),
    );
  const reply = async (given: 'yes' | 'no') => {
    answer(given);
    await vi.advanceTimersByTimeAsync(0);
  };
  /** A question that comes at once and is refused. */
  const refuse = async (name: string) => {
    put(name);
    await vi.advanceTimersByTimeAsync(3000);
    expect(shown.at(-1)).toBe(name);
    await reply('no');
  };
  return { ask, forgive, notify, put, reply, refuse, shown, outcomes };
}

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

test("after a refusal the last of the next questions shows three seconds later, and other askers don't wait", async () => {
  const { put, refuse, reply, shown, outcomes } = await startApp();
  await refuse('first');
  for (const name of ['second', 'third']) put(name);
  put('other', 'shop.example');
  await pass(2900);
  expect(shown).toEqual(['first', 'other']);
  await pass(100);
  expect(shown).toEqual(['first', 'other', 'third']);
  await reply('yes');
  put('fourth');
  await pass(0);
  expect(shown.at(-1)).toBe('fourth');
  expect(outcomes).toEqual(['first: user_canceled', 'second: user_canceled', 'third: yes']);
});

test('three refusals in a row are an answer for a minute, also after a restart', async () => {
  const { refuse, put, reply } = await startApp();
  await refuse('1');
  put('2');
  await pass(3000);
  await reply('yes');
  for (const name of ['3', '4', '5']) await refuse(name);
  expect(toast.show).toHaveBeenCalledOnce();
  const next = await startApp();
  next.put('6');
  await pass(59_000);
  expect(next.shown).toEqual([]);
  expect(next.outcomes).toEqual(['6: user_canceled']);
  await pass(1000);
  next.put('7');
  await pass(0);
  expect(next.shown).toEqual(['7']);
});

test('the reason why a question failed stays in sight before the silence is told', async () => {
  const { refuse } = await startApp();
  toast.show.mockClear();
  toast.isShown.mockReturnValue(true);
  for (const name of ['1', '2', '3']) await refuse(name);
  await pass(2900);
  expect(toast.show).not.toHaveBeenCalled();
  await pass(100);
  expect(toast.show).toHaveBeenCalledOnce();
  toast.isShown.mockReturnValue(false);
});

test('the user can hear an asker again, and what he never saw is no refusal of his', async () => {
  const { ask, forgive, put, refuse, shown } = await startApp();
  const failUnseen = () =>
    ask('evil.example', () => Promise.reject(new Error('user_canceled'))).catch(() => {});
  for (let count = 0; count < 5; count++) await failUnseen();
  for (const name of ['1', '2', '3']) await refuse(name);
  forgive('evil.example');
  put('4');
  await pass(0);
  expect(shown.at(-1)).toBe('4');
});

test('closed notices hold back further ones, but no question', async () => {
  const { ask, notify, put, shown } = await startApp();
  const tell = (text: string) =>
    notify(
      'evil.example',
      (question) => ask('evil.example', question),
      async () => {
        shown.push(text);
      },
    );
  for (const text of ['a', 'b', 'c']) void tell(text);
  await pass(0);
  put('question');
  await pass(0);
  expect(shown).toEqual(['a', 'question']);
});
