import { parse } from '@babel/parser';
import { type Expression, type Node, type ObjectExpression, traverseFast } from '@babel/types';

export type Texts = Record<string, string>;

/** One place where the code names a text. A stem is the fixed start of a key that is formed at run time. */
export interface TextUse {
  key: string;
  line: number;
  isStem?: boolean;
  /** Names of the values passed along; absent where the code alone doesn't tell. */
  options?: string[];
}

const LOOKUPS = new Set(['t', 'tt', 'hasTranslation']);
const KEY_PROPERTY = /^(text|title|label|message|desc|description|i18n)Key$/;
const PHRASE_KEY = /^[$a-zA-Z][a-zA-Z0-9]*(_\$?[a-zA-Z0-9]+)+$/;

export const placeholders = (text: string): string[] =>
  [...new Set([...text.matchAll(/\{\{(\w+)\}\}/g)].map((match) => match[1] ?? ''))].sort();

const lineOf = (node: Node): number => node.loc?.start.line ?? 0;

const propertyName = (property: ObjectExpression['properties'][number]): string | undefined => {
  if (property.type === 'SpreadElement' || property.computed) return undefined;
  if (property.key.type === 'Identifier') return property.key.name;
  return property.key.type === 'StringLiteral' ? property.key.value : undefined;
};

/** The keys that an expression can stand for; parts that are worked out elsewhere yield nothing. */
function keysIn(node: Node): TextUse[] {
  const line = lineOf(node);
  switch (node.type) {
    case 'StringLiteral':
      return [{ key: node.value, line }];
    case 'TemplateLiteral': {
      const key = node.quasis[0]?.value.cooked ?? '';
      return key ? [{ key, line, isStem: node.expressions.length > 0 }] : [];
    }
    case 'BinaryExpression':
      return node.operator === '+' ? keysIn(node.left).map((use) => ({ ...use, isStem: true })) : [];
    case 'ConditionalExpression':
      return [...keysIn(node.consequent), ...keysIn(node.alternate)];
    case 'LogicalExpression':
      return [...keysIn(node.left), ...keysIn(node.right)];
    case 'TSAsExpression':
    case 'TSSatisfiesExpression':
    case 'TSNonNullExpression':
    case 'ParenthesizedExpression':
      return keysIn(node.expression);
    default:
      return [];
  }
}

function optionNames(node?: Node): string[] | undefined {
  if (!node) return [];
  if (node.type !== 'ObjectExpression') return undefined;
  const names = node.properties.map(propertyName);
  return names.every((name) => name !== undefined) ? names : undefined;
}

/** The literals that stand side by side in a list or table: one column a property, one for plain members. */
function columns(node: Node): TextUse[][] {
  const members: (Expression | Node | null)[] =
    node.type === 'ArrayExpression'
      ? node.elements
      : node.type === 'ObjectExpression'
        ? node.properties.map((property) => (property.type === 'ObjectProperty' ? property.value : null))
        : [];
  const found = new Map<string, TextUse[]>();
  const add = (column: string, value: Node) => {
    if (value.type !== 'StringLiteral' || !PHRASE_KEY.test(value.value)) return;
    found.set(column, [...(found.get(column) ?? []), { key: value.value, line: lineOf(value) }]);
  };
  for (const member of members) {
    if (member?.type === 'ObjectExpression') {
      for (const property of member.properties) {
        if (property.type === 'ObjectProperty') add(propertyName(property) ?? '', property.value);
      }
    } else if (member) add('', member);
  }
  return [...found.values()];
}

/** Every use of a text in a source file. A table counts as a table of texts when most of it is known. */
export function findUses(code: string, texts: Texts): TextUse[] {
  const uses: TextUse[] = [];
  traverseFast(parse(code, { sourceType: 'module', plugins: ['typescript', 'jsx'] }), (node) => {
    if (
      node.type === 'CallExpression' &&
      node.callee.type === 'Identifier' &&
      LOOKUPS.has(node.callee.name)
    ) {
      const [key, values] = node.arguments;
      const options = node.callee.name === 'hasTranslation' ? undefined : optionNames(values);
      if (key) uses.push(...keysIn(key).map((use) => ({ ...use, options })));
    } else if (node.type === 'ObjectProperty' && KEY_PROPERTY.test(propertyName(node) ?? '')) {
      uses.push(...keysIn(node.value));
    } else {
      for (const column of columns(node)) {
        const known = column.filter(({ key }) => key in texts).length;
        if (known >= 2 && known / column.length >= 2 / 3) uses.push(...column);
      }
    }
  });
  return uses;
}

/** What is wrong with one use, or nothing. */
export function checkUse({ key, isStem, options }: TextUse, texts: Texts): string | undefined {
  if (isStem) {
    return Object.keys(texts).some((known) => known.startsWith(key))
      ? undefined
      : `no text begins with ${key}`;
  }
  // Keys without lower-case letters, "_" and "$" are shown as they are.
  if (!/[a-z_$]/.test(key)) return undefined;
  const text = texts[key];
  if (text === undefined) return `no text for ${key}`;
  const missing = options && placeholders(text).filter((name) => !options.includes(name));
  return missing?.length ? `${key} needs ${missing.join(', ')}` : undefined;
}

const list = (keys: string[]): string =>
  keys.slice(0, 20).join(', ') + (keys.length > 20 ? ` and ${keys.length - 20} more` : '');

/** What is wrong with a dictionary, compared with the English one. */
export function checkDictionary(texts: Texts, reference: Texts): string[] {
  const keys = Object.keys(texts);
  const referenceKeys = Object.keys(reference);
  const lacking = referenceKeys.filter((key) => !(key in texts));
  const unknown = keys.filter((key) => !(key in reference));
  const misplaced = keys.find((key, index) => key !== referenceKeys[index]);
  const empty = keys.filter((key) => typeof texts[key] !== 'string' || !texts[key].trim());
  const malformed = keys.filter((key) => /[{}]/.test(String(texts[key]).replace(/\{\{\w+\}\}/g, '')));
  const differing = keys.filter(
    (key) =>
      key in reference &&
      String(placeholders(String(texts[key]))) !== String(placeholders(reference[key] ?? '')),
  );
  return [
    lacking.length && `lacks ${list(lacking)}`,
    unknown.length && `has keys that the English one lacks: ${list(unknown)}`,
    !lacking.length && !unknown.length && misplaced && `has another order, from ${misplaced} on`,
    empty.length && `has empty texts: ${list(empty)}`,
    malformed.length && `has stray braces: ${list(malformed)}`,
    differing.length && `has other placeholders: ${list(differing)}`,
  ].filter((problem) => typeof problem === 'string');
}
