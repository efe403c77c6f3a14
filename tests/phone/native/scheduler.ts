/*
 * Puts a task scheduler on the global object. Every task runs through later whatever its priority,
 * and a function that the work returns is queued as the next step of the same task.
 */
import { now } from './host';
import { later } from './loop';

type Work = (isLate: boolean) => Work | undefined;
interface Task {
  callback: Work | null;
}

function run(task: Task): void {
  const { callback } = task;
  // Cancelling a task leaves null here too, which the optional call below passes over.
  task.callback = null;
  const rest = callback?.(false);
  if (typeof rest !== 'function') return;
  task.callback = rest;
  later(() => run(task));
}

Object.assign(globalThis, {
  nativeRuntimeScheduler: {
    unstable_ImmediatePriority: 1,
    unstable_UserBlockingPriority: 2,
    unstable_NormalPriority: 3,
    unstable_LowPriority: 4,
    unstable_IdlePriority: 5,
    unstable_scheduleCallback(_priority: number, callback: Work): Task {
      const task = { callback };
      later(() => run(task));
      return task;
    },
    unstable_cancelCallback(task: Task) {
      task.callback = null;
    },
    unstable_shouldYield: () => false,
    unstable_requestPaint() {},
    unstable_now: now,
    unstable_getCurrentPriorityLevel: () => 3,
  },
});
