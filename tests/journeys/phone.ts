import { mkdirSync } from 'node:fs';
import { type BrowserContext, chromium, type Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { type LocalNetwork, startLocalNetwork } from '../../local/network';
import { chromiumPath } from './chromium';

export interface Phone {
  page: Page;
  context: BrowserContext;
  network: LocalNetwork;
  /** What the app threw since the start, and what it and the local network logged as an error. */
  errors: string[];
  /** Closes the tab and opens the app in a new one. */
  reopen(): Promise<void>;
  close(): Promise<void>;
}

const SCREENSHOTS = process.env.SCREENSHOTS;

/** People take a moment between two steps. The app drops a change of page within half a second of another. */
const HUMAN_PAUSE_MS = 600;

/** How long a slow machine may take for one step. */
const PATIENCE = 60_000;

interface PhoneOptions {
  /** That of another phone; without it the phone gets its own. */
  network?: LocalNetwork;
  /** As users get it, where the developers' short cuts are missing. */
  isRelease?: boolean;
}

/** Turns the build for developers into one for users, whose backend is the local network. */
const serveAsRelease = (context: BrowserContext) =>
  context.route('**/*.js', async (route) => {
    const response = await route.fetch();
    const code = (await response.text())
      .replace('BUILD_ENV:"DEVELOPMENT"', 'BUILD_ENV:"PRODUCTION"')
      .replace('PRODUCTION_NETWORK:void 0', 'PRODUCTION_NETWORK:location.origin');
    await route.fulfill({ response, body: code });
  });

/** The app in a fresh browser at phone size. */
export async function openPhone({ network: shared, isRelease }: PhoneOptions = {}): Promise<Phone> {
  const network = shared ?? (await startLocalNetwork({ port: 0, webDir: process.env.WEB_DIR }));
  const closeNetwork = async () => {
    if (!shared) await network.close();
  };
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
  if (isRelease) await serveAsRelease(context);
  const errors: string[] = [];
  context.on('weberror', (failure) => errors.push(String(failure.error())));
  context.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text());
  });

  const logged = vi.spyOn(console, 'error').mockImplementation((...parts) => {
    errors.push(parts.join(' '));
  });

  const openTab = async () => {
    const page = await context.newPage();
    // Comes once, over the first page of a coin.
    await page.addLocatorHandler(page.getByText('Tap here to learn more about this token.'), (tip) =>
      tip.click(),
    );
    await page.goto(network.url);
    return page;
  };
  const phone: Phone = {
    page: await openTab(),
    context,
    network,
    errors,
    async reopen() {
      await phone.page.close();
      phone.page = await openTab();
    },
    async close() {
      logged.mockRestore();
      await browser.close();
      await closeNetwork();
    },
  };
  return phone;
}

/** Lets the screen come to rest, as a person does; keeps a picture when the run asks for it (SCREENSHOTS=folder). */
export async function picture(page: Page, name: string): Promise<void> {
  // Sheets and dialogs take their time to open, and a page that has just opened takes no taps.
  await page.waitForTimeout(600);
  if (!SCREENSHOTS) return;
  mkdirSync(SCREENSHOTS, { recursive: true });
  await page.screenshot({ path: `${SCREENSHOTS}/${name}.png` });
}

/** A test with a phone of its own, on which nothing may log an error. */
export const journey = test.extend<{ phone: Phone }>({
  phone: async ({ task }, use) => {
    const phone = await openPhone();
    try {
      await use(phone);
      await picture(phone.page, `end of ${task.name}`);
      expect(phone.errors).toEqual([]);
    } finally {
      await phone.close();
    }
  },
});
