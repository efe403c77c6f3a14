/** Hands the styles of a view to the phones' layout engine. */
import Yoga, {
  Align,
  Direction,
  Display,
  Edge,
  FlexDirection,
  Gutter,
  Justify,
  type Node,
  Overflow,
  PositionType,
  Wrap,
} from 'yoga-layout';
import type { Props } from '../protocol';

type Percent = `${number}%`;
type Length = number | Percent | undefined;
type Setter = (node: Node, value: unknown) => void;

const isPercent = (value: unknown): value is Percent => typeof value === 'string' && value.endsWith('%');
const lengthOf = (value: unknown): Length => {
  if (isPercent(value)) return value;
  return value === 'auto' ? undefined : Number(value);
};
const lengthOrAuto = (value: unknown) => (value === 'auto' ? value : lengthOf(value));

/** The engine's constant for a word: "flex-start" is FlexStart. */
function pick<Value>(values: Record<string, Value | string>, word: unknown): Value {
  const name = String(word).replace(/(^|-)(\w)/g, (_, _dash, letter: string) => letter.toUpperCase());
  const value = values[name];
  if (value === undefined || typeof value === 'string') throw new Error(`The phone knows no ${word}`);
  return value;
}

const setters: Record<string, Setter> = {
  alignContent: (node, value) => node.setAlignContent(pick(Align, value)),
  alignItems: (node, value) => node.setAlignItems(pick(Align, value)),
  alignSelf: (node, value) => node.setAlignSelf(pick(Align, value)),
  justifyContent: (node, value) => node.setJustifyContent(pick(Justify, value)),
  flexDirection: (node, value) => node.setFlexDirection(pick(FlexDirection, value)),
  flexWrap: (node, value) => node.setFlexWrap(value === 'nowrap' ? Wrap.NoWrap : pick(Wrap, value)),
  overflow: (node, value) => node.setOverflow(pick(Overflow, value)),
  position: (node, value) => node.setPositionType(pick(PositionType, value)),
  display: (node, value) => node.setDisplay(pick(Display, value)),
  direction: (node, value) =>
    node.setDirection({ ltr: Direction.LTR, rtl: Direction.RTL }[String(value)] ?? Direction.Inherit),
  flex: (node, value) => node.setFlex(Number(value)),
  flexGrow: (node, value) => node.setFlexGrow(Number(value)),
  flexShrink: (node, value) => node.setFlexShrink(Number(value)),
  flexBasis: (node, value) => node.setFlexBasis(lengthOrAuto(value)),
  aspectRatio: (node, value) => node.setAspectRatio(Number(value)),
  width: (node, value) => node.setWidth(lengthOrAuto(value)),
  height: (node, value) => node.setHeight(lengthOrAuto(value)),
  minWidth: (node, value) => node.setMinWidth(lengthOf(value)),
  minHeight: (node, value) => node.setMinHeight(lengthOf(value)),
  maxWidth: (node, value) => node.setMaxWidth(lengthOf(value)),
  maxHeight: (node, value) => node.setMaxHeight(lengthOf(value)),
  gap: (node, value) => node.setGap(Gutter.All, lengthOf(value)),
  rowGap: (node, value) => node.setGap(Gutter.Row, lengthOf(value)),
  columnGap: (node, value) => node.setGap(Gutter.Column, lengthOf(value)),
  inset: (node, value) => node.setPosition(Edge.All, lengthOf(value)),
};

const EDGES: [string, Edge][] = [
  ['', Edge.All],
  ['Horizontal', Edge.Horizontal],
  ['Vertical', Edge.Vertical],
  ['Left', Edge.Left],
  ['Right', Edge.Right],
  ['Top', Edge.Top],
  ['Bottom', Edge.Bottom],
  ['Start', Edge.Start],
  ['End', Edge.End],
];
for (const [name, edge] of EDGES) {
  setters[`margin${name}`] = (node, value) => node.setMargin(edge, lengthOrAuto(value));
  setters[`padding${name}`] = (node, value) => node.setPadding(edge, lengthOf(value));
  setters[`border${name}Width`] = (node, value) => node.setBorder(edge, Number(value));
  if (name) setters[name.toLowerCase()] = (node, value) => node.setPosition(edge, lengthOf(value));
}

export function makeStyledNode(props: Props): Node {
  const node = Yoga.Node.create();
  for (const [key, value] of Object.entries(props))
    if (value !== null && value !== undefined) setters[key]?.(node, value);
  return node;
}
