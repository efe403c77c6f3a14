import { useEffect } from 'react';
import { eventBus } from '@/base/eventBus';

declare module '@/base/eventBus' {
  interface AppEvents {
    [task: `GLOBAL/TASKS/${string}`]: [payload?: unknown];
  }
}

/** What the menu of the DApp browser, and the page in it, can ask for. */
export type TaskName =
  'webviewOnShare' | 'webviewOnCopy' | 'webviewOnRefresh' | 'webviewOnStar' | 'webviewSwitchWallet';

/** A command for whichever screen handles it at the time. */
export type TaskHandler = (payload?: unknown) => void;

type TaskDispatchers<Name extends string> = Record<'dispatch' | `dispatch${Capitalize<Name>}`, TaskHandler>;

export const pipeToTaskName = (taskName: TaskName) => `GLOBAL/TASKS/${taskName}` as const;

export function dispatchTask(taskName: TaskName, payload?: unknown): void {
  eventBus.emit(pipeToTaskName(taskName), payload);
}

/** Takes the task over from its handler of before. */
export function disposeTask(taskName: TaskName, handler: TaskHandler): void {
  eventBus.removeAllListeners(pipeToTaskName(taskName));
  eventBus.on(pipeToTaskName(taskName), handler);
}

/** Works outside of components too: it keeps no state. */
export function useTasks<Name extends TaskName>(taskName: Name): TaskDispatchers<Name> {
  const dispatch: TaskHandler = (payload) => dispatchTask(taskName, payload);
  const ownName = `dispatch${taskName.charAt(0).toUpperCase()}${taskName.slice(1)}`;
  return { dispatch, [ownName]: dispatch } as TaskDispatchers<Name>;
}

/** Handles a task as long as the component is mounted; the handler of the latest render counts. */
export function useDispose(taskName: TaskName, handler: TaskHandler): void {
  useEffect(() => disposeTask(taskName, handler));
  useEffect(() => () => void eventBus.removeAllListeners(pipeToTaskName(taskName)), [taskName]);
}
