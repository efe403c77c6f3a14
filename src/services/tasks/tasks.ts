import { printInfo } from '@/base/text';

export const delay = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

/** A job that runs again and again, `interval` milliseconds after its last run has ended. */
export class PeriodicTask<Context = unknown> {
  /** Every task that was created and not removed. */
  static tasks: PeriodicTask[] = [];

  static pauseAll(): void {
    for (const task of PeriodicTask.tasks) task.pause();
  }

  static resumeAll(): void {
    for (const task of PeriodicTask.tasks) task.resume();
  }

  static removeAll(): void {
    for (const task of [...PeriodicTask.tasks]) task.remove();
  }

  paused = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isBusy = false;
  private isRemoved = false;

  constructor(
    private readonly job: ((this: Context) => unknown) | null | undefined,
    private readonly context: Context,
    public interval: number,
    private readonly failedContinue = false,
  ) {
    PeriodicTask.tasks.push(this as PeriodicTask);
    this.run();
  }

  /** Sets the next run, in place of one that is pending. */
  run(): void {
    if (this.isRemoved) return;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.execute(), this.interval);
  }

  pause(): void {
    clearTimeout(this.timer);
    this.paused = true;
  }

  resume(): void {
    if (!this.paused || this.isRemoved) return;
    this.paused = false;
    this.run();
  }

  remove(): void {
    this.pause();
    this.isRemoved = true;
    PeriodicTask.tasks = PeriodicTask.tasks.filter((task) => task !== this);
  }

  private async execute(): Promise<void> {
    // After a pause, the job of before it may still be under way.
    if (this.isBusy) return this.run();
    this.isBusy = true;
    let goesOn = true;
    try {
      await this.job?.call(this.context);
    } catch (error) {
      printInfo('A periodic task failed', error);
      goesOn = this.failedContinue;
    }
    this.isBusy = false;
    if (goesOn && !this.paused) this.run();
  }
}

/** A call that waits for a login, with the time at which it was first sent. */
export class RetryTask {
  constructor(
    readonly retryFn: () => unknown,
    readonly timestamp: number,
  ) {}

  run(): void {
    this.retryFn();
  }
}

/** The waiting calls, oldest first. */
export const retryQueue = {
  queue: [] as RetryTask[],

  addTask(task: RetryTask): void {
    this.queue = [...this.queue, task].sort((a, b) => a.timestamp - b.timestamp);
  },

  removeTask(task: RetryTask): void {
    this.queue = this.queue.filter((waiting) => waiting !== task);
  },

  retryAll(): void {
    const waiting = this.queue;
    this.clean();
    for (const task of waiting) task.run();
  },

  clean(): void {
    this.queue = [];
  },
};

export interface RetryOptions {
  /** Runs in all; without it the operation runs once. */
  maxCount?: number;
  /** Milliseconds before each further run. */
  delay?: number;
  /** Makes the answer of the last failure. */
  errorHandler?: (error: unknown) => unknown;
  retryCondition?: (attempt: { currentRetryCount: number; maxCount: number; error: unknown }) => boolean;
}

const rethrow = (error: unknown): never => {
  throw error;
};

/** Gives a function that runs an operation until it succeeds, a limited number of times. */
export function retryGenerator({
  maxCount = 1,
  delay: pause = 0,
  errorHandler = rethrow,
  retryCondition = () => true,
}: RetryOptions) {
  return async function attempt<T>(operation: () => Promise<T>): Promise<T> {
    for (let currentRetryCount = 1; ; currentRetryCount++) {
      try {
        return await operation();
      } catch (error) {
        const mayRetry =
          currentRetryCount < maxCount && retryCondition({ currentRetryCount, maxCount, error });
        if (!mayRetry) return (await errorHandler(error)) as T;
        await delay(pause);
      }
    }
  };
}
