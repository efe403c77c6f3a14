import { toScriptSource } from '@/base/scriptSource';
import type { PageServices } from './pageServices';

export enum InvokeMethod {
  AUTO = 'AUTO',
  DIRECTLY = 'DIRECTLY',
  BY_DAPP_MESSAGE_MANAGER = 'BY_DAPP_MESSAGE_MANAGER',
  LOAD = 'LOAD',
}

/** A page's message to the app. */
export interface FragmentMessage {
  type: string;
  invokeBy: string;
  context?: unknown;
}

/** What the app tells the page. */
export interface FragmentEvent {
  type: string;
  data: unknown;
}

const LOAD_MESSAGE: FragmentMessage = { type: 'message', invokeBy: InvokeMethod.LOAD };

/** The text of an event for the page. */
export const pipeToFragmentsEvent = (data: unknown, type: string): string =>
  JSON.stringify({ type, data } satisfies FragmentEvent);

/** Undefined for a text that belongs to the DApp API. */
export function readFragmentMessage(text: string): FragmentMessage | undefined {
  let message: Partial<FragmentMessage> | null;
  try {
    message = JSON.parse(text);
  } catch {
    return undefined;
  }
  const { type, invokeBy } = message ?? {};
  const isFragmentMessage = typeof type === 'string' && type && typeof invokeBy === 'string';
  return isFragmentMessage && Object.hasOwn(InvokeMethod, invokeBy)
    ? (message as FragmentMessage)
    : undefined;
}

/** The page view's settings that run the app's scripts in every frame before the page's own. */
export function makeFragmentsInjectBeforeLoadProps(data: unknown, services?: PageServices) {
  const script = [
    `;(function(){window.velmoraFragments=${toScriptSource(data)};})();`,
    ...(services?.pageSdkScripts ?? []),
    services?.makeNavigatorLanguageScript() ?? '',
    services?.pageClosingScript ?? '',
    `;window.addEventListener('load',function(){window.ReactNativeWebView.postMessage(${toScriptSource(JSON.stringify(LOAD_MESSAGE))});});true;`,
  ].join('');
  return {
    injectedJavaScriptBeforeContentLoaded: script,
    injectedJavaScriptBeforeContentLoadedForMainFrameOnly: false,
  };
}
