/** Makes the global object of V8 that of the phones' engine. Runs before anything else. */
const ABSENT = [
  'AsyncDisposableStack',
  'Atomics',
  'console',
  'DisposableStack',
  'FinalizationRegistry',
  'Iterator',
  'SharedArrayBuffer',
  'structuredClone',
  'SuppressedError',
  'WebAssembly',
];
const ABSENT_IN_INTL = [
  'DisplayNames',
  'ListFormat',
  'Locale',
  'PluralRules',
  'RelativeTimeFormat',
  'Segmenter',
];
const ITERATOR_HELPERS = [
  'constructor',
  'drop',
  'every',
  'filter',
  'find',
  'flatMap',
  'forEach',
  'map',
  'reduce',
  'some',
  'take',
  'toArray',
];

const drop = (owner: object, names: string[]) => {
  for (const name of names) Reflect.deleteProperty(owner, name);
};
drop(globalThis, ABSENT);
drop(Intl, ABSENT_IN_INTL);
drop(Array, ['fromAsync']);
drop(Array.prototype, ['toSorted']);
drop(Object, ['groupBy']);
drop(Map, ['groupBy']);
// The prototype that built-in iterators share is reached from an array's iterator, two steps up.
// Deleting the global `Iterator` above leaves these methods in place, so they have to go one by
// one.
drop(Object.getPrototypeOf(Object.getPrototypeOf([][Symbol.iterator]())), ITERATOR_HELPERS);

const SIGNS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

class Utf8Encoder {
  readonly encoding = 'utf-8';
  encode(text = ''): Uint8Array {
    // `encodeURIComponent` throws on half a surrogate pair, so each such half becomes U+FFFD
    // first. `unescape` then turns every %XX into one character per byte: `é` gives `%C3%A9`,
    // hence the bytes 195 and 169.
    const escaped = unescape(encodeURIComponent(String(text).replace(/\p{Surrogate}/gu, '\ufffd')));
    const bytes = new Uint8Array(escaped.length);
    for (let at = 0; at < escaped.length; at += 1) bytes[at] = escaped.charCodeAt(at);
    return bytes;
  }
  encodeInto(text: string, target: Uint8Array) {
    const bytes = this.encode(text).subarray(0, target.length);
    target.set(bytes);
    return { read: text.length, written: bytes.length };
  }
}

function toBase64(text: string): string {
  let out = '';
  for (let at = 0; at < text.length; at += 3) {
    const [a = 0, b, c] = [...text.slice(at, at + 3)].map((sign) => sign.charCodeAt(0));
    if (Math.max(a, b ?? 0, c ?? 0) > 255) throw new Error('Invalid character');
    // Three bytes make 24 bits, cut into four signs of 6. For `M` alone, 77 << 16 gives 19 and 16,
    // which is `TQ`, and the two missing bytes become `==`.
    const word = (a << 16) | ((b ?? 0) << 8) | (c ?? 0);
    out += `${SIGNS[word >> 18]}${SIGNS[(word >> 12) & 63]}`;
    out += b === undefined ? '=' : SIGNS[(word >> 6) & 63];
    out += c === undefined ? '=' : SIGNS[word & 63];
  }
  return out;
}

function fromBase64(text: string): string {
  const clean = text.replace(/\s|=+$/g, '');
  if (/[^A-Za-z0-9+/]/.test(clean)) throw new Error('Not a valid base64 encoded string length');
  let [out, word, bits] = ['', 0, 0];
  for (const sign of clean) {
    // `bits` counts those not yet written, and the mask keeps `word` from growing with the text.
    // For `TQ`, 19 and 16 make 1232 in 12 bits; 1232 >> 4 is 77, `M`, and the 4 bits left over are
    // dropped.
    word = ((word << 6) | SIGNS.indexOf(sign)) & 0xffffff;
    bits += 6;
    if (bits < 8) continue;
    bits -= 8;
    out += String.fromCharCode((word >> bits) & 255);
  }
  return out;
}

Object.assign(globalThis, {
  global: globalThis,
  HermesInternal: {
    hasPromise: () => true,
    useEngineQueue: () => true,
    enablePromiseRejectionTracker() {},
    getRuntimeProperties: () => ({
      'OSS Release Version': 'for RN',
      Build: 'Release',
      'Bytecode Version': 98,
    }),
    getInstrumentedStats: () => ({}),
  },
  TextEncoder: Utf8Encoder,
  btoa: toBase64,
  atob: fromBase64,
});

export {};
