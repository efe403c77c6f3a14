import type { Device, HostCalls, HostQuestions } from '../protocol';

interface Answer {
  error?: string;
  code?: string;
  // biome-ignore lint/suspicious/noExplicitAny: what JSON holds; `call` gives it its type
  value?: any;
}

const global: { __device: Device; __hostCall(text: string): string; __hostNow(): number } =
  Object(globalThis);

export const device = global.__device;
export const isAndroid = device.platform === 'android';
export const now = (): number => global.__hostNow();

/** Calls the process outside, which the phone's native side is. */
export function call<Name extends keyof HostCalls>(
  name: Name,
  ...args: Parameters<HostCalls[Name]>
): ReturnType<HostCalls[Name]> {
  const { error, code, value }: Answer = JSON.parse(global.__hostCall(JSON.stringify([name, ...args])));
  if (error !== undefined) throw Object.assign(new Error(error), code && { code });
  return value;
}

const told = new Set<string>();
const once = (text: string) => !told.has(text) && Boolean(told.add(text));

export const reportFault = (text: string): void => {
  if (once(text)) call('fault', text);
};
export const reportGap = (text: string): void => {
  if (once(text)) call('gap', text);
};

const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
let lastQuestion = 0;

/** A call that is answered later. */
export function ask<Name extends keyof HostQuestions>(
  name: Name,
  ...args: Parameters<HostQuestions[Name]>
): ReturnType<HostQuestions[Name]>;
export function ask(name: keyof HostQuestions, ...args: unknown[]): Promise<unknown> {
  lastQuestion += 1;
  const id = lastQuestion;
  return new Promise((resolve, reject) => {
    waiting.set(id, { resolve, reject });
    call('ask', id, name, args);
  });
}

export function takeAnswer(id: number, error: string | null, value: unknown): void {
  const question = waiting.get(id);
  waiting.delete(id);
  if (error === null) question?.resolve(value);
  else question?.reject(new Error(error));
}
