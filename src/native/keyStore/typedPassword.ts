import { toPlainCharacters } from '@/base/text';

/** What an iPhone's keyboard makes of them in a field that isn't hidden. */
const toTypographic = (plain: string): string =>
  plain
    .replace(/(^|[\s(])'/g, '$1‘')
    .replaceAll("'", '’')
    .replace(/(^|[\s(])"/g, '$1“')
    .replaceAll('"', '”')
    .replaceAll('--', '—');

async function openFirst<Result>(
  [password = '', ...others]: string[],
  open: (password: string) => Promise<Result>,
): Promise<Result> {
  try {
    return await open(password);
  } catch (error) {
    if (others.length === 0 || (error as Error).message !== 'password_incorrect') throw error;
    return openFirst(others, open);
  }
}

/** A password that was typed in plain sight on an iPhone holds typographic characters in place of plain ones. */
export function openTyped<Result>(
  password: string,
  open: (password: string) => Promise<Result>,
): Promise<Result> {
  const plain = toPlainCharacters(password);
  // Earlier versions have kept some as they were typed.
  return openFirst([...new Set([password, plain, toTypographic(plain)])], open);
}
