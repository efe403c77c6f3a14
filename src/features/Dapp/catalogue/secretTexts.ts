import { lastWrongMnemonicWord, splitWords } from '@/features/Common/mnemonicWords';

/** A search rarely has this many words, and more rarely only such as a phrase consists of. */
const WORDS_OF_UNFINISHED_PHRASE = 5;

function mayBePhrase(text: string): boolean {
  const count = splitWords(text).length;
  return (
    count >= 12 ||
    (count >= WORDS_OF_UNFINISHED_PHRASE && lastWrongMnemonicWord(text.toLowerCase()) === undefined)
  );
}

const isJson = (text: string): boolean => {
  try {
    return typeof JSON.parse(text) === 'object';
  } catch {
    return false;
  }
};

/** Whether the text may be a recovery phrase, a private key or a keystore, which no search may take away. */
export function mayBeSecret(input: string): boolean {
  const text = input.trim();
  return (
    mayBePhrase(text) ||
    /^(0x)?[\da-f]{64}$/i.test(text) ||
    // As Bitcoin and EOS write a private key.
    /^([1-9A-HJ-NP-Za-km-z]{51,52}|PVT_\w+)$/.test(text) ||
    isJson(text)
  );
}
