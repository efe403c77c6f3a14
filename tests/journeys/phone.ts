import { mkdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import type { LocalNetwork } from '../../local/network';
import type { BrowserPhone } from './browser';
import type { Frame, Page } from './page';

/** A request that a test answers in the network's place. */
export interface Route {
  request(): { url(): string; method(): string; postData(): string | null };
  fulfill(answer: { json?: unknown; body?: string; headers?: Record<string, string> }): Promise<void>;
  /** The network's own answer. */
  fetch(): Promise<{ text(): Promise<string> }>;
  fallback(): Promise<void>;
  abort(): Promise<void>;
}

/** What the app keeps on the phone, each entry a text by its name. */
export interface Storage {
  listKeys(): Promise<string[]>;
  read(key: string): Promise<string>;
  write(key: string, text: string): Promise<void>;
  /** Removes all whose names begin like this. */
  remove(beginning: string): Promise<void>;
}

export interface Picture {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/** Runs the app: in a browser, or as the script of a phone. */
export interface Phone {
  page: Page;
  network: LocalNetwork;
  /** What the app threw since the start, and what it and the local network logged as an error. */
  errors: string[];
  storage: Storage;
  /** The web page in front. */
  frame(): Frame;
  /** Hands a link over to the app, as the system does. */
  openLink(link: string): Promise<void>;
  /** Holds a code before the open scanner: that of a text, or one in a picture of a screen. */
  scan(code: string | Buffer): Promise<void>;
  readCode(picture: Buffer): Promise<string>;
  /** The app goes to the background, and the phone's clock moves meanwhile. */
  leaveFor(seconds: number): Promise<void>;
  /** What the person chooses among the pictures of the phone once the app asks for one. */
  pickPicture(picture: Picture, ask: () => Promise<void>): Promise<void>;
  /** Only phones have a sensor for fingers or faces. From now on it finds the owner, or gets no answer. */
  touchSensor?(isOwner: boolean): void;
  /** Which of these texts the app holds in its memory. Only browsers tell. */
  findInMemory?(texts: string[]): Promise<string[]>;
  /** Only browsers change their size. */
  resize?(size: { width: number; height: number }): Promise<void>;
  /** Answers requests in the network's place; in an address `**` stands for any part. */
  answer(address: string | RegExp, handle: (route: Route) => unknown): Promise<unknown>;
  /** From the next start on, the app is one that was built with these settings. */
  configure(settings: Record<string, string>): Promise<unknown>;
  /** Ends the app and starts it anew. */
  reopen(meanwhile?: () => Promise<void>): Promise<void>;
  close(): Promise<void>;
}

export interface PhoneOptions {
  /** That of another phone; without it the phone gets its own. */
  network?: LocalNetwork;
  settings?: Record<string, string>;
}

/** The system of the phone whose script runs; in browsers there is none. */
const system = process.env.PHONE;

export async function openPhone(options: PhoneOptions = {}): Promise<Phone> {
  const { open } = system ? await import('../phone/phone') : await import('./browser');
  return open(options);
}

const SCREENSHOTS = process.env.SCREENSHOTS;

/** Lets the screen come to rest, as a person does; keeps a picture when the run asks for it (SCREENSHOTS=folder). */
export async function picture(page: Page, name: string): Promise<void> {
  // Sheets and dialogs take their time to open, and a page that has just opened takes no taps.
  await page.waitForTimeout(600);
  if (!SCREENSHOTS) return;
  mkdirSync(SCREENSHOTS, { recursive: true });
  await page.screenshot({ path: `${SCREENSHOTS}/${name}.png` });
}

async function walk<Some extends Phone>(phone: Some, name: string, use: (phone: Some) => Promise<void>) {
  try {
    await use(phone);
    await picture(phone.page, `end of ${name}`);
    expect(phone.errors).toEqual([]);
  } finally {
    await phone.close();
  }
}

/** A test with a phone of its own, on which nothing may log an error. */
export const journey = test.extend<{ phone: Phone }>({
  phone: async ({ task }, use) => walk(await openPhone(), task.name, use),
});

/** A journey through what only phones have. */
export const phoneJourney = journey.skipIf(!system);

/** A journey through what only browsers have: tabs, frames, downloads, the memory of a page. */
export const browserJourney = test
  .extend<{ phone: BrowserPhone }>({
    phone: async ({ task }, use) => {
      const { open } = await import('./browser');
      await walk(await open(), task.name, use);
    },
  })
  .skipIf(system);
