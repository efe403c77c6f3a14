import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { PeriodicTask, RetryTask, retryGenerator, retryQueue } from '@/services/tasks/tasks';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  PeriodicTask.removeAll();
  vi.useRealTimers();
});

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

describe('PeriodicTask', () => {
  it('runs its job in its context, first after one interval', async () => {
    const context = { runs: 0 };
    new PeriodicTask(
      function (this: typeof context) {
        this.runs += 1;
      },
      context,
      1000,
    );
    await pass(999);
    expect(context.runs).toBe(0);
    await pass(2001);
    expect(context.runs).toBe(3);
  });

  it.each([
    [true, 3],
    [false, 1],
  ])('after a failure goes on: %s', async (failedContinue, runs) => {
    const job = vi.fn().mockRejectedValue(new Error('offline'));
    new PeriodicTask(job, null, 1000, failedContinue);
    await pass(3000);
    expect(job).toHaveBeenCalledTimes(runs);
    PeriodicTask.pauseAll();
    await pass(3000);
    PeriodicTask.resumeAll();
    await pass(1000);
    expect(job).toHaveBeenCalledTimes(runs + 1);
  });

  it('never overlaps itself, not even when resumed during a long run', async () => {
    let running = 0;
    let most = 0;
    const job = async () => {
      running += 1;
      most = Math.max(most, running);
      await new Promise((resolve) => setTimeout(resolve, 5000));
      running -= 1;
    };
    const task = new PeriodicTask(job, null, 1000);
    await pass(1500);
    task.pause();
    task.resume();
    await pass(20000);
    expect(most).toBe(1);
  });

  it('finishes a run during a pause and schedules none', async () => {
    const job = vi.fn(() => new Promise((resolve) => setTimeout(resolve, 500)));
    const task = new PeriodicTask(job, null, 1000);
    await pass(1100);
    task.pause();
    await pass(5000);
    expect(job).toHaveBeenCalledTimes(1);
  });

  it('stays removed whatever its owner still calls', async () => {
    const job = vi.fn();
    const tasks = [1, 2].map(() => new PeriodicTask(job, null, 1000));
    tasks[0]?.pause();
    tasks[0]?.run();
    PeriodicTask.removeAll();
    for (const task of tasks) {
      task.resume();
      task.run();
      task.remove();
    }
    await pass(5000);
    expect([job.mock.calls.length, PeriodicTask.tasks.length, vi.getTimerCount()]).toEqual([0, 0, 0]);
  });
});

it('replays waiting calls in the order of their start', () => {
  const replayed: number[] = [];
  const tasks = [3, 1, 2].map((time) => new RetryTask(() => replayed.push(time), time));
  for (const task of tasks) retryQueue.addTask(task);
  if (tasks[2]) retryQueue.removeTask(tasks[2]);
  retryQueue.retryAll();
  retryQueue.retryAll();
  expect(replayed).toEqual([1, 3]);
});

describe('retryGenerator', () => {
  const failing = () => vi.fn().mockRejectedValue(new Error('busy'));

  it('gives up after the last attempt with the answer of the error handler', async () => {
    const operation = failing();
    const result = retryGenerator({ maxCount: 3, delay: 1000, errorHandler: () => null })(operation);
    await pass(1000);
    expect(operation).toHaveBeenCalledTimes(2);
    await pass(1000);
    expect([await result, operation.mock.calls.length]).toEqual([null, 3]);
  });

  it('runs once without a count, and stops where the condition says so', async () => {
    const [once, refused] = [failing(), failing()];
    await expect(retryGenerator({})(once)).rejects.toThrow('busy');
    await expect(retryGenerator({ maxCount: 3, retryCondition: () => false })(refused)).rejects.toThrow(
      'busy',
    );
    expect([once.mock.calls.length, refused.mock.calls.length]).toEqual([1, 1]);
  });
});
