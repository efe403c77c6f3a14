import { writeFileSync } from 'node:fs';
import { expect } from 'vitest';
import type { Page } from '../../journeys/page';
import { isModal } from '../host/layout';
import { drawPicture } from './codes';
import { findFaults } from './faults';
import { type Hand, HUMAN_PAUSE_MS, pause, STEP_MS, ViewLocator } from './locator';
import { findTouched, tapView, touchView } from './places';
import { describe, isVisible, readScreen, type View } from './screen';

export function makePage(hand: Hand): Page {
  const screen = new ViewLocator(hand, (all) => all.filter(({ path }) => path.length === 0), 'the screen:');
  /** The view that the finger went down on. */
  let touched: View | undefined;
  const touch = async (type: string) => {
    if (touched) await touchView(hand.getApp(), touched, type, hand.at);
  };
  const findBelow = () => findTouched(readScreen(hand.getApp()), hand.at);
  const goBack = async () => {
    expect(process.env.PHONE, 'the phone that has a back button').toBe('android');
    await pause(HUMAN_PAUSE_MS);
    const app = hand.getApp();
    // The window in front is asked first.
    const modal = readScreen(app).findLast((view) => isModal(view) && !view.isHidden);
    if (modal?.tag === undefined) await app.command('emit', 'hardwareBackPress');
    else await app.command('event', modal.tag, 'topRequestClose', {});
  };
  return {
    getByTestId: (...args) => screen.getByTestId(...args),
    getByText: (...args) => screen.getByText(...args),
    getByRole: (...args) => screen.getByRole(...args),
    getByPlaceholder: (...args) => screen.getByPlaceholder(...args),
    goBack,
    touchscreen: {
      async tap(x, y) {
        hand.at = { x, y };
        const view = findBelow();
        if (view) await tapView(hand.getApp(), view, hand.at);
      },
    },
    keyboard: { press: goBack },
    async waitForTimeout(milliseconds) {
      await pause(milliseconds);
      hand.faults.push(...findFaults(hand.getApp()));
    },
    async screenshot({ path } = { path: '' }) {
      const app = hand.getApp();
      if (path) writeFileSync(path.replace(/\.png$/, '.txt'), [describe(app), ...hand.notes].join('\n'));
      return drawPicture(...readScreen(app).filter((view) => isVisible(view) && /SvgView/.test(view.name)));
    },
    mouse: {
      async move(x, y, { steps = 1 } = {}) {
        const from = hand.at;
        for (let step = 1; step <= steps; step += 1) {
          hand.at = { x: from.x + ((x - from.x) * step) / steps, y: from.y + ((y - from.y) * step) / steps };
          await touch('topTouchMove');
        }
      },
      async down() {
        touched = findBelow();
        await touch('topTouchStart');
        // Who moves on within a frame or two has swiped.
        await pause(STEP_MS);
      },
      async up() {
        await touch('topTouchEnd');
        touched = undefined;
      },
      async wheel(_x, distance) {
        const list = findBelow()?.path.findLast(({ name }) => /ScrollView/.test(name));
        if (list?.tag === undefined) throw new Error('Nothing to scroll lies there.');
        await hand.getApp().command('scroll', list.tag, distance);
      },
    },
  };
}
