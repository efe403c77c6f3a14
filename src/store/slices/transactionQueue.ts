import { runAfterReducer } from '@/store/afterReducer';
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { SignTask, TransactionQueueState } from '@/store/state';

/** One sign request runs at a time: a task starts as soon as it is the first of the queue. */
export const transactionQueueReducer = makeReducer<TransactionQueueState>(
  { taskQueue: [] },
  {
    ADD_TASK: (state, { payload }: Payload<SignTask>) => {
      if (state.taskQueue.length === 0) runAfterReducer(payload);
      return { ...state, taskQueue: [...state.taskQueue, payload] };
    },

    /** Removes the given task, if it is still there, or without one the first. */
    REMOVE_TASK: (state, { payload }: { payload?: SignTask }) => {
      const index = payload ? state.taskQueue.indexOf(payload) : 0;
      if (index < 0 || state.taskQueue.length === 0) return state;
      const taskQueue = state.taskQueue.filter((_, position) => position !== index);
      const [next] = taskQueue;
      if (index === 0 && next) runAfterReducer(next);
      return { ...state, taskQueue };
    },

    RESET_QUEUE: (state) => ({ ...state, taskQueue: [] }),
  },
);
