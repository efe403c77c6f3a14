import { parse } from '@babel/parser';
import { type CallExpression, type Node, traverseFast } from '@babel/types';

export type Texts = Record<string, string>;

// What the compiler can't see: it knows the keys, but no placeholders and no dictionary beside the English one.

const LOOKUPS = new Set(['t', 'tt']);

export const placeholders = (text: string): string[] =>
  [...new Set([...text.matchAll(/\{\{(\w+)\}\}/g)].map((match) => match[1] ?? ''))].sort();

/** The keys that an expression can stand for; those that are worked out elsewhere yield nothing. */
function keysIn(node?: Node): string[] {
  switch (node?.type) {
    case 'StringLiteral':
      return [node.value];
    case 'ConditionalExpression':
      return [...keysIn(node.consequent), ...keysIn(node.alternate)];
    case 'LogicalExpression':
      return [...keysIn(node.left), ...keysIn(node.right)];
    default:
      return [];
  }
}

/** The names of the values passed along; nothing where the code alone doesn't tell. */
function valueNames(node?: Node): string[] | undefined {
  if (!node) return [];
  if (node.type !== 'ObjectExpression') return undefined;
  const names = node.properties.map((property) => {
    if (property.type === 'SpreadElement' || property.computed) return undefined;
    if (property.key.type === 'Identifier') return property.key.name;
    return property.key.type === 'StringLiteral' ? property.key.value : undefined;
  });
  return names.every((name) => name !== undefined) ? names : undefined;
}

function checkCall({ callee, arguments: [key, values], loc }: CallExpression, texts: Texts): string[] {
  if (callee.type !== 'Identifier' || !LOOKUPS.has(callee.name)) return [];
  const given = valueNames(values);
  return keysIn(key).flatMap((name) => {
    const missing = placeholders(texts[name] ?? '').filter(
      (placeholder) => given?.includes(placeholder) === false,
    );
    return missing.length > 0 ? [`${loc?.start.line}: ${name} needs ${missing.join(', ')}`] : [];
  });
}

/** The texts that a source file asks for without the values that stand in them. */
export function checkCode(code: string, texts: Texts): string[] {
  const problems: string[] = [];
  traverseFast(parse(code, { sourceType: 'module', plugins: ['typescript', 'jsx'] }), (node) => {
    if (node.type === 'CallExpression') problems.push(...checkCall(node, texts));
  });
  return problems;
}

/** The texts that a source file names anywhere: whole, or by the parts of a name that it puts together. */
export function findTexts(code: string, texts: Texts): string[] {
  const keys = Object.keys(texts);
  const found = new Set<string>();
  traverseFast(parse(code, { sourceType: 'module', plugins: ['typescript', 'jsx'] }), (node) => {
    if (node.type === 'StringLiteral' && Object.hasOwn(texts, node.value)) found.add(node.value);
    if (node.type !== 'CallExpression') return;
    const [key] = node.arguments;
    if (
      key?.type !== 'TemplateLiteral' ||
      node.callee.type !== 'Identifier' ||
      !LOOKUPS.has(node.callee.name)
    )
      return;
    const parts = key.quasis.map(({ value }) => value.raw.replace(/\W/g, '\\$&'));
    const pattern = new RegExp(`^${parts.join('.*')}$`);
    for (const name of keys) if (pattern.test(name)) found.add(name);
  });
  return [...found];
}

/** What is wrong with the list of the texts that no download may change. */
export function checkFixedTexts(listed: readonly string[], used: Iterable<string>): string[] {
  const needed = new Set(used);
  const lacking = [...needed].filter((key) => !listed.includes(key)).sort();
  const unused = listed.filter((key) => !needed.has(key));
  return [
    lacking.length && `lacks ${list(lacking)}`,
    unused.length && `has texts that no signing sheet shows: ${list(unused)}`,
  ].filter((problem) => typeof problem === 'string');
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
