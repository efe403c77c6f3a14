import { mkdirSync } from 'node:fs';
import { type BrowserContext, chromium, type Page } from 'playwright-core';
import { type LocalNetwork, startLocalNetwork } from '../../local/network';
import { chromiumPath } from './chromium';

export interface Phone {
  page: Page;
  context: BrowserContext;
  network: LocalNetwork;
  /** Errors that the page threw or logged since the start. */
  errors: string[];
  close(): Promise<void>;
}

const SCREENSHOTS = process.env.SCREENSHOTS;

/** The app in a fresh browser at phone size, on a local network of its own. */
export async function openPhone(size = { width: 375, height: 812 }): Promise<Phone> {
  const network = await startLocalNetwork({ port: 0, webDir: process.env.WEB_DIR });
  const browser = await chromium.launch({ executablePath: chromiumPath() }).catch(async (error) => {
    await network.close();
    throw error;
  });
  const context = await browser.newContext({
    viewport: size,
    deviceScaleFactor: 2,
    hasTouch: true,
    isMobile: true,
    locale: 'en-US',
  });
  const page = await context.newPage();
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text());
  });
  await page.goto(network.url);
  return {
    page,
    context,
    network,
    errors,
    async close() {
      await browser.close();
      await network.close();
    },
  };
}

/** Keeps a picture of the screen when the run asks for pictures (SCREENSHOTS=folder). */
export async function picture(page: Page, name: string): Promise<void> {
  if (!SCREENSHOTS) return;
  mkdirSync(SCREENSHOTS, { recursive: true });
  await page.screenshot({ path: `${SCREENSHOTS}/${name}.png` });
}
