/** The toolkit's interface to the phone's views. */
import type { Props, Rect } from '../protocol';
import { call, isAndroid, now, reportFault, reportGap } from './host';
import { later, report } from './loop';
import { followModals } from './modals';

/** A view over all its versions. */
interface Family {
  tag: number;
  name: string;
  /** What the toolkit knows the view by. */
  instance: unknown;
}

/**
 * One version of a view. A clone gets a new id and its own props or children, but shares the
 * family, so tag, name and instance stay the same.
 */
export interface Node {
  id: number;
  family: Family;
  props: Props;
  children: Node[];
}

type EventHandler = (instance: unknown, type: string, event: object) => void;
type Measured = (...numbers: number[]) => void;

/**
 * Where each view stood at its last layout. Entries stay after a view has gone, so a rectangle is
 * no proof that it is on the screen; findNode tells that.
 */
const rects = new Map<number, Rect>();
const families = new Map<number, Family>();
const roots = new Map<number, Node[]>();
const NOWHERE: Rect = [0, 0, 0, 0, 0, 0];
let handler: EventHandler = () => {};
let priority = 0;
let lastNode = 0;

export const rectOf = (tag: number): Rect => rects.get(tag) ?? NOWHERE;
const rectOfNode = ({ family }: Node) => rectOf(family.tag);

export const contentOf = ({ family, props, children }: Node): string =>
  family.name === 'RCTRawText' ? String(props.text ?? '') : children.map(contentOf).join('');

/**
 * Matches the start of a name, so marginTop and paddingLeft count as well.
 */
const MEASURE =
  /^(width|height|top|left|right|bottom|margin|padding|gap|flexBasis|fontSize|lineHeight|borderRadius)/;
/**
 * '50%', '-10%', 'auto' and '12.5' pass; '12px' and '-5' don't.
 */
const LENGTH = /^(-?[\d.]+%|auto|\d+(\.\d+)?)$/;

/** What the phone's side could not read. */
function checkProps(name: string, props: Props): void {
  // Looks at the top level only; values inside objects and lists aren't checked.
  for (const [key, value] of Object.entries(props)) {
    const isUnreadable =
      typeof value === 'function' ||
      typeof value === 'symbol' ||
      Number.isNaN(value) ||
      (typeof value === 'string' && MEASURE.test(key) && !LENGTH.test(value));
    if (isUnreadable) reportFault(`${name} can't take ${String(value).slice(0, 60)} as its ${key}`);
  }
}

/** Some libraries know the phone's nodes by this. */
const IS_NATIVE = { configurable: false, enumerable: false, value: true };
function makeNode(family: Family, props: Props, children: Node[]): Node {
  lastNode += 1;
  // The mark isn't enumerable, so it stays out of Object.entries and of copies made by spreading.
  return Object.defineProperty({ id: lastNode, family, props, children }, 'REANIMATED_MAGIC_KEY', IS_NATIVE);
}

/**
 * Only the changes are checked, as the old props were checked when they came in. null or undefined
 * removes a prop: { a: 1, b: 2 } with { b: null } leaves { a: 1 }. Without changes the same object
 * is returned.
 */
function change({ family, props }: Node, changes: Props | null): Props {
  if (!changes) return props;
  checkProps(family.name, changes);
  const entries = Object.entries({ ...props, ...changes });
  return Object.fromEntries(entries.filter(([, value]) => value !== null && value !== undefined));
}

/** From the view outwards; nothing where it isn't on the screen. */
export function findPath(tag: number, nodes: Node[] = [...roots.values()].flat()): Node[] {
  for (const node of nodes) {
    const path = node.family.tag === tag ? [node] : findPath(tag, node.children);
    // The match comes first and each level adds its own node on the way out, so the result reads
    // view, parent, and so on up to the top.
    if (path.length > 0) return node.family.tag === tag ? path : [...path, node];
  }
  return [];
}
export const findNode = (tag: number): Node | undefined => findPath(tag)[0];

export function dispatch(tag: number, type: string, payload: object = {}): void {
  const family = families.get(tag);
  // A tag that was never created is passed over without a word.
  if (!family) return;
  // Holds just while the handler runs, where the toolkit asks for it: 1, the discrete priority,
  // for 'topTouchStart' or 'topChange', and 0 for 'topScroll'.
  priority = /Touch|Press|Change|Focus|Blur|Submit/.test(type) ? 1 : 0;
  try {
    // The payload is spread last, so it can replace target and timeStamp.
    handler(family.instance, type, { target: tag, timeStamp: now(), ...payload });
  } catch (error) {
    // An error in the app's handler goes to the loop's report and not to the caller, so the
    // priority is still reset below.
    report(error);
  }
  priority = 0;
}

/** What views tell of themselves once they stand. */
const onMount: Record<string, (tag: number) => void> = {};
export function whenMounted(name: string, tell: (tag: number) => void): void {
  // One callback for each name; a second one for the same name takes the place of the first.
  onMount[name] = tell;
}
for (const name of ['RCTModalHostView', 'ModalHostView'])
  whenMounted(name, (tag) => later(() => dispatch(tag, 'topShow')));
whenMounted('RNSScreen', (tag) => later(() => dispatch(tag, 'topAppear')));
whenMounted('RNCWebView', (tag) => call('openPage', tag));

const onChange: (() => void)[] = [];
/** Called whenever other views stand on the screen. */
export const whenChanged = (look: () => void): void => void onChange.push(look);

/**
 * Goes by version, while mounted goes by tag: a changed view is handed over again but isn't
 * mounted again. A node must not change once it is in here, since it won't be sent a second time.
 */
const handedOver = new WeakSet<Node>();
const mounted = new Set<number>();

/** Hands the tree over to be laid out, and tells the views that want to know. */
function commit(root: number, top: Node[]): void {
  const fresh: Node[] = [];
  const nodes: Node[] = [];
  const visit = (node: Node) => {
    nodes.push(node);
    if (!handedOver.has(node)) fresh.push(node);
    handedOver.add(node);
    node.children.forEach(visit);
  };
  top.forEach(visit);
  if (!isAndroid) followModals(top);

  // Children go over as ids, because those that haven't changed were sent with an earlier commit.
  const ids = (list: Node[]) => list.map(({ id }) => id);
  const views = fresh.map(({ id, family: { tag, name }, props, children }) => ({
    id,
    tag,
    name,
    props,
    children: ids(children),
  }));
  // Only views with an onLayout prop in this tree get the event, so the others cost no turn of the
  // loop.
  const listening = new Set(nodes.filter(({ props }) => props.onLayout).map(({ family }) => family.tag));
  for (const [tag, ...rect] of call('layout', root, views, ids(top))) {
    // The rectangles are stored before the mount callbacks and the onChange ones below, so both
    // can already measure.
    rects.set(tag, rect);
    const [x, y, width, height] = rect;
    if (listening.has(tag)) later(() => dispatch(tag, 'topLayout', { layout: { x, y, width, height } }));
  }
  for (const { family } of nodes) {
    // Tags are never taken out again, so a view is told once, even if it leaves the screen and
    // returns with the same tag.
    if (mounted.has(family.tag)) continue;
    mounted.add(family.tag);
    onMount[family.name]?.(family.tag);
  }
  // Last of all, when the tree and its rectangles are up to date. This happens after every commit,
  // whether or not views came or went.
  for (const look of onChange) look();
}

const commands: Record<string, (tag: number, args: unknown[]) => void> = {};
/** What a view does when the app tells it to. */
export function onCommand(name: string, run: (tag: number, args: unknown[]) => void): void {
  commands[name] = run;
}

/**
 * Answers at once from the last layout; a view that hasn't been laid out yet measures 0
 * throughout.
 */
export const measuring = {
  measure(node: Node, done: Measured) {
    const [x, y, width, height, pageX, pageY] = rectOfNode(node);
    done(x, y, width, height, pageX, pageY);
  },
  measureInWindow(node: Node, done: Measured) {
    const [, , width, height, pageX, pageY] = rectOfNode(node);
    done(pageX, pageY, width, height);
  },
  measureLayout(node: Node, other: Node, _fail: () => void, done: Measured) {
    const [, , width, height, pageX, pageY] = rectOfNode(node);
    // The difference of page positions works at any depth: a view at 120 on the page and another
    // at 100 give 20.
    const [, , , , left, top] = rectOfNode(other);
    done(pageX - left, pageY - top, width, height);
  },
  getBoundingClientRect(node: Node) {
    const [, , width, height, pageX, pageY] = rectOfNode(node);
    return [pageX, pageY, width, height];
  },
  setNativeProps() {},
};

const fabric = {
  createNode(tag: number, name: string, _root: number, props: Props, instance: unknown) {
    const family = { tag, name, instance };
    families.set(tag, family);
    const node = makeNode(family, {}, []);
    // change needs a node to start from, so an empty one is made first; this way the initial props
    // are checked and lose their nulls like later ones.
    node.props = change(node, props);
    return node;
  },
  // The list of children is copied, so appending to the clone leaves the earlier version as it was
  // handed over.
  cloneNode: (node: Node) => makeNode(node.family, node.props, [...node.children]),
  cloneNodeWithNewChildren: (node: Node, children: Node[] = []) =>
    makeNode(node.family, node.props, [...children]),
  cloneNodeWithNewProps: (node: Node, props: Props | null) =>
    makeNode(node.family, change(node, props), [...node.children]),
  cloneNodeWithNewChildrenAndProps: (node: Node, ...rest: [Props | null] | [Node[], Props | null]) => {
    // With a single extra argument it is the props, and the clone has no children; with two, the
    // children come first.
    const [children, props] = rest.length === 2 ? rest : [[], rest[0]];
    return makeNode(node.family, change(node, props), [...children]);
  },
  createChildSet: (): Node[] => [],
  appendChildToSet: (set: Node[], child: Node) => void set.push(child),
  appendChild: (parent: Node, child: Node) => void parent.children.push(child),
  completeRoot(root: number, set: Node[]) {
    // Set before the commit, because its callbacks look for nodes in the new tree. The copy keeps
    // the root's list apart from the toolkit's set.
    roots.set(root, [...set]);
    commit(root, set);
  },
  ...measuring,
  compareDocumentPosition: () => 0,
  findShadowNodeByTag_DEPRECATED: (tag: number) => findNode(tag) ?? null,
  findNodeAtPoint: (_node: Node, _x: number, _y: number, done: (found: null) => void) => done(null),
  setIsJSResponder() {},
  sendAccessibilityEvent() {},
  configureNextLayoutAnimation: (_config: object, onEnd?: () => void) => later(() => onEnd?.()),
  dispatchCommand({ family: { tag, name } }: Node, command: string, args: unknown[] = []) {
    // Pages live on the host's side, so their commands go there. The other commands wait a turn,
    // and a name without a registered command does nothing.
    if (name === 'RNCWebView') call('pageCommand', tag, command, args);
    else later(() => commands[command]?.(tag, args));
  },
  registerEventHandler: (callback: EventHandler) => {
    handler = callback;
  },
  unstable_DefaultEventPriority: 0,
  unstable_DiscreteEventPriority: 1,
  unstable_ContinuousEventPriority: 2,
  unstable_IdleEventPriority: 3,
  unstable_getCurrentEventPriority: () => priority,
};

/** Answers the known parts, and remembers what is asked for in vain. */
export const watchGaps = <Target extends object>(target: Target, name: string): Target =>
  new Proxy(target, {
    get(known, key) {
      // Inherited members count as known, and symbols aren't reported. The reader still gets
      // undefined for a gap.
      if (typeof key === 'string' && !(key in known)) reportGap(`${name}.${key}`);
      return Reflect.get(known, key);
    },
  });

// The toolkit finds its view manager under this global name, so this module has to be loaded
// before the toolkit looks for it.
Object.assign(globalThis, { nativeFabricUIManager: watchGaps(fabric, 'views') });
