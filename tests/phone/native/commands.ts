import type { Commands } from '../protocol';
import { call } from './host';
import { emit } from './modules/registry';
import { answerAlert, leave, moveToFront, openLink } from './modules/toolkit';
import { blur, focus, scroll, tap, touch, write } from './touch';
import { dispatch } from './views';

interface AppGlobals {
  ErrorUtils: Record<'reportFatalError' | 'reportError', (error: unknown) => void>;
  RN$AppRegistry: { runApplication(name: string, parameters: object, displayMode: number): void };
}

/** The app's own handler keeps what it catches to itself. */
function watchErrors({ ErrorUtils }: AppGlobals): void {
  for (const name of ['reportFatalError', 'reportError'] as const) {
    const handle = ErrorUtils[name];
    ErrorUtils[name] = (error) => {
      call('fault', String(error), error instanceof Error ? error.stack : undefined);
      handle.call(ErrorUtils, error);
    };
  }
}

export const commands: Commands = {
  start() {
    const app: AppGlobals = Object(globalThis);
    watchErrors(app);
    app.RN$AppRegistry.runApplication('main', { rootTag: 1, initialProps: {}, fabric: true }, 0);
  },
  touch,
  tap,
  focus,
  blur,
  write,
  scroll,
  event: dispatch,
  emit,
  leave,
  moveToFront,
  openLink,
  answerAlert,
};
