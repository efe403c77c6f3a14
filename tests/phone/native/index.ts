/** The native side of a phone, in the engine that runs the app's script: stands before that script runs. */
import type { HostEvent } from '../protocol';
import './expo/modules';
import './modules/animated';
import './modules/libraries';
import './modules/network';
import { commands } from './commands';
import { call, now, reportGap, takeAnswer } from './host';
import { later, turn } from './loop';
import { callApp, emit, moduleProxy, registerCallable } from './modules/registry';
import './scheduler';
import { dispatch } from './views';

function runCommand({ id, name, args }: Extract<HostEvent, { kind: 'command' }>): void {
  new Promise((resolve) => resolve(Reflect.apply(commands[name], undefined, args))).then(
    (value) => call('done', id, null, value),
    (error) => call('done', id, String(error?.stack ?? error)),
  );
}

function receive(event: HostEvent): void {
  later(() => {
    if (event.kind === 'command') runCommand(event);
    else if (event.kind === 'answer') takeAnswer(event.id, event.error, event.value);
    else if (event.kind === 'emit') emit(event.name, ...event.args);
    else if (event.kind === 'view') dispatch(event.tag, event.type, event.payload);
    else callApp(event.name, event.method, event.payload);
  });
}

const fixed = {
  RN$Bridgeless: true,
  RN$useAlwaysAvailableJSErrorHandling: false,
  RN$isRuntimeReady: () => true,
  RN$hasHandledFatalException: () => false,
  RN$notifyOfFatalException() {},
  RN$inExceptionHandler: () => false,
  RN$handleException: () => false,
  RN$registerExceptionListener() {},
  RN$registerCallableModule: registerCallable,
  nativeModuleProxy: moduleProxy,
};
for (const [name, value] of Object.entries(fixed)) Object.defineProperty(globalThis, name, { value });

Object.assign(globalThis, {
  nativePerformanceNow: now,
  nativeLoggingHook: (text: string, level: number) => call('log', level, text),
  __nativeComponentRegistry__hasComponent: () => true,
  RN$LegacyInterop_UIManager_getConstants: () => ({}),
  RN$LegacyInterop_UIManager_getDefaultEventTypes: () => ({}),
  RN$LegacyInterop_UIManager_getConstantsForViewManager(name: string) {
    reportGap(`view ${name}`);
    return null;
  },
  __turn: () => turn(receive),
});
