/** Finds views and touches them, as the browser driver does with elements. */
import { expect } from 'vitest';
import type { Locator } from '../../journeys/page';
import type { App } from '../host/app';
import { isField } from '../host/layout';
import { drawPicture } from './codes';
import { findFaults } from './faults';
import { finders, fits, inside, type Select } from './finders';
import { findCover, middleOf, type Point, tapView } from './places';
import { contentOf, describe, isDisabled, isVisible, linesOf, readScreen, textIn, type View } from './screen';

/**
 * One hand is shared by a locator and all that are narrowed from it, so faults and the place of
 * the finger add up over the steps of a journey.
 */
export interface Hand {
  getApp(): App;
  faults: string[];
  /** What helps to find a fault. */
  notes: Set<string>;
  /** Where the finger is. */
  at: Point;
  /** Comes over a page once, and is sent away by whoever uses the page. */
  tips: Select[];
}

/** People take a moment for a new page. The app drops a change of page within half a second of another. */
export const HUMAN_PAUSE_MS = 600;
/** Between two steps on a page that they know. */
export const STEP_MS = 100;
/** How long a slow machine may take for one step. */
const PATIENCE = 60_000;
const LOOK_EVERY_MS = 60;
/** What has moved away on the phone may still lie there here: where animations lead isn't known. */
const COVERED_MS = 4000;

export const pause = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

type Options<Name extends keyof Locator> = Parameters<Locator[Name]>[0];

/**
 * Holds a way to choose views, never the views themselves. Each look reads the screen anew, so a
 * locator can be made before its view exists and stays usable after the screen has changed.
 */
export class ViewLocator implements Locator {
  constructor(
    readonly hand: Hand,
    readonly select: Select,
    readonly title: string,
  ) {}

  /**
   * The new choice gets the whole screen besides the chosen views, because looking inside a view
   * or joining with another locator needs both.
   */
  #narrow(title: string, select: (chosen: View[], all: View[]) => View[]): ViewLocator {
    return new ViewLocator(this.hand, (all) => select(this.select(all), all), `${this.title} ${title}`);
  }
  #within(title: string, test: (view: View) => boolean): ViewLocator {
    return this.#narrow(title, (chosen, all) => inside(all, chosen).filter(test));
  }
  getByTestId: Locator['getByTestId'] = (id) => this.#within(`#${id}`, finders.getByTestId(id));
  getByText: Locator['getByText'] = (text, options) =>
    this.#within(`"${text}"`, finders.getByText(text, options));
  getByPlaceholder: Locator['getByPlaceholder'] = (text, options) =>
    this.#within(`placeholder "${text}"`, finders.getByPlaceholder(text, options));
  getByRole: Locator['getByRole'] = (role, options) =>
    this.#within(`${role} ${options?.name ?? ''}`, finders.getByRole(role, options));

  /**
   * All given conditions must hold. Lines are joined with spaces, so "Total" above "5" fits "Total
   * 5". For `has` and `hasNot`, the other locator chooses from the whole screen, and what it finds
   * counts if it lies inside the view.
   */
  filter({ visible, hasText, hasNotText, has, hasNot }: Options<'filter'> = {}): ViewLocator {
    const holds = (view: View, other: Locator, all: View[]) =>
      inside(selectOf(other)(all), [view]).length > 0;
    return this.#narrow(hasText ? `with "${hasText}"` : '', (chosen, all) =>
      chosen.filter(
        (view) =>
          (visible === undefined || isVisible(view) === visible) &&
          (hasText === undefined || fits(linesOf(view).join(' '), hasText)) &&
          (hasNotText === undefined || !fits(linesOf(view).join(' '), hasNotText)) &&
          (!has || holds(view, has, all)) &&
          (!hasNot || !holds(view, hasNot, all)),
      ),
    );
  }
  /**
   * Going through the whole screen restores its order and drops doubles: b, c or a, b gives a, b,
   * c.
   */
  or(other: Locator): ViewLocator {
    return this.#narrow('or another', (chosen, all) => {
      const both = new Set([...chosen, ...selectOf(other)(all)]);
      return all.filter((view) => both.has(view));
    });
  }
  /**
   * Views are compared by identity. That works because both choices are made from the same reading
   * of the screen.
   */
  and(other: Locator): ViewLocator {
    return this.#narrow('and another', (chosen, all) => {
      const others = new Set(selectOf(other)(all));
      return chosen.filter((view) => others.has(view));
    });
  }
  first = () => this.nth(0);
  last = () => this.nth(-1);
  /**
   * For -1 the end must be left open, as slice(-1, 0) would be empty. An index beyond the list
   * gives an empty choice rather than an error, so waiting for it is possible.
   */
  nth(index: number): ViewLocator {
    return this.#narrow(`(${index})`, (chosen) => chosen.slice(index, index === -1 ? undefined : index + 1));
  }
  /**
   * Doesn't wait. The locators go by position, so after a change of the list they may mean other
   * views.
   */
  all = async () => this.now().map((_view, index) => this.nth(index));
  count = async () => this.now().length;

  now(): View[] {
    return this.select(readScreen(this.hand.getApp()));
  }

  /**
   * Tests before looking at the clock, so what is already true passes with any timeout. The error
   * describes the screen as it was when patience ran out.
   */
  async #wait(what: string, test: () => boolean, timeout = PATIENCE): Promise<void> {
    const end = Date.now() + timeout;
    while (!test()) {
      if (Date.now() > end) throw new Error(`${what}: ${this.title}\n${describe(this.hand.getApp())}`);
      await pause(LOOK_EVERY_MS);
    }
  }
  /**
   * Takes the first view that passes, even if several do. An undefined timeout falls back to the
   * usual patience.
   */
  async #find(test: (view: View) => boolean = () => true, timeout?: number): Promise<View> {
    let found: View | undefined;
    await this.#wait(
      'Missing',
      () => {
        found = this.now().find(test);
        return found !== undefined;
      },
      timeout,
    );
    if (!found) throw new Error(`Missing: ${this.title}`);
    return found;
  }
  /**
   * One fitting view is enough for the first two states. For the others no view may remain: none
   * at all for `detached`, none visible otherwise.
   */
  async waitFor({ state = 'visible', timeout }: Options<'waitFor'> = {}): Promise<void> {
    if (state === 'visible') await this.#find(isVisible, timeout);
    else if (state === 'attached') await this.#find(undefined, timeout);
    else
      await this.#wait(
        'Still there',
        () => !this.now().some((view) => state === 'detached' || isVisible(view)),
        timeout,
      );
  }

  /** Waits until the view is there, has come to rest and lies under nothing else, as a person does. */
  async #reach(timeout = PATIENCE): Promise<View> {
    // Gives the step before this one time to change the layout, so that the check of changedAt
    // below can notice it.
    await pause(STEP_MS);
    // Each change of the layout starts the pause again: after a change at 1000, the page counts as
    // known from 1600 on.
    const isPageKnown = () => Date.now() >= this.hand.getApp().layout.changedAt + HUMAN_PAUSE_MS;
    await this.#wait('No rest', isPageKnown);
    // Has to come before the search, since a tip may cover the view. Its tap can change the page,
    // which is why isReady asks again whether the page is known.
    await this.#sendTipsAway();
    const end = Date.now() + COVERED_MS;
    // The costly search for a cover comes last. After COVERED_MS a cover no longer counts, but the
    // other conditions still do.
    const isReady = (view: View) =>
      isPageKnown() &&
      isVisible(view) &&
      !isDisabled(view) &&
      (Date.now() > end || !findCover(readScreen(this.hand.getApp()), view));
    const view = await this.#find(isReady, timeout);
    // Faults are gathered before the touch, while the page is still the one that was looked at.
    // They don't stop the step, and a fault seen at two steps is listed twice.
    this.hand.faults.push(...findFaults(this.hand.getApp()));
    return view;
  }
  async #sendTipsAway(): Promise<void> {
    const app = this.hand.getApp();
    // The screen is read for each tip, because sending one away changes it. A locator that means
    // the tip itself must leave it there, or its own click would find nothing; this is told by the
    // identity of the select function.
    for (const select of this.hand.tips) {
      const tip = select(readScreen(app)).find(isVisible);
      if (tip?.tag === undefined || this.select === select) continue;
      await tapView(app, tip);
      await pause(HUMAN_PAUSE_MS);
    }
  }

  async click({ timeout, position }: Options<'click'> = {}): Promise<void> {
    const app = this.hand.getApp();
    const view = await this.#reach(timeout);
    // A view that brings its own press is done with that; the position and the focus below don't
    // apply to it.
    if (view.press) return view.press();
    const [, , , , left, top] = view.rect;
    // The position counts from the view's upper left corner: 5, 10 in a view at 20, 100 is a tap
    // at 25, 110.
    await tapView(app, view, position && { x: left + position.x, y: top + position.y });
    if (isField(view) && view.tag !== undefined) await app.command('focus', view.tag);
  }
  tap = (options?: Options<'tap'>) => this.click(options);
  /**
   * Sends nothing to the app; it just notes the place for whoever reads `at`.
   */
  async hover(): Promise<void> {
    this.hand.at = middleOf(await this.#reach());
  }

  /**
   * Accepts the field itself or something around it, and then takes the first field inside. That
   * inner search doesn't wait. As a field without a tag throws here, the callers' default of 0 is
   * never used.
   */
  async #findField(): Promise<View> {
    const view = await this.#reach();
    const field = isField(view) ? view : inside(readScreen(this.hand.getApp()), [view]).find(isField);
    if (field?.tag === undefined) throw new Error(`No field: ${this.title}`);
    return field;
  }
  async fill(text: string): Promise<void> {
    const { tag = 0, props } = await this.#findField();
    // The app's limit is applied here: with a maxLength of 4, "12345" is written as "1234".
    // Without a limit, slice takes the whole text.
    const most = typeof props.maxLength === 'number' ? props.maxLength : undefined;
    await this.hand.getApp().command('write', tag, text.slice(0, most));
  }
  async press(key: string): Promise<void> {
    const { tag = 0 } = await this.#findField();
    expect(key, 'the one key that phones tell of').toBe('Enter');
    // The event carries the text that the field holds at that moment, so `fill` has to come first.
    await this.hand.getApp().command('event', tag, 'topSubmitEditing', { text: await this.inputValue() });
  }
  async blur(): Promise<void> {
    const { tag = 0 } = await this.#findField();
    await this.hand.getApp().command('blur', tag);
  }
  /**
   * Waits for the view to be there and moves nothing.
   */
  async scrollIntoViewIfNeeded(): Promise<void> {
    await this.#find();
  }

  innerText = async () => linesOf(await this.#find()).join('\n');
  textContent = async () => contentOf(await this.#find());
  allInnerTexts = async () => this.now().map((view) => linesOf(view).join('\n'));
  /**
   * Looks for a field inside if the view isn't one, and reads the view itself if there is none.
   */
  async inputValue(): Promise<string> {
    const view = await this.#find();
    const app = this.hand.getApp();
    return textIn(app, isField(view) ? view : (inside(readScreen(app), [view]).find(isField) ?? view));
  }
  /**
   * Answers at once, with false for a missing view. The questions below wait for the view and
   * throw if it doesn't come.
   */
  isVisible = async () => this.now().some(isVisible);
  isEnabled = async () => !isDisabled(await this.#find());
  isDisabled = async () => isDisabled(await this.#find());
  /**
   * Only an explicit false counts; a view that doesn't say is taken as editable.
   */
  isEditable = async () => (await this.#find()).props.editable !== false;
  async boundingBox() {
    // The last two numbers are the place on the page; the first two are passed over.
    const [, , width, height, x, y] = (await this.#find()).rect;
    return { x, y, width, height };
  }
  screenshot = async () => drawPicture(await this.#find());
}

/**
 * Choices can be combined only between locators that work on views, so another implementation is
 * refused with an error.
 */
function selectOf(locator: Locator): Select {
  if (locator instanceof ViewLocator) return locator.select;
  throw new Error('A locator of another page');
}
