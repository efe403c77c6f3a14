/** Which views a locator means. */
import type { Locator, Role, Text } from '../../journeys/page';
import { isField, isText } from '../host/layout';
import { contentOf, isDisabled, isInside, nameOf, roleOf, squash, stateOf, type View } from './screen';

/** Picks from all views those that are meant. */
export type Select = (all: View[]) => View[];

/**
 * A pattern is tested on the text as it stands, while a string is compared after both sides were
 * squashed. Without `exact`, case is ignored and a part is enough: "Save" fits "Unsaved changes".
 * With it, the whole text must be equal, case included.
 */
export function fits(text: string, wanted: Text, exact = false): boolean {
  if (wanted instanceof RegExp) return wanted.test(text);
  const [one, other] = [squash(text), squash(wanted)];
  return exact ? one === other : one.toLowerCase().includes(other.toLowerCase());
}

/**
 * An option left out isn't tested, whereas false is a demand of its own: `disabled: false` takes
 * enabled views alone.
 */
interface RoleOptions {
  name?: Text;
  exact?: boolean;
  disabled?: boolean;
  checked?: boolean;
}

/**
 * Roles that views may give by more than one name. Those not listed stand for themselves.
 */
const ROLES: Partial<Record<Role, string[]>> = {
  heading: ['heading', 'header'],
  img: ['img', 'image'],
};

/**
 * Where the state says nothing of `checked`, the value of the view decides, as with switches. A
 * view with neither fits neither true nor false.
 */
const withRole =
  (role: Role, { name, exact, disabled, checked }: RoleOptions = {}) =>
  (view: View): boolean =>
    (ROLES[role] ?? [role]).includes(String(roleOf(view))) &&
    !view.isHidden &&
    !view.isSilent &&
    (name === undefined || fits(nameOf(view), name, exact)) &&
    (disabled === undefined || isDisabled(view) === disabled) &&
    (checked === undefined || (stateOf(view).checked ?? view.props.value) === checked);

/**
 * The element around a raw text is meant, not the raw text. If that counted, it could be the
 * innermost match and rule out its parent.
 */
const isWords = (view: View) => isText(view) && view.name !== 'RCTRawText';

/** The innermost element with the text. */
const withText =
  (text: Text, { exact }: { exact?: boolean } = {}) =>
  (view: View): boolean =>
    isWords(view) &&
    fits(contentOf(view), text, exact) &&
    !view.children.some((child) => isWords(child) && fits(contentOf(child), text, exact));

export const finders = {
  // A string must equal the whole id, without squashing or ignoring case.
  getByTestId: (id: Text) => (view: View) => {
    const { testID } = view.props;
    return typeof testID === 'string' && (id instanceof RegExp ? id.test(testID) : id === testID);
  },
  getByText: withText,
  getByRole: withRole,
  getByPlaceholder:
    (text: Text, { exact }: { exact?: boolean } = {}) =>
    (view: View) =>
      isField(view) && fits(String(view.props.placeholder ?? ''), text, exact),
} satisfies Partial<Record<keyof Locator, unknown>>;

/**
 * Filtering the whole list keeps the order of the screen, and a view within two of the roots still
 * comes once.
 */
export const inside = (all: View[], roots: View[]): View[] =>
  all.filter((view) => roots.some((root) => isInside(view, root)));
