/*
 * Runs the app in Chromium through Playwright and hands the journeys a phone to hold. `open`
 * starts a local network or borrows one, launches the browser, and gathers the errors of the pages
 * and of this process in one list. The phone's methods that need a tab look up `phone.page` at
 * each call, so `reopen` can put a new tab in its place. Reading pictures and stored entries
 * happens inside the page, where the image decoder and the database are. Whoever opens a phone
 * must close it.
 */
import { type BrowserContext, type Page as BrowserPage, chromium } from 'playwright-core';
import encodeQR from 'qr';
import { decodeQR } from 'qr/decode.js';
import { vi } from 'vitest';
import { startLocalNetwork } from '../../local/network';
import { chromiumPath } from './chromium';
import { findInMemory } from './memory';
import type { Phone, PhoneOptions, Storage } from './phone';
import { withSettings } from './settings';

/** The app in a browser at phone size. */
export interface BrowserPhone extends Phone {
  page: BrowserPage;
  context: BrowserContext;
}

/** People take a moment between two steps. The app drops a change of page within half a second of another. */
const HUMAN_PAUSE_MS = 600;

/** How long a slow machine may take for one step. */
const PATIENCE = 60_000;

/** Reads the code in a picture. */
async function readPicture(page: BrowserPage, image: Buffer): Promise<string> {
  // The browser decodes the picture, since Node has no decoder of its own. Only serializable
  // values reach the page, hence the data address.
  const picture = await page.evaluate(
    async (address) => {
      const bitmap = await createImageBitmap(await (await fetch(address)).blob());
      const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
      const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
      context.drawImage(bitmap, 0, 0);
      // Four bytes stand for each pixel: red, green, blue and alpha. `pixel * 4` is thus the red
      // one, so pixel 3 reads byte 12.
      const { data, width, height } = context.getImageData(0, 0, bitmap.width, bitmap.height);
      // One letter a pixel: the code is black on white.
      const shades = Array.from({ length: width * height }, (_, pixel) =>
        Number(data[pixel * 4]) < 128 ? '0' : '1',
      );
      return { shades: shades.join(''), width, height };
    },
    `data:image/png;base64,${image.toString('base64')}`,
  );
  // Makes three equal bytes of each letter, without alpha: "01" becomes 0, 0, 0, 255, 255, 255.
  const data = Uint8Array.from([...picture.shades].flatMap((shade) => Array(3).fill(255 * Number(shade))));
  return decodeQR({ ...picture, data });
}

interface Change {
  key: string;
  /** Its new text; undefined removes all entries whose names begin with the key. */
  text?: string;
}

/** The entries that the app keeps in the browser's database. */
function openStorage(getPage: () => BrowserPage): Storage {
  // Reads and changes take the same way: the change comes first, if there is one, and the answer
  // is the whole store after it.
  const access = (change?: Change) =>
    getPage().evaluate(
      (change) =>
        new Promise<[string, string][]>((resolve, reject) => {
          // Opens whatever version exists. The app must have made the database before, as the
          // store `entries` isn't created here.
          const opening = indexedDB.open('velmora-storage');
          opening.onerror = () => reject(opening.error);
          opening.onsuccess = () => {
            const transaction = opening.result.transaction('entries', 'readwrite');
            const entries = transaction.objectStore('entries');
            // Compares with undefined, so that an empty text is written as an entry and doesn't
            // count as a removal.
            if (change?.text !== undefined) entries.put(change.text, change.key);
            else if (change) entries.delete(IDBKeyRange.bound(change.key, `${change.key}\uffff`));
            // Requests of one transaction run in the order they were made, so both lists show the
            // change. Both are sorted by key, which lets the same index pair a key with its value.
            const keys = entries.getAllKeys();
            const values = entries.getAll();
            transaction.onerror = () => reject(transaction.error);
            // Waits for the whole transaction, so the change is committed when the caller goes on.
            // An open connection could block a later upgrade of the database.
            transaction.oncomplete = () => {
              opening.result.close();
              resolve(keys.result.map((key, at) => [String(key), String(values.result[at])]));
            };
          };
        }),
      change,
    );
  return {
    listKeys: async () => (await access()).map(([key]) => key),
    // A missing key reads as an empty text, just like an entry that is empty.
    read: async (key) => new Map(await access()).get(key) ?? '',
    write: async (key, text) => void (await access({ key, text })),
    remove: async (key) => void (await access({ key })),
  };
}

/** The app in a fresh browser at phone size. */
export async function open({ network: shared, settings }: PhoneOptions = {}): Promise<BrowserPhone> {
  const network = shared ?? (await startLocalNetwork({ port: 0, webDir: process.env.WEB_DIR }));
  // A network that was passed in belongs to the caller, who may have another phone on it.
  const closeNetwork = async () => {
    if (!shared) await network.close();
  };
  // If the launch fails, the caller gets no phone to close, so the network started above is closed
  // here before the error goes on.
  const browser = await chromium
    .launch({ executablePath: chromiumPath(), slowMo: HUMAN_PAUSE_MS })
    .catch(async (error) => {
      await closeNetwork();
      throw error;
    });
  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    deviceScaleFactor: 2,
    hasTouch: true,
    isMobile: true,
    locale: 'en-US',
  });
  context.setDefaultTimeout(PATIENCE);
  const errors: string[] = [];
  // Listens on the context, not on a page, so that tabs opened by `reopen` are heard too.
  context.on('weberror', (failure) => errors.push(String(failure.error())));
  context.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text());
  });

  // What code in this Node process logs as an error counts against the journey as well.
  const logged = vi.spyOn(console, 'error').mockImplementation((...parts) => {
    errors.push(parts.join(' '));
  });

  // The handler for the tip belongs to one page, so each new tab needs its own.
  const openTab = async () => {
    const page = await context.newPage();
    // Comes once, over the first page of a coin.
    await page.addLocatorHandler(page.getByText('Tap here to learn more about this token.'), (tip) =>
      tip.click(),
    );
    await page.goto(network.url);
    return page;
  };
  // Changes scripts as they load, so a call on a running app shows only after `reopen`. The route
  // added last wins and fetches the script afresh: a second call replaces the values of the first
  // and doesn't add to them.
  const configure = (values: Record<string, string>) =>
    context.route('**/*.js', async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, body: withSettings(await response.text(), values) });
    });
  // Must come before the first tab opens, or the app would start with the settings of its build.
  if (settings) await configure(settings);

  const phone: BrowserPhone = {
    page: await openTab(),
    context,
    network,
    errors,
    storage: openStorage(() => phone.page),
    configure,
    frame: () => phone.page.locator('iframe').filter({ visible: true }).last().contentFrame(),
    // A new hash doesn't reload the page. The link is encoded so that its own `&` and `=` don't
    // mix with those of the hash.
    openLink: (link) =>
      phone.page.evaluate(
        (hash) => {
          location.hash = hash;
        },
        `link=${encodeURIComponent(link)}`,
      ),
    // Goes through the file field instead of a camera. A text is first drawn as a code; a buffer
    // must already be a PNG picture, such as a screenshot.
    async scan(code) {
      const file = phone.page.getByTestId('codeReaderFile').filter({ visible: true }).last();
      const image =
        typeof code === 'string'
          ? { mimeType: 'image/gif', buffer: Buffer.from(encodeQR(code, 'gif', { scale: 4 })) }
          : { mimeType: 'image/png', buffer: code };
      await file.setInputFiles({ name: 'code', ...image });
    },
    readCode: (image) => readPicture(phone.page, image),
    // Pretends an absence without waiting. The page is hidden before the clock moves, so that the
    // app can note the true time of leaving. The shift lasts until the page is loaded anew and
    // adds up: two calls with 60 put `Date.now` 120 seconds ahead.
    leaveFor: (seconds) =>
      phone.page.evaluate((elapsed) => {
        let visibility = 'hidden';
        Object.defineProperty(document, 'visibilityState', { configurable: true, get: () => visibility });
        document.dispatchEvent(new Event('visibilitychange'));
        const { now } = Date;
        Date.now = () => now() + elapsed * 1000;
        visibility = 'visible';
        document.dispatchEvent(new Event('visibilitychange'));
      }, seconds),
    async pickPicture(picture, ask) {
      // Starts to listen before `ask` runs, since a chooser that opens during it would be missed
      // otherwise. Awaiting it here would wait forever.
      const chooser = phone.page.waitForEvent('filechooser');
      await ask();
      await (await chooser).setFiles(picture);
    },
    findInMemory: (texts) => findInMemory(phone.page, texts),
    resize: (size) => phone.page.setViewportSize(size),
    answer: (address, handle) => context.route(address, handle),
    // The new tab shares the context and so finds the stored entries, but nothing of the old
    // page's memory. During `meanwhile` the app isn't running, yet `storage` works, because the
    // database belongs to the origin.
    async reopen(meanwhile) {
      if (meanwhile) {
        // A page of the same place that isn't the app.
        await phone.page.goto(`${network.url}/images/empty.svg`);
        await meanwhile();
      }
      await phone.page.close();
      phone.page = await openTab();
    },
    async close() {
      logged.mockRestore();
      // The browser goes before the network, so that no open page asks a server that has gone.
      await browser.close();
      await closeNetwork();
    },
  };
  return phone;
}
