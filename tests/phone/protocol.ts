/** What the phone's script and the process around it say to each other: texts of JSON, one a line. */
import type { ExpoModule } from './libraries/expoModules';
import type { MethodKind } from './libraries/turboModules';

export type Platform = 'android' | 'ios';
export type Props = Record<string, unknown>;

export interface Insets {
  top: number;
  left: number;
  right: number;
  bottom: number;
}

export interface Device {
  platform: Platform;
  version: string;
  reactNative: string;
  nitro: string;
  window: { width: number; height: number; scale: number };
  insets: Insets;
  expoModules: Record<string, ExpoModule>;
  turboModules: Record<string, Record<string, MethodKind>>;
}

/** Where a view lies: in its parent (left, top, width, height) and in its window (left, top). */
export type Rect = [number, number, number, number, number, number];

export interface ViewNode {
  id: number;
  tag: number;
  name: string;
  props: Props;
  children: number[];
}

export interface HttpRequest {
  method: string;
  url: string;
  headers: [string, string][];
  data?: { string?: string; base64?: string };
  responseType?: string;
  timeout?: number;
}

export interface HttpAnswer {
  status: number;
  url: string;
  headers: [string, string][];
  body: string;
}

export interface OpenKeyboard {
  tag: number;
  top: number;
}

export interface SystemAlert {
  title?: string;
  message?: string;
  /** Its buttons from left to right: what the app knows them by, and what they say. */
  buttons: [string, string][];
}

/** One of the pictures on the phone. */
export interface StoredPicture {
  fileName: string;
  mimeType: string;
  base64: string;
}

export type SqlValue = string | number | null;
export type SqlRow = SqlValue[];

/** Calls that the script waits for. Bytes travel as Base64. */
export interface HostCalls {
  /** Answers with what has happened outside, or once the time is over. */
  wait(milliseconds: number): HostEvent[];
  done(command: number, error: string | null, value?: unknown): void;
  ask(id: number, name: keyof HostQuestions, args: unknown[]): void;

  log(level: number, text: string): void;
  /** What a phone would end the app for, refuse or not show. */
  fault(text: string, stack?: string): void;
  /** What the app asks for and this stand-in doesn't have. */
  gap(text: string): void;

  layout(root: number, fresh: ViewNode[], top: number[]): [number, ...Rect][];
  typed(tag: number, text: string): void;
  /** Where it begins, and for which field; null once it is closed. */
  keyboard(open: OpenKeyboard | null): void;
  scrolled(tag: number, x: number, y: number): void;
  refused(tag: number): void;
  /** The system moves this view from now on; where to isn't known here. */
  animated(tag: number): void;
  alert(alert: SystemAlert): void;
  /** The app that was open before this one comes back. */
  giveWay(): void;
  /** The phone's browser opens an address. */
  visit(url: string): void;
  openPage(tag: number): void;
  pageCommand(tag: number, name: string, args: unknown[]): void;
  answerPage(question: number, mayOpen: boolean): void;

  http(id: number, request: HttpRequest): void;
  httpAbort(id: number): void;
  socket(id: number, url: string, protocols: string[], headers: Record<string, string>): void;
  socketSend(id: number, data: string, isBinary: boolean): void;
  socketClose(id: number, code: number, reason: string): void;

  /** The one that the person chooses. */
  picture(): StoredPicture | null;
  /** Whether the owner's finger or face is before the sensor; null where the phone knows none. */
  isOwner(): boolean | null;
  secrets(): Record<string, string>;
  keepSecret(key: string, value: string | null): void;
  random(length: number): string;
  uuid(): string;
  utf8(data: string): string;
  digest(algorithm: string, data: string): string;
  scryptSync(...request: Parameters<HostQuestions['scrypt']>): string;
  pbkdf2Sync(...request: Parameters<HostQuestions['pbkdf2']>): string;

  sqlOpen(path: string): number;
  sqlClose(connection: number): void;
  sqlInTransaction(connection: number): boolean;
  sqlExec(connection: number, source: string): void;
  sqlPrepare(connection: number, source: string): number;
  sqlRun(
    statement: number,
    values: SqlValue[] | Record<string, SqlValue>,
  ): { first: SqlRow; changes: number; lastInsertRowId: number };
  sqlStep(statement: number): SqlRow | null;
  sqlAll(statement: number): SqlRow[];
  sqlReset(statement: number): void;
  sqlColumns(statement: number): string[];
  sqlFinalize(statement: number): void;
}

/** Calls that are answered later. */
export interface HostQuestions {
  fetch(url: string, method: string, headers: [string, string][], body: string | null): Promise<HttpAnswer>;
  scrypt(
    password: string,
    salt: string,
    settings: { N: number; r: number; p: number; length: number },
  ): Promise<string>;
  pbkdf2(
    password: string,
    salt: string,
    settings: { iterations: number; length: number; digest: string },
  ): Promise<string>;
}

/** What the person does, and what the system says. */
export interface Commands {
  start(): void;
  touch(tag: number, type: string, x: number, y: number): void;
  tap(tag: number, x: number, y: number): Promise<void>;
  focus(tag: number): void;
  blur(tag: number): void;
  write(tag: number, text: string): void;
  scroll(tag: number, distance: number): void;
  event(tag: number, type: string, payload: object): void;
  emit(name: string, payload?: unknown): void;
  /** Away and back again, while the clock moves on. */
  leave(seconds: number): void;
  moveToFront(isInFront: boolean): void;
  openLink(url: string): void;
  answerAlert(button: string): void;
}

export type HostEvent =
  | { kind: 'command'; id: number; name: keyof Commands; args: unknown[] }
  | { kind: 'answer'; id: number; error: string | null; value?: unknown }
  /** For the listeners of a native module's events. */
  | { kind: 'emit'; name: string; args: unknown[] }
  | { kind: 'view'; tag: number; type: string; payload: object }
  | { kind: 'module'; name: string; method: string; payload: object };
