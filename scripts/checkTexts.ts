import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { checkCode, checkDictionary, type Texts } from './textRules';

const SOURCES = 'src';
const DICTIONARIES = 'src/i18n/locales/translations';
const REFERENCE = 'en-US.json';

const readTexts = (file: string): Texts => JSON.parse(readFileSync(join(DICTIONARIES, file), 'utf8')).default;

const reference = readTexts(REFERENCE);
const problems = readdirSync(DICTIONARIES)
  .filter((file) => file.endsWith('.json'))
  .flatMap((file) => checkDictionary(readTexts(file), reference).map((problem) => `${file} ${problem}`));

for (const name of readdirSync(SOURCES, { recursive: true, encoding: 'utf8' }).sort()) {
  if (!/\.tsx?$/.test(name) || /\.(test|d)\.tsx?$/.test(name)) continue;
  const file = join(SOURCES, name);
  problems.push(...checkCode(readFileSync(file, 'utf8'), reference).map((problem) => `${file}:${problem}`));
}

for (const problem of problems) console.error(problem);
if (problems.length) process.exit(1);
