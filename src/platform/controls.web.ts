// What the toolkit's controls lack in a browser: touch areas that are larger than what is drawn, and the space bar.

const FIELDS = 'input, textarea, select';
const CONTROLS = ['button', 'link', 'checkbox', 'radio', 'switch', 'tab', 'menuitem']
  .map((role) => `[role="${role}"]`)
  .concat('button', 'a[href]', FIELDS)
  .join();
const PRESSED_BY_SPACE = '[role="checkbox"], [role="radio"], [role="switch"], [role="tab"]';
const DISABLED = ':disabled, [aria-disabled="true"]';

/** The least side of a touch area. */
const LEAST_SIDE = 44;
const STEPS = [-20, -10, 0, 10, 20];

/** How far the point lies outside, along one axis; nothing when that is too far for a touch. */
function getGap(point: number, start: number, end: number): number | undefined {
  const gap = Math.max(start - point, point - end, 0);
  return gap <= Math.max((LEAST_SIDE - (end - start)) / 2, 0) ? gap : undefined;
}

/** The control whose touch area holds the point, the nearest one where several do. */
function findControl(x: number, y: number): HTMLElement | undefined {
  const around = STEPS.flatMap((dx) => STEPS.map((dy) => document.elementFromPoint(x + dx, y + dy)));
  const controls = new Set(around.map((element) => element?.closest<HTMLElement>(CONTROLS)));
  let nearest: { control: HTMLElement; distance: number } | undefined;
  for (const control of controls) {
    if (!control) continue;
    const { left, right, top, bottom } = control.getBoundingClientRect();
    const [gapX, gapY] = [getGap(x, left, right), getGap(y, top, bottom)];
    if (gapX === undefined || gapY === undefined) continue;
    const distance = Math.hypot(gapX, gapY);
    // A control within another one comes first.
    const isNearer = !nearest || distance < nearest.distance || nearest.control.contains(control);
    if (isNearer) nearest = { control, distance };
  }
  return nearest?.control;
}

document.addEventListener(
  'click',
  (event) => {
    const { target, isTrusted, detail, clientX, clientY } = event;
    // Keys and programs make clicks without a place.
    if (!isTrusted || detail === 0 || !(target instanceof Element)) return;
    const touched = target.closest(CONTROLS);
    if (touched?.matches(FIELDS)) return;
    const control = findControl(clientX, clientY);
    if (!control || control === touched || control.matches(DISABLED)) return;
    if (touched && !touched.contains(control)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (control.matches(FIELDS)) control.focus();
    else control.click();
  },
  true,
);

// A control that knows the key keeps it to itself.
document.addEventListener('keydown', (event) => {
  const { key, target, defaultPrevented } = event;
  if (key !== ' ' || defaultPrevented || !(target instanceof HTMLElement)) return;
  if (!target.matches(PRESSED_BY_SPACE) || target.matches(DISABLED)) return;
  event.preventDefault();
  if (!event.repeat) target.click();
});

export {};
