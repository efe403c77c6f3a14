import { toPlainCharacters } from '@/base/text';

/** A password that was typed in plain sight on an iPhone holds typographic characters in place of plain ones. */
export async function openTyped<Result>(
  password: string,
  open: (password: string) => Promise<Result>,
): Promise<Result> {
  try {
    return await open(password);
  } catch (error) {
    const plain = toPlainCharacters(password);
    if (plain === password || (error as Error).message !== 'password_incorrect') throw error;
    return open(plain);
  }
}
