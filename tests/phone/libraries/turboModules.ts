/** Reads from the libraries' specifications which native modules of the toolkit exist, and their methods. */
import { join } from 'node:path';
import { listFiles, read } from './files';

export type MethodKind = 'event' | 'promise' | 'value';

const FOLDERS = [
  'react-native/src/private',
  'react-native/Libraries',
  '@react-native-community/netinfo/src',
  '@react-native-community/slider/src',
  '@sentry/react-native/src',
  'react-native-gesture-handler/src',
  'react-native-get-random-values',
  'react-native-nitro-modules/src',
  'react-native-quick-base64/src',
  'react-native-reanimated/src',
  'react-native-safe-area-context/src',
  'react-native-screens/src',
  'react-native-svg/src',
  'react-native-view-shot/src',
  'react-native-webview/src',
  'react-native-worklets/src',
];
const SOURCES = /^(?!.*\.(web|test)\.).*\.(js|ts|tsx)$/;
const SKIPPED = /^(__tests__|__mocks__|node_modules|web|android|ios|macos|cpp|dist|lib|build)$/;

const NAME = /TurboModuleRegistry\s*\.\s*get(?:Enforcing)?\s*(?:<[^(]*>)?\s*\(\s*['"]([^'"]+)['"]/g;
const SPEC = /interface Spec\b[^{]*extends\s+[^{]*TurboModule[^{]*\{/;

/** The members of the interface whose bracket has just opened. */
function readMembers(text: string): string[] {
  const members = [''];
  let depth = 0;
  for (const [at, sign] of [...text].entries()) {
    if ('{(<['.includes(sign)) depth += 1;
    if ('})]'.includes(sign) || (sign === '>' && text[at - 1] !== '=')) depth -= 1;
    if (depth < 0) break;
    if (depth === 0 && /[;,]/.test(sign)) members.push('');
    else members.push((members.pop() ?? '') + sign);
  }
  return members;
}

function readMethod(member: string): [string, MethodKind][] {
  const [, name, type = ''] = /^\s*(?:readonly\s+|\+)?(\w+)\??\s*([:(][\s\S]*)$/.exec(member) ?? [];
  if (!name) return [];
  if (/^:\s*[\w.]*EventEmitter</.test(type)) return [[name, 'event']];
  return [[name, /(?:=>|\)\s*:)\s*\??Promise\b/.test(type) ? 'promise' : 'value']];
}

export function readTurboModules(nodeModules: string): Record<string, Record<string, MethodKind>> {
  const found: Record<string, Record<string, MethodKind>> = {};
  for (const file of FOLDERS.flatMap((folder) => listFiles(join(nodeModules, folder), SOURCES, SKIPPED))) {
    const source = read(file).replace(/\/\*[\s\S]*?\*\/|\/\/[^\n]*/g, '');
    const spec = SPEC.exec(source);
    if (!spec) continue;
    const methods = readMembers(source.slice(spec.index + spec[0].length)).flatMap(readMethod);
    for (const [, name = ''] of source.matchAll(NAME))
      found[name] = { ...found[name], ...Object.fromEntries(methods) };
  }
  return found;
}
