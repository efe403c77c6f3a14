import { useEffect } from 'react';
import { eventBus } from '@/base/eventBus';

/** A command for whichever screen handles it at the time. */
export type TaskHandler = (payload?: unknown) => void;

type TaskDispatchers<Name extends string> = Record<'dispatch' | `dispatch${Capitalize<Name>}`, TaskHandler>;

export const pipeToTaskName = (taskName: string) => `GLOBAL/TASKS/${taskName}`;

export function dispatchTask(taskName: string, payload?: unknown): void {
  eventBus.emit(pipeToTaskName(taskName), payload);
}

/** Takes the task over from its handler of before. */
export function disposeTask(taskName: string, handler: TaskHandler): void {
  eventBus.removeAllListeners(pipeToTaskName(taskName));
  eventBus.on(pipeToTaskName(taskName), handler);
}

/** Works outside of components too: it keeps no state. */
export function useTasks<Name extends string>(taskName: Name): TaskDispatchers<Name> {
  const dispatch: TaskHandler = (payload) => dispatchTask(taskName, payload);
  const ownName = `dispatch${taskName.charAt(0).toUpperCase()}${taskName.slice(1)}`;
  return { dispatch, [ownName]: dispatch } as TaskDispatchers<Name>;
}

/** Handles a task as long as the component is mounted; the handler of the latest render counts. */
export function useDispose(taskName: string, handler: TaskHandler): void {
  useEffect(() => disposeTask(taskName, handler));
  useEffect(() => () => void eventBus.removeAllListeners(pipeToTaskName(taskName)), [taskName]);
}
