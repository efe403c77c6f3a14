/** Starts the phone's script in an engine, and serves what its native side asks for. */
import { spawn } from 'node:child_process';
import { Readable, Writable } from 'node:stream';
import { CookieJar } from 'jsdom';
import { bundlePath, ENGINE_BUILD } from '../build';
import { screens } from '../devices';
import type {
  Commands,
  HostCalls,
  HostEvent,
  HostQuestions,
  OpenKeyboard,
  Platform,
  Props,
  StoredPicture,
  SystemAlert,
} from '../protocol';
import { cryptography, slowCryptography } from './cryptography';
import { Layout } from './layout';
import { type Answer, askTests, makeFetch, serveNetwork } from './network';
import { Disk, serveSqlite } from './sqlite';
import { answerPage, WebPage } from './webPage';

/** What stays on the phone while the app isn't running. */
export interface Belongings {
  disk: Disk;
  secrets: Record<string, string>;
  cookies: CookieJar;
  picture: StoredPicture | null;
  /** Whether it is the owner who touches the sensor; null until the phone knows a finger. */
  isOwner: boolean | null;
}

export const makeBelongings = (): Belongings => ({
  disk: new Disk(),
  secrets: {},
  cookies: new CookieJar(),
  picture: null,
  isOwner: null,
});

export interface OpenAlert extends SystemAlert {
  answer(button: string): Promise<void>;
}

export interface App {
  layout: Layout;
  /** What the person has typed, by the tag of the field. */
  typed: Map<number, string>;
  keyboard: OpenKeyboard | null;
  /** How far each list is scrolled, by its tag. */
  scrolled: Map<number, [x: number, y: number]>;
  /** Modals that iOS doesn't show. */
  refused: Set<number>;
  /** Views whose present place isn't known. */
  animated: Set<number>;
  alerts: OpenAlert[];
  /** The app has given way to the one that was open before. */
  isAway: boolean;
  /**
   * Settles when the engine reports the command done or failed; rejects too if the app ends first.
   */
  command<Name extends keyof Commands>(name: Name, ...args: Parameters<Commands[Name]>): Promise<void>;
  /** The page in front. */
  findWebPage(): WebPage | undefined;
  stop(): void;
}

export interface AppOptions {
  platform: Platform;
  /** Those that the app is built with. */
  settings: Record<string, string>;
  belongings: Belongings;
  answers: Answer[];
  /** Gets what would break the app on a phone. */
  faults: string[];
  /** Gets what this stand-in lacks, and the app's warnings: they help to find a fault. */
  notes: Set<string>;
}

/** The engine's stack is smaller than that of Node. */
const STACK_KB = 900;
const WARNING = 2;

export async function startApp(options: AppOptions): Promise<App> {
  const { platform, settings, belongings, answers, faults, notes } = options;
  const files = [`${platform}.js`, 'hermes.js', 'native.js', bundlePath(platform)];
  // The files run in this order: the first sets `__device`, the second takes away what the phones'
  // engine lacks, then come the native side and the app. The short names are relative to `cwd`,
  // which `makeEngine` relies on too when it reads `hermes.js`.
  const child = spawn(process.execPath, [`--stack-size=${STACK_KB}`, 'engine.mjs', ...files], {
    cwd: ENGINE_BUILD,
    stdio: ['ignore', 'ignore', 'inherit', 'pipe', 'pipe'],
    env: { ...process.env, APP_SETTINGS: JSON.stringify(settings) },
  });
  // Pipes 3 and 4 match `TO_HOST` and `FROM_HOST` in the engine. Its standard output is ignored,
  // and its error output joins that of this process.
  const [, , , fromEngine, toEngine] = child.stdio;
  if (!(fromEngine instanceof Readable && toEngine instanceof Writable))
    throw new Error('The engine has no pipes.');

  // The engine can't be called from here: it asks, and the host answers. So what the host has to
  // say waits in this queue until the engine's next `wait`.
  const events: HostEvent[] = [];
  let wake: (() => void) | undefined;
  const tell = (event: HostEvent) => {
    events.push(event);
    wake?.();
  };

  const layout = new Layout(screens[platform].window);
  const request = makeFetch(answers);
  const connections = serveNetwork(tell, request);
  const pages = new Map<number, WebPage>();
  const commands = new Map<number, { resolve(): void; reject(error: Error): void }>();
  const typed = new Map<number, string>();
  const scrolled: App['scrolled'] = new Map();
  const refused = new Set<number>();
  const animated = new Set<number>();
  const alerts: OpenAlert[] = [];
  let isOver = false;
  let lastCommand = 0;

  const questions: HostQuestions = {
    ...slowCryptography,
    async fetch(url, method, headers, body) {
      const response = await request(url, {
        method,
        headers,
        body: body ? Buffer.from(body, 'base64') : undefined,
      });
      const bytes = Buffer.from(await response.arrayBuffer());
      return {
        status: response.status,
        url: response.url,
        headers: [...response.headers],
        body: bytes.toString('base64'),
      };
    },
  };

  const command: App['command'] = (name, ...args) =>
    new Promise((resolve, reject) => {
      if (isOver) return reject(new Error('The app has ended.'));
      lastCommand += 1;
      commands.set(lastCommand, { resolve, reject });
      tell({ kind: 'command', id: lastCommand, name, args });
    });

  // `wait` is left out since its answer may come later; the others are answered as soon as they
  // return.
  const calls: Omit<HostCalls, 'wait'> = {
    ...cryptography,
    ...serveSqlite(belongings.disk),
    ...connections,
    done(id, error) {
      const running = commands.get(id);
      // Taken out first, so that the exit of the engine rejects just the commands still open.
      commands.delete(id);
      if (error === null) running?.resolve();
      else running?.reject(new Error(error));
    },
    // Returns nothing at once; the result follows as an `answer` event with the same id, and the
    // engine isn't held up meanwhile. A failure is sent as text, since an error doesn't survive
    // JSON.
    ask(id, name, args) {
      const answer: Promise<unknown> = Reflect.apply(questions[name], undefined, args);
      answer.then(
        (value) => tell({ kind: 'answer', id, error: null, value }),
        (error) => tell({ kind: 'answer', id, error: String(error) }),
      );
    },
    // Notes are a set, so a warning that repeats is kept once, cut to 500 characters.
    log: (level, text) => void (level >= WARNING && notes.add(text.slice(0, 500))),
    fault: (text, stack = '') =>
      void faults.push(`${text}\n${stack.split('\n').slice(0, 12).join('\n')}`.trim()),
    gap: (text) => void notes.add(`not here: ${text}`),
    layout(_root, fresh, top) {
      const frames = layout.update(fresh, top);
      // This has to follow the update: `readProps` looks in the nodes that it has just renewed.
      for (const page of pages.values()) page.takeSource();
      return frames;
    },
    typed: (tag, text) => void typed.set(tag, text),
    keyboard(open) {
      // `app` is declared further down, yet set by now: the engine's calls arrive as events, after
      // `startApp` has run up to its `await`.
      app.keyboard = open;
    },
    scrolled: (tag, x, y) => void scrolled.set(tag, [x, y]),
    refused: (tag) => void refused.add(tag),
    animated: (tag) => void animated.add(tag),
    alert(alert) {
      const open: OpenAlert = {
        ...alert,
        answer(button) {
          alerts.splice(alerts.indexOf(open), 1);
          return command('answerAlert', button);
        },
      };
      alerts.push(open);
    },
    giveWay() {
      app.isAway = true;
    },
    visit: (url) => void askTests(answers, url),
    openPage(tag) {
      // Kept for when the view has left the tree, so that its page still has its last props.
      let last: Props = {};
      const readProps = () => {
        last = [...layout.nodes.values()].findLast((node) => node.tag === tag)?.props ?? last;
        return last;
      };
      const { cookies } = belongings;
      pages.set(tag, new WebPage({ tag, platform, cookies, fetch: request, tell, readProps }));
    },
    pageCommand: (tag, name, args) => pages.get(tag)?.command(name, args),
    answerPage,
    picture: () => belongings.picture,
    isOwner: () => belongings.isOwner,
    secrets: () => belongings.secrets,
    keepSecret(key, value) {
      if (value === null) delete belongings.secrets[key];
      else belongings.secrets[key] = value;
    },
  };

  const answer = (result: object) => toEngine.write(`${JSON.stringify(result)}\n`);

  /** Answers at once when something has happened, else when something happens or the time is over. */
  function wait(milliseconds: number): void {
    // Clears both the timer and `wake`, so a call to `wait` is answered once, whichever comes
    // first.
    const end = () => {
      clearTimeout(timer);
      wake = undefined;
      // `splice(0)` empties the queue as it hands it over; later events stay for the next call.
      answer({ value: events.splice(0) });
    };
    const timer = setTimeout(end, milliseconds);
    if (events.length > 0 || milliseconds <= 0) end();
    else wake = end;
  }

  function serve(line: string): void {
    const [name, ...args]: [keyof HostCalls, ...unknown[]] = JSON.parse(line);
    if (name === 'wait') wait(Number(args[0]));
    else
      try {
        // A call that returns nothing still gets a line, `{}`, because the engine is blocked until
        // one comes.
        answer({ value: Reflect.apply(calls[name], undefined, args) });
      } catch (error) {
        answer({ error: error instanceof Error ? error.message : String(error) });
      }
  }

  let parts: Buffer[] = [];
  fromEngine.on('data', (chunk: Buffer) => {
    parts.push(chunk);
    // 10 is the line feed that ends a call. The engine sends no other call before the answer, so a
    // chunk never holds parts of two. Joining the buffers before `toString` keeps a character
    // whole that was split between chunks.
    if (chunk.at(-1) !== 10) return;
    const line = Buffer.concat(parts).toString();
    parts = [];
    serve(line);
  });
  // Writing to an engine that has ended can raise this; without a listener it would be thrown in
  // this process. The `exit` listener deals with the end itself.
  toEngine.on('error', () => {});
  child.on('exit', () => {
    isOver = true;
    // Otherwise a test would wait forever for a command that nobody will report done.
    for (const { reject } of commands.values()) reject(new Error('The app has ended.'));
  });

  const app: App = {
    layout,
    typed,
    keyboard: null,
    scrolled,
    refused,
    animated,
    alerts,
    isAway: false,
    command,
    findWebPage() {
      // Pages stay in the map after their views are gone, so the newest one whose tag is still in
      // the layout counts.
      const shown = new Set([...layout.nodes.values()].map(({ tag }) => tag));
      return [...pages].findLast(([tag]) => shown.has(tag))?.[1];
    },
    stop() {
      // Set before the kill, since `exit` comes later and a command sent in between would get no
      // answer.
      isOver = true;
      child.kill('SIGKILL');
      connections.close();
      belongings.disk.unlock();
      for (const page of pages.values()) page.close();
    },
  };
  // Rejects if the engine exits before it has started the app, so the caller gets no half-started
  // one.
  await command('start');
  return app;
}
