import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { signingTexts } from '../src/i18n/signingTexts';
import { checkCode, checkDictionary, checkFixedTexts, findTexts, type Texts } from './textRules';

const SOURCES = 'src';
const DICTIONARIES = 'src/i18n/locales/translations';
const REFERENCE = 'en-US.json';
/** What the user signs is read here, in the built-in texts alone. */
const SIGNING = /^(features\/SignFlow|features\/Transfer\/transactionData|wallet\/signer)\b(?!.*\btest[A-Z])/;
const SIGNING_TEXTS = 'src/i18n/signingTexts.ts';

const readTexts = (file: string): Texts => JSON.parse(readFileSync(join(DICTIONARIES, file), 'utf8')).default;

const reference = readTexts(REFERENCE);
const problems = readdirSync(DICTIONARIES)
  .filter((file) => file.endsWith('.json'))
  .flatMap((file) => checkDictionary(readTexts(file), reference).map((problem) => `${file} ${problem}`));

const shownAtSigning: string[] = [];
for (const name of readdirSync(SOURCES, { recursive: true, encoding: 'utf8' }).sort()) {
  if (!/\.tsx?$/.test(name) || /\.(test|d)\.tsx?$/.test(name)) continue;
  const file = join(SOURCES, name);
  const code = readFileSync(file, 'utf8');
  problems.push(...checkCode(code, reference).map((problem) => `${file}:${problem}`));
  if (SIGNING.test(name.replaceAll('\\', '/'))) shownAtSigning.push(...findTexts(code, reference));
}
problems.push(
  ...checkFixedTexts(signingTexts, shownAtSigning).map((problem) => `${SIGNING_TEXTS} ${problem}`),
);

for (const problem of problems) console.error(problem);
if (problems.length) process.exit(1);
