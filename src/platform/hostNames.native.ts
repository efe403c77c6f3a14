import punycode from 'punycode/punycode.js';

const OTHER_LETTERS = /[^\0-\x7f]/;
/** Joiners tell names apart: Persian and Hindi are written with them. */
const IGNORED = /(?!\u200c|\u200d)\p{Default_Ignorable_Code_Point}/gu;
const FORBIDDEN = /[\s#%/:<>?@[\\\]^|]/;

/**
 * The host in the letters of ASCII, as browsers write it and lists of sites name it: the phones' own URLs keep all
 * letters. Empty for what is no host.
 */
export function toPlainHost(host: string): string {
  if (!OTHER_LETTERS.test(host)) return host;
  const folded = host.normalize('NFKC').replace(IGNORED, '').toLowerCase();
  return FORBIDDEN.test(folded) ? '' : punycode.toASCII(folded);
}
