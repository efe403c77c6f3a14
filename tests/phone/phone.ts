/** The app's script as a phone runs it, in the place of the browser that the journeys use elsewhere. */
import { expect, vi } from 'vitest';
import { startLocalNetwork } from '../../local/network';
import type { Phone, PhoneOptions } from '../journeys/phone';
import { makeAnswer } from './host/answers';
import { type App, makeBelongings, startApp } from './host/app';
import type { Answer } from './host/network';
import { readCode } from './page/codes';
import { finders } from './page/finders';
import { makeFrame } from './page/frame';
import { type Hand, HUMAN_PAUSE_MS, pause } from './page/locator';
import { makePage } from './page/page';

const TIP = 'Tap here to learn more about this token.';

export async function open({ network: shared, settings = {} }: PhoneOptions = {}): Promise<Phone> {
  const network = shared ?? (await startLocalNetwork({ port: 0 }));
  const platform = process.env.PHONE === 'ios' ? 'ios' : 'android';
  const belongings = makeBelongings();
  const answers: Answer[] = [];
  const errors: string[] = [];
  const notes = new Set<string>();
  const logged = vi
    .spyOn(console, 'error')
    .mockImplementation((...parts) => void errors.push(parts.join(' ')));
  const built = { LOCAL_NETWORK: network.url, ...settings };

  const start = () => startApp({ platform, settings: built, belongings, answers, faults: errors, notes });
  let app: App = await start();
  const hand: Hand = {
    getApp() {
      // Who looks at the app opens it first.
      if (app.isAway) void app.command('moveToFront', true);
      app.isAway = false;
      return app;
    },
    faults: errors,
    notes,
    at: { x: 0, y: 0 },
    tips: [(all) => all.filter(finders.getByText(TIP))],
  };
  const page = makePage(hand);
  const { disk } = belongings;
  const entries = () => disk.find('velmora-storage');

  return {
    page,
    network,
    errors,
    storage: {
      listKeys: async () =>
        entries()
          .exec('SELECT key FROM storage')[0]
          ?.values.map(([key]) => String(key)) ?? [],
      read: async (key) =>
        String(entries().exec('SELECT value FROM storage WHERE key = ?', [key])[0]?.values[0]?.[0]),
      write: async (key, text) =>
        void entries().run('INSERT OR REPLACE INTO storage VALUES (?, ?)', [key, text]),
      remove: async (beginning) =>
        void entries().run('DELETE FROM storage WHERE substr(key, 1, ?) = ?', [beginning.length, beginning]),
    },
    frame: () => makeFrame(() => app.findWebPage()?.window),
    async openLink(link) {
      await pause(HUMAN_PAUSE_MS);
      app.isAway = false;
      await app.command('openLink', link);
    },
    async scan(code) {
      const data = typeof code === 'string' ? code : readCode(code);
      const findCamera = () => [...app.layout.nodes.values()].find(({ name }) => name.includes('ExpoCamera'));
      await expect.poll(findCamera, { timeout: 30_000 }).toBeDefined();
      const bounds = { origin: { x: 0, y: 0 }, size: { width: 1, height: 1 } };
      const event = { data, type: 'qr', cornerPoints: [], bounds };
      await app.command('event', findCamera()?.tag ?? 0, 'topBarcodeScanned', event);
    },
    readCode: async (picture) => readCode(picture),
    leaveFor: (seconds) => app.command('leave', seconds),
    async pickPicture({ name, mimeType, buffer }, ask) {
      belongings.picture = { fileName: name, mimeType, base64: buffer.toString('base64') };
      await ask();
    },
    touchSensor(isOwner) {
      belongings.isOwner = isOwner;
    },
    answer: async (address, handle) => void answers.push(makeAnswer(address, handle)),
    configure: async (values) => void Object.assign(built, values),
    async reopen(meanwhile) {
      // Who ends an app has left it before, and it stores what it holds.
      await app.command('moveToFront', false);
      await pause(HUMAN_PAUSE_MS);
      app.stop();
      await meanwhile?.();
      app = await start();
    },
    async close() {
      logged.mockRestore();
      app.stop();
      if (!shared) await network.close();
    },
  };
}
