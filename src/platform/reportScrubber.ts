const REMOVED = '[removed]';

const SECRET_NAMES =
  /pass(word|phrase|code)|derived_?key|mnemonic|seed|priv(ate)?_?key|secret|key_?store|wif$|authorization|token$|cookie|signature/i;

const SECRET_TEXTS = [
  // Private keys and hashes look alike.
  /(?:0x)?[\da-f]{64,}/gi,
  // Twelve or more short words in a row: a recovery phrase.
  /\b[a-z]{3,8}(?:[\s,]+[a-z]{3,8}){11,}\b/gi,
  // Bitcoin private keys and extended private keys.
  /\b[5KLc9][1-9A-HJ-NP-Za-km-z]{50,51}\b/g,
  /\b[a-z]prv[1-9A-HJ-NP-Za-km-z]{100,}\b/g,
  // Private keys of Tezos and EOS.
  /\b(?:edsk|PVT_(?:K1|R1)_)[1-9A-HJ-NP-Za-km-z]{45,}\b/g,
  // Session keys in addresses.
  /\b(?:symKey|key|token|password|secret|auth|signature)=[^&\s"']+/gi,
  /\b(?:Bearer|Token)\s+[\w.~+/=-]{8,}/g,
];

const scrubText = (text: string): string =>
  SECRET_TEXTS.reduce((rest, pattern) => rest.replace(pattern, REMOVED), text);

/** A copy without passwords, keys, recovery phrases and access tokens. */
export function scrub<Value>(value: Value, seen = new Set<unknown>()): Value {
  if (typeof value === 'string') return scrubText(value) as Value;
  if (typeof value !== 'object' || value === null) return value;
  if (seen.has(value)) return '[circular]' as Value;
  const inner = new Set(seen).add(value);
  if (Array.isArray(value)) return value.map((item) => scrub(item, inner)) as Value;
  if (value instanceof Error) return scrubText(`${value.name}: ${value.message}`) as Value;
  return Object.fromEntries(
    Object.entries(value).map(([name, item]) => [
      name,
      SECRET_NAMES.test(name) ? REMOVED : scrub(item, inner),
    ]),
  ) as Value;
}
