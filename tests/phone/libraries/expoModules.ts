/** Reads from the Kotlin or Swift sources of the libraries which Expo modules a build has, and what each offers. */
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Platform } from '../protocol';
import { listFiles, read } from './files';

export interface ExpoFunction {
  isAsync: boolean;
  /** Missing where the sources don't tell. */
  parameters?: string[];
}

interface ExpoClass {
  functions: Record<string, ExpoFunction>;
}

interface ExpoView extends ExpoClass {
  name?: string;
  nativeClass?: string;
  props: string[];
  events: string[];
}

export interface ExpoModule extends ExpoClass {
  constants: string[];
  properties: string[];
  classes: Record<string, ExpoClass>;
  views: ExpoView[];
}

const DEFINITION =
  /^\s*(?:return\s+)?(AsyncFunction|Function|StaticAsyncFunction|StaticFunction|Constants?|Property|Events|Prop|OptionalProp|PropGroup|View|Class|Name|ViewName)\b\s*(?:<[^({]*>)?\s*[({]/;

const quoted = (text: string): string[] => [...text.matchAll(/"([^"]+)"/g)].map(([, name = '']) => name);

/** Cuts at the commas that lie in no brackets. */
function splitParameters(text: string): string[] {
  let depth = 0;
  const parts = [''];
  for (const sign of text) {
    if ('<(['.includes(sign)) depth += 1;
    if ('>)]'.includes(sign)) depth -= 1;
    if (sign === ',' && depth === 0) parts.push('');
    else parts.push((parts.pop() ?? '') + sign);
  }
  return parts.map((part) => part.trim()).filter(Boolean);
}

/** The parameters of the function that follows. */
function readParameters(text: string, platform: Platform): string[] | undefined {
  const match =
    platform === 'ios'
      ? /^[^{]*\{\s*(?:@\w+\s*)*(?:\[[^\]]*\]\s*)?\(([^{}]*?)\)\s*(?:throws|async|->|in)/.exec(text)
      : /^[^{]*\{\s*(\w+\s*:\s*[^{}]*?)->/.exec(text);
  if (!match) return undefined;
  return splitParameters(match[1] ?? '').filter((one) => !/:\s*(Promise|JavaScriptRuntime)\b/.test(one));
}

/** The sources of a package; some name their module or its events by a constant that stands elsewhere. */
class Sources {
  readonly files: string[];
  constructor(
    folder: string,
    readonly platform: Platform,
  ) {
    this.files = listFiles(
      join(folder, platform),
      platform === 'ios' ? /\.swift$/ : /\.kt$/,
      /test|Pods|build$|spm/i,
    ).map(read);
  }
  findConstant(name: string): string[] {
    const value = new RegExp(`\\b${name}\\b[^=\\n]*=\\s*(?:arrayOf\\(|\\[)?\\s*((?:[^"\\n]*"[^"]*",?\\s*)+)`);
    return quoted(this.files.map((file) => value.exec(file)?.[1]).find(Boolean) ?? '');
  }
}

function readModule(source: string, sources: Sources): [string, ExpoModule] {
  const { platform } = sources;
  const lines = source.split('\n');
  const className = /class\s+(\w+)/.exec(source)?.[1] ?? '';
  const module: ExpoModule = { functions: {}, constants: [], properties: [], classes: {}, views: [] };
  let name = className.replace(/Module$/, '');
  /** The class or view that the lines speak of, which ends where its bracket stands. */
  let inner: { part: ExpoClass | ExpoView; indent: number } | undefined;

  lines.forEach((line, at) => {
    const indent = line.search(/\S/);
    if (inner && indent >= 0 && indent <= inner.indent && /^\s*\}/.test(line)) inner = undefined;
    const kind = DEFINITION.exec(line)?.[1];
    if (!kind) return;
    const rest = lines.slice(at, at + 12).join('\n');
    const [first] = quoted(line);
    const inBrackets = rest.slice(rest.indexOf('(') + 1, rest.indexOf(')'));
    const view = inner && 'props' in inner.part ? inner.part : undefined;

    if (/Function$/.test(kind) && first) {
      const isAsync = kind.includes('Async') || line.includes('Coroutine');
      const parameters = readParameters(rest.slice(rest.indexOf(first)), platform);
      // The first is the object or view that the script calls it on.
      if (inner && !kind.startsWith('Static')) parameters?.shift();
      (inner?.part ?? module).functions[first] = { isAsync, parameters };
    } else if (kind === 'Name' || kind === 'ViewName') {
      const given = first ?? sources.findConstant(/(\w+)\s*\)/.exec(line)?.[1] ?? '')[0];
      if (view) view.name = given;
      else name = given ?? name;
    } else if (kind === 'Constant' && first) module.constants.push(first);
    else if (kind === 'Constants') {
      const end = lines.findIndex(
        (one, index) => index > at && one.search(/\S/) === indent && /^\s*[)}\]]/.test(one),
      );
      const block = lines.slice(at, Math.max(end, at + 1)).join('\n');
      module.constants.push(
        ...[...block.matchAll(/"(\w+)"(?:\s*:|\s+to\b)/g)].map(([, constant = '']) => constant),
      );
    } else if (kind === 'Property' && first && !inner) module.properties.push(first);
    else if (kind === 'Events') {
      const names = quoted(inBrackets);
      const constants = [...inBrackets.matchAll(/(\w+)\s*(?:,|$)/g)].map(([, one = '']) => one);
      view?.events.push(
        ...(names.length > 0 ? names : constants.flatMap((one) => sources.findConstant(one))),
      );
    } else if (kind === 'Class') {
      const own = first ?? /Class\(\s*(\w+)/.exec(line)?.[1] ?? '';
      const part = { functions: {} };
      module.classes[own] = part;
      inner = { part, indent };
    } else if (kind === 'View') {
      const nativeClass = /View\((\w+)/.exec(line)?.[1];
      const part: ExpoView = { nativeClass, functions: {}, props: [], events: [] };
      module.views.push(part);
      inner = { part, indent };
    } else if (/Prop/.test(kind))
      view?.props.push(
        ...quoted(kind === 'PropGroup' ? inBrackets : line).slice(0, kind === 'PropGroup' ? undefined : 1),
      );
  });
  return [name, module];
}

interface ModuleConfig {
  apple?: { modules?: (string | { class: string })[] };
  ios?: ModuleConfig['apple'];
  android?: ModuleConfig['apple'];
}

function readPackage(folder: string, platform: Platform): [string, ExpoModule][] {
  const config: ModuleConfig = JSON.parse(read(join(folder, 'expo-module.config.json')));
  const listed = (platform === 'ios' ? (config.apple ?? config.ios) : config.android)?.modules ?? [];
  const wanted = listed.map((one) => (typeof one === 'string' ? one : one.class).split('.').pop());
  const sources = new Sources(folder, platform);
  return sources.files
    .filter((source) => /\bModuleDefinition\b|definition\(\)/.test(source))
    .filter((source) => wanted.includes(/class\s+(\w+)[^\n]*\bModule\b/.exec(source)?.[1]))
    .map((source) => readModule(source, sources));
}

export function readExpoModules(nodeModules: string, platform: Platform): Record<string, ExpoModule> {
  const packages = readdirSync(nodeModules).flatMap((name) =>
    name.startsWith('@') ? readdirSync(join(nodeModules, name)).map((one) => join(name, one)) : name,
  );
  const folders = packages.map((name) => join(nodeModules, name));
  const withModules = folders.filter((folder) => existsSync(join(folder, 'expo-module.config.json')));
  return Object.fromEntries(withModules.flatMap((folder) => readPackage(folder, platform)));
}
