/** The page in a web view, by the browser driver's interface. */
import type { DOMWindow } from 'jsdom';
import { implForWrapper } from 'jsdom/lib/generated/idl/utils.js';
import type { Frame, PageElement } from '../../journeys/page';
import { fits } from './finders';
import { pause } from './locator';

/**
 * With a look every 60 ms, this makes at most about 500 looks.
 */
const PATIENCE = 30_000;
const LOOK_EVERY_MS = 60;
/**
 * Roles are found by their tags alone; a role attribute isn't looked at.
 */
const TAGS = { heading: 'h1,h2,h3', link: 'a', button: 'button' };

type Find = (document: Document) => (Element | undefined)[];

/** A person's press, which pages can tell from one that a script has made up. */
function press(element: Element, window: DOMWindow): void {
  // Scripts can't set isTrusted on an event, and dispatchEvent makes it false. So both the event
  // and the element are swapped for jsdom's inner objects, where the mark can be set and the
  // dispatch started directly.
  const event = implForWrapper(new window.MouseEvent('click', { bubbles: true, cancelable: true }));
  implForWrapper(element)._dispatch(Object.assign(event, { isTrusted: true }));
}

const textOf = (element: Element) => (element.textContent ?? '').trim();

/**
 * Nothing is looked up until a method is called. Each call, and each look while waiting, asks for
 * the window anew, so a page that loads late or is replaced is still found.
 */
function makeElement(getWindow: () => DOMWindow | null | undefined, find: Find, title: string): PageElement {
  async function get(): Promise<{ element: Element; window: DOMWindow }> {
    for (const end = Date.now() + PATIENCE; Date.now() < end; await pause(LOOK_EVERY_MS)) {
      const window = getWindow();
      // Before that, nothing hears a press.
      const isReady = window?.document.readyState === 'complete';
      // The first entry that is there wins, so the order in which `find` lists elements decides
      // which one is meant.
      const element = isReady ? find(window.document).find(Boolean) : undefined;
      if (window && element) return { element, window };
    }
    throw new Error(
      `Missing in the page: ${title}\n${getWindow()?.document.body?.textContent?.slice(0, 500)}`,
    );
  }
  return {
    innerText: async () => textOf((await get()).element),
    waitFor: async () => void (await get()),
    async click() {
      const { element, window } = await get();
      press(element, window);
    },
    // The function travels as text and is built anew in the page's window, so it can't use
    // variables from where it was written; what it needs must come as the argument. A string such
    // as "document.title" becomes the body of a function.
    async evaluate(work, argument) {
      const { element, window } = await get();
      const script = typeof work === 'string' ? `() => ${work}` : `${work}`;
      return Reflect.apply(Object(window.eval(`(${script})`)), window, [element, argument]);
    },
  };
}

export function makeFrame(getWindow: () => DOMWindow | null | undefined): Frame {
  const element = (title: string, find: Find) => makeElement(getWindow, find, title);
  return {
    locator: (selector) => element(selector, (document) => [...document.querySelectorAll(selector)]),
    // An element's text includes that of its children, so those around a match fit as well.
    // Document order lists the outer ones first; reversed, a p comes before the div around it. Of
    // several separate matches, the last in the page is taken.
    getByText: (text, { exact } = {}) =>
      element(`"${text}"`, (document) =>
        [...document.querySelectorAll('body *')].filter((one) => fits(textOf(one), text, exact)).reverse(),
      ),
    getByRole: (role, { name, exact }) =>
      element(`${role} "${name}"`, (document) =>
        [...document.querySelectorAll(TAGS[role])].filter((one) => fits(textOf(one), name, exact)),
      ),
    // Gives undefined while the frame is missing or the selector meets something without a window.
    // The search inside it then goes on waiting instead of failing.
    frameLocator: (selector) =>
      makeFrame(() => {
        const frame = getWindow()?.document.querySelector(selector);
        return frame && 'contentWindow' in frame ? Object(frame.contentWindow) : undefined;
      }),
  };
}
