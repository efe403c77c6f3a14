import {
  type ImageStyle,
  StyleSheet as originStyleSheet,
  Platform,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { startWindow } from './startWindow';

const DESIGN_WIDTH = 375;

type Style = ViewStyle | TextStyle | ImageStyle;
type Styles<T> = { [K in keyof T]: Style };
type AnyStyle = ViewStyle & TextStyle & ImageStyle;

const ratio = startWindow.width / DESIGN_WIDTH;

const SCALED_PROPERTIES = new Set([
  'height',
  'width',
  'maxHeight',
  'maxWidth',
  'minHeight',
  'minWidth',
  'left',
  'right',
  'top',
  'bottom',
  'margin',
  'marginLeft',
  'marginRight',
  'marginTop',
  'marginBottom',
  'marginVertical',
  'marginHorizontal',
  'padding',
  'paddingLeft',
  'paddingRight',
  'paddingTop',
  'paddingBottom',
  'paddingVertical',
  'paddingHorizontal',
  'borderWidth',
  'borderLeftWidth',
  'borderRightWidth',
  'borderTopWidth',
  'borderBottomWidth',
  'borderRadius',
  'borderBottomLeftRadius',
  'borderBottomRightRadius',
  'borderTopLeftRadius',
  'borderTopRightRadius',
  'shadowOffset',
  'shadowRadius',
  'elevation',
  'fontSize',
  'lineHeight',
  'textShadowRadius',
]);

/** Values from -1 to 1 stay: hairlines and single-point borders must not blur. */
function getScaledValue<T>(property: string, value: T): T | number {
  if (!SCALED_PROPERTIES.has(property)) return value;
  const number = Number(value);
  return number > 1 || number < -1 ? number * ratio : value;
}

function scaleStyle(style: Style): Style {
  const scaled: Record<string, unknown> = {};
  for (const [property, value] of Object.entries(style)) {
    scaled[property] = getScaledValue(property, value);
    if (property === 'fontWeight' && Platform.OS === 'android') scaled.fontFamily = 'Roboto';
  }
  return scaled;
}

/** Turns styles written for a screen 375 points wide into the device's own points. */
function create<T extends Styles<T>>(styles: T & Styles<T>): T {
  const result = Object.create(null);
  for (const name of Object.keys(styles) as (keyof T)[]) result[name] = scaleStyle(styles[name]);
  return result;
}

const EXTENDS = Symbol('extends');

type DynamicFactory<T> = (tools: { extendsStyle: (name: string) => AnyStyle }) => T & Styles<T>;

/** Like `create`, for styles that spread other styles of the same sheet; the factory runs twice. */
function dynamicCreate<T extends Styles<T>>(factory: DynamicFactory<T>): T {
  const raw: Record<string, Style & { [EXTENDS]?: string }> = factory({
    extendsStyle: (name) => ({ [EXTENDS]: name }) as AnyStyle,
  });
  const resolve = (name: string): AnyStyle => {
    if (!Object.hasOwn(raw, name)) throw new Error(`There is no style "${name}" to extend`);
    const { [EXTENDS]: extended, ...own } = raw[name] as AnyStyle & { [EXTENDS]?: string };
    return extended === undefined ? own : { ...resolve(extended), ...own };
  };
  return create(factory({ extendsStyle: resolve }));
}

export const StyleSheet = { create, dynamicCreate, getScaledValue, ratio, originStyleSheet };
