/** What a person would see as broken: texts outside of text elements, broken words, texts and buttons without room. */
import type { App } from '../host/app';
import { isModal, isText } from '../host/layout';
import { findBrokenWord, readRuns } from '../host/text';
import { contentOf, nameOf, readScreen, roleOf, type View } from './screen';

const hasNoRoom = ({ rect: [, , width, height] }: View) => width <= 0 || height <= 0;
const isTransparent = ({ props }: View) => props.opacity === 0;
/** Views that lie over others without taking room from them, and windows. */
const isApart = ({ name, props }: View) =>
  props.position === 'absolute' || /ModalHostView|ScrollContent/.test(name);

/** Texts of one line end with dots. */
function findBroken(view: View): string | undefined {
  if (!isText(view) || view.props.numberOfLines === 1) return undefined;
  return findBrokenWord(
    readRuns(view, ({ children }) => children),
    view.rect[2],
  );
}

const placeOf = ({ path }: View) => path.findLast(({ props }) => props.testID)?.props.testID ?? 'the app';

function findFault(view: View): string | undefined {
  const isWords = view.name === 'RCTRawText' && contentOf(view).trim() !== '';
  if (isWords && !view.path.some(isText)) return 'A text outside of a text element';
  const isButton = roleOf(view) === 'button';
  if (!isButton && !(isText(view) && !view.path.some(isText) && contentOf(view).trim())) return undefined;
  if (hasNoRoom(view)) return `A ${isButton ? 'button' : 'text'} without size`;
  const flat = view.path.findLast(hasNoRoom);
  const isCutOff = flat && !view.path.slice(view.path.indexOf(flat)).some(isApart);
  if (isCutOff) return `A ${isButton ? 'button' : 'text'} in a view without size`;
  return findBroken(view) && 'A broken word';
}

const LEAST_SIGHT = 16;

/** Phones scroll the field that is typed into to where it can be seen, if its lists have such a place. */
function isOutOfSight({ rect, path }: View, keyboardTop: number): boolean {
  const around = path.slice(path.findLastIndex(isModal) + 1);
  const lists = around.filter(({ name }) => /ScrollView/.test(name)).map((list) => list.rect);
  const places = lists.length > 0 ? lists : [rect];
  const top = Math.max(0, ...places.map(([, , , , , pageY]) => pageY));
  const end = Math.min(keyboardTop, ...places.map(([, , , height, , pageY]) => pageY + height));
  return end - top < LEAST_SIGHT;
}

/** The faults of the present screen. */
export function findFaults(app: App): string[] {
  const views = readScreen(app);
  const { keyboard } = app;
  const field = views.find(({ tag }) => tag !== undefined && tag === keyboard?.tag);
  if (keyboard && field && isOutOfSight(field, keyboard.top))
    return [`A field that can't be seen while it is typed into: "${nameOf(field)}" in ${placeOf(field)}`];
  return views.flatMap((view) => {
    // What screen readers pass over may be folded away.
    const isSeen = !view.isHidden && !view.isSilent && ![view, ...view.path].some(isTransparent);
    if (view.tag === undefined || !isSeen) return [];
    const fault = findFault(view);
    return fault ? `${fault}: "${(nameOf(view) || contentOf(view)).slice(0, 60)}" in ${placeOf(view)}` : [];
  });
}
