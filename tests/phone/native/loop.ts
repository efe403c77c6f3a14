/** The event loop: one task a turn and microtasks after each, as a phone does it. */
import { call, isAndroid, now } from './host';

interface Timer {
  due: number;
  wait: number;
  repeats: boolean;
  run(): void;
}

const tasks: (() => void)[] = [];
const timers = new Map<number, Timer>();
let lastTimer = 0;

/** Runs on a turn of its own. */
export const later = (task: () => void): void => void tasks.push(task);

/** What a native module's promise is: answered on a later turn. */
export const soon = <Value>(work: () => Value): Promise<Value> =>
  new Promise((resolve, reject) =>
    later(() => {
      try {
        resolve(work());
      } catch (error) {
        reject(error);
      }
    }),
  );

/** What no one catches ends on the app's own handler. */
export function report(error: unknown): void {
  const { ErrorUtils }: { ErrorUtils?: { reportFatalError(error: unknown): void } } = Object(globalThis);
  if (ErrorUtils) ErrorUtils.reportFatalError(error);
  else call('fault', String(error), error instanceof Error ? error.stack : undefined);
}

/** Does it, and ends the app as a phone would where it fails. */
export function run(task: () => void): void {
  try {
    task();
  } catch (error) {
    report(error);
  }
}

const addTimer =
  (repeats: boolean) =>
  (callback: (...args: unknown[]) => void, delay?: unknown, ...args: unknown[]): number => {
    if (typeof callback !== 'function') return 0;
    const wait = Math.max(0, Number(delay) || 0);
    lastTimer += 1;
    timers.set(lastTimer, { due: now() + wait, wait, repeats, run: () => callback(...args) });
    return lastTimer;
  };
export const startTimer = addTimer(false);
export const stopTimer = (id: unknown): void => {
  if (typeof id === 'number') timers.delete(id);
};

/** Since Android's frames take that long. */
const FRAME_MS = 16;

Object.assign(globalThis, {
  setTimeout: startTimer,
  setInterval: addTimer(true),
  clearTimeout: stopTimer,
  clearInterval: stopTimer,
  cancelAnimationFrame: stopTimer,
  requestAnimationFrame: (callback: (time: number) => void) => startTimer(() => callback(now()), FRAME_MS),
});

let areTimersAtRest = false;
/** Android's timers rest while another app is in front; what comes from outside is heard. */
export const restTimers = (isAway: boolean): void => {
  areTimersAtRest = isAndroid && isAway;
};

function findNextTimer(): [number, Timer] | undefined {
  let next: [number, Timer] | undefined;
  if (areTimersAtRest) return next;
  for (const entry of timers) if (!next || entry[1].due < next[1].due) next = entry;
  return next;
}

const IDLE_MS = 1000;
/** What happens outside is also heard while the app works. */
const TURNS_BETWEEN_LOOKS = 50;
let turns = 0;

/** Does one thing. */
export function turn(receive: (event: ReturnType<typeof listen>[number]) => void): void {
  turns += 1;
  if (turns % TURNS_BETWEEN_LOOKS === 0) for (const event of listen(0)) receive(event);
  const next = findNextTimer();
  const rest = next ? next[1].due - now() : IDLE_MS;
  if (next && rest <= 0) {
    const [id, timer] = next;
    if (timer.repeats) timer.due = now() + Math.max(1, timer.wait);
    else timers.delete(id);
    run(timer.run);
    return;
  }
  const task = tasks.shift();
  if (task) run(task);
  else for (const event of listen(Math.ceil(rest))) receive(event);
}

const listen = (milliseconds: number) => call('wait', milliseconds);
