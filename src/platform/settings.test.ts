import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';
import { settingNames } from './settings';

const root = fileURLToPath(new URL('..', import.meta.url));

test('every setting that the code reads can be set by a build', () => {
  const sources = readdirSync(root, { recursive: true, encoding: 'utf8' }).filter((name) =>
    /\.tsx?$/.test(name),
  );
  const read = sources.flatMap((name) =>
    [...readFileSync(root + name, 'utf8').matchAll(/\bsetting\(\s*'([^']+)'/g)].map(([, setting]) => setting),
  );
  expect(read.length).toBeGreaterThan(0);
  expect(read.filter((name) => name && !settingNames.includes(name))).toEqual([]);
});

test('the README tells of every setting', () => {
  const readme = readFileSync(`${root}../README.md`, 'utf8');
  const told = [...readme.matchAll(/`([A-Z\d_*]+)`/g)].map(
    ([, name = '']) => new RegExp(`^${name.replaceAll('*', '.*')}$`),
  );
  expect(settingNames.filter((name) => !told.some((pattern) => pattern.test(name)))).toEqual([]);
});
