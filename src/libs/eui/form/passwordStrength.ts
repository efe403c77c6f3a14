import { wordlist } from '@scure/bip39/wordlists/english';

export interface PasswordStrength {
  /** From 0, guessed at once, to 4, out of reach. */
  score: number;
}

const COMMON_PASSWORDS =
  'password passw0rd iloveyou letmein welcome admin login master monkey dragon sunshine princess football baseball superman batman shadow michael jordan jennifer daniel charlie freedom whatever starwars trustno secret hello wallet bitcoin ethereum crypto velmora';
const KEY_ROWS = ['`1234567890-=', 'qwertyuiop[]', "asdfghjkl;'", 'zxcvbnm,./', '1qaz2wsx3edc4rfv5tgb6yhn'];
const LOOKALIKES: Record<string, string> = {
  '@': 'a',
  '4': 'a',
  '3': 'e',
  '1': 'i',
  '0': 'o',
  $: 's',
  '5': 's',
};

/** Guesses, as powers of ten, below which a password has the score of its place. */
const LIMITS = [3, 6, 8, 10];
const LONGEST_READ = 64;

let words: Map<string, number> | undefined;

function rankOf(text: string): number | undefined {
  words ??= new Map([
    ...wordlist.map((word, index) => [word, index + 100] as const),
    ...COMMON_PASSWORDS.split(' ').map((word, index) => [word, index + 1] as const),
  ]);
  return words.get(text) ?? words.get(text.replace(/[@4310$5]/g, (sign) => LOOKALIKES[sign] ?? sign));
}

const isRun = (text: string) => {
  const step = text.charCodeAt(1) - text.charCodeAt(0);
  if (Math.abs(step) > 1) return false;
  return [...text].every((_, at) => at === 0 || text.charCodeAt(at) - text.charCodeAt(at - 1) === step);
};

const isOnKeyRow = (text: string) => {
  const reversed = [...text].reverse().join('');
  return KEY_ROWS.some((row) => row.includes(text) || row.includes(reversed));
};

/** How many guesses find the piece, were it known to be a word, a run of keys and so on. */
function guessesOf(piece: string): number {
  const text = piece.toLowerCase();
  const capitals = text === piece ? 1 : 2;
  const rank = rankOf(text);
  if (rank !== undefined) return rank * capitals;
  if (text.length >= 3 && (isRun(text) || isOnKeyRow(text))) return 15 * text.length * capitals;
  if (/^(19|20)\d\d$/.test(text)) return 120;
  return 10 ** text.length;
}

const repeatedPart = (text: string) => /^(.+?)\1+$/.exec(text)?.[1];

/** The cheapest way to put the password together from pieces, as a power of ten. */
function countDigitsOfGuesses(password: string): number {
  const repeated = repeatedPart(password);
  if (repeated) return countDigitsOfGuesses(repeated) + Math.log10(password.length / repeated.length);
  const best = [0];
  for (let end = 1; end <= password.length; end += 1) {
    let least = Number.POSITIVE_INFINITY;
    for (let start = 0; start < end; start += 1) {
      least = Math.min(least, (best[start] ?? 0) + Math.log10(guessesOf(password.slice(start, end))));
    }
    best.push(least);
  }
  return best[password.length] ?? 0;
}

export function getPasswordStrength(password: string): PasswordStrength {
  const digits = countDigitsOfGuesses(password.slice(0, LONGEST_READ));
  return { score: LIMITS.filter((limit) => digits >= limit).length };
}
