import { newSelector } from '@/store/selectors';
import type { RootState, SignTask } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';

export const ADD_TASK = 'ADD_TASK';
export const REMOVE_TASK = 'REMOVE_TASK';
export const RESET_QUEUE = 'RESET_QUEUE';

export const addTask = (runner: SignTask) => ({ type: ADD_TASK, payload: runner });
/** Without a runner the first task goes. */
export const removeTask = (runner?: SignTask) => ({ type: REMOVE_TASK, payload: runner });
export const resetQueue = () => ({ type: RESET_QUEUE });

export const selectTaskQueue = newSelector(
  ({ transactionQueue }: RootState) => transactionQueue.taskQueue,
  (taskQueue) => taskQueue,
);

export const ExceedLimitErrorMessage = 'Exceed the task queue limit.';
const EXCEED_TX_LIMIT = 1002;

export const makeBusyError = () => ({ message: ExceedLimitErrorMessage, code: EXCEED_TX_LIMIT });

/** Admits one sign request at a time; another one is refused at once. */
export class TransactionQueueService {
  static readonly MAX_TASK = 1;
  static instance: TransactionQueueService | undefined;

  static getInstance(): TransactionQueueService {
    TransactionQueueService.instance ??= new TransactionQueueService();
    return TransactionQueueService.instance;
  }

  /** Why no other request can be taken now, if so. */
  getRefusal(): { message: string; code: number } | undefined {
    return selectTaskQueue().length >= TransactionQueueService.MAX_TASK ? makeBusyError() : undefined;
  }

  /** The task starts within this call. */
  execTask<Result>(task: () => Promise<Result>): Promise<Result> {
    const refusal = this.getRefusal();
    if (refusal) return Promise.reject(refusal);
    return new Promise((resolve, reject) => {
      // The slot is free before the caller hears of the outcome.
      const runner = () => {
        const free = () => dispatch(removeTask(runner));
        new Promise<Result>((start) => start(task())).finally(free).then(resolve, reject);
      };
      dispatch(addTask(runner));
    });
  }

  clear(): void {
    dispatch(resetQueue());
  }
}
