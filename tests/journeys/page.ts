/** What a person sees and does, in the browser and on a phone: those parts of the browser driver's own interface. */
export type Text = string | RegExp;

interface Patience {
  /** In milliseconds. */
  timeout?: number;
}

/**
 * Conditions given together must all hold. A string fits any part of the text, whatever its case;
 * an expression allows a stricter match.
 */
interface Choice {
  hasText?: Text;
  hasNotText?: Text;
  has?: Locator;
  hasNot?: Locator;
  visible?: boolean;
}

interface Press extends Patience {
  /** From the corner of what is pressed. */
  position?: { x: number; y: number };
}

/**
 * Page and Locator both fill this in with Locator, so finders can be chained: one called on a
 * locator searches inside it.
 */
interface Finders<Found> {
  getByTestId(id: Text): Found;
  getByText(text: Text, options?: { exact?: boolean }): Found;
  getByPlaceholder(text: Text, options?: { exact?: boolean }): Found;
  getByRole(
    role: Role,
    options?: { name?: Text; exact?: boolean; disabled?: boolean; checked?: boolean },
  ): Found;
}

/**
 * A closed list, so a misspelt role fails when types are checked instead of finding nothing at run
 * time.
 */
export type Role =
  | 'alert'
  | 'alertdialog'
  | 'button'
  | 'checkbox'
  | 'dialog'
  | 'heading'
  | 'img'
  | 'link'
  | 'listitem'
  | 'progressbar'
  | 'radio'
  | 'slider'
  | 'status'
  | 'switch'
  | 'tab'
  | 'textbox';

/**
 * Describes a search, not an element already found. It looks again at each use, so it can be made
 * before the element exists and survives a redraw.
 */
export interface Locator extends Finders<Locator> {
  filter(choice?: Choice): Locator;
  or(other: Locator): Locator;
  and(other: Locator): Locator;
  first(): Locator;
  last(): Locator;
  nth(index: number): Locator;
  all(): Promise<Locator[]>;
  /**
   * Answers at once with what is there now; a test that expects a change has to poll it.
   */
  count(): Promise<number>;

  click(options?: Press): Promise<void>;
  tap(options?: Press): Promise<void>;
  /**
   * With trial, it waits until the element could be hovered but leaves the pointer where it is.
   */
  hover(options?: { trial?: boolean }): Promise<void>;
  fill(text: string): Promise<void>;
  press(key: string): Promise<void>;
  blur(): Promise<void>;
  scrollIntoViewIfNeeded(): Promise<void>;
  /**
   * Waits for visible unless told otherwise. An element that is gone also counts as hidden, while
   * detached is not met by one that is merely invisible.
   */
  waitFor(options?: Patience & { state?: 'attached' | 'detached' | 'visible' | 'hidden' }): Promise<void>;

  innerText(): Promise<string>;
  textContent(): Promise<string | null>;
  allInnerTexts(): Promise<string[]>;
  inputValue(): Promise<string>;
  isVisible(): Promise<boolean>;
  isEnabled(): Promise<boolean>;
  isDisabled(): Promise<boolean>;
  isEditable(): Promise<boolean>;
  /**
   * Null for an element that is not visible, so callers check before they calculate with it.
   */
  boundingBox(): Promise<{ x: number; y: number; width: number; height: number } | null>;
  screenshot(): Promise<Buffer>;
}

/** A part of a web page that the app shows. */
export interface PageElement {
  click(): Promise<void>;
  innerText(): Promise<string>;
  waitFor(): Promise<void>;
  /** Runs in the page. */
  evaluate<Result>(
    work: string | ((element: Element, text: string) => Result),
    text?: string,
  ): Promise<Result>;
}

export interface Frame {
  locator(selector: string): PageElement;
  getByText(text: Text, options?: { exact?: boolean }): PageElement;
  getByRole(role: 'button' | 'link' | 'heading', options: { name: string; exact?: boolean }): PageElement;
  /**
   * Gives a Frame again, so frames within frames can be reached step by step.
   */
  frameLocator(selector: string): Frame;
}

export interface Page extends Finders<Locator> {
  goBack(): Promise<unknown>;
  touchscreen: { tap(x: number, y: number): Promise<void> };
  /**
   * Other keys are refused by the type.
   */
  keyboard: { press(key: 'Escape'): Promise<void> };
  waitForTimeout(milliseconds: number): Promise<void>;
  screenshot(options?: { path: string }): Promise<Buffer>;
  /**
   * Separate calls let a test hold the press while it moves or looks at the screen.
   */
  mouse: {
    move(x: number, y: number, options?: { steps?: number }): Promise<void>;
    down(): Promise<void>;
    up(): Promise<void>;
    /** Scrolls what lies below the finger. */
    wheel(x: number, y: number): Promise<void>;
  };
}
