const SIGNS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const VALUES = new Uint8Array(128);
for (let at = 0; at < 64; at += 1) VALUES[SIGNS.charCodeAt(at)] = at;

export type Bytes = ArrayBuffer | ArrayBufferView<ArrayBuffer>;

/** The same memory, byte by byte. */
export const bytesOf = (source: Bytes): Uint8Array<ArrayBuffer> =>
  source instanceof ArrayBuffer
    ? new Uint8Array(source)
    : new Uint8Array(source.buffer, source.byteOffset, source.byteLength);

export function toBase64(source: Bytes): string {
  const bytes = bytesOf(source);
  const parts: string[] = [];
  for (let at = 0; at < bytes.length; at += 3) {
    const [a = 0, b, c] = [bytes[at], bytes[at + 1], bytes[at + 2]];
    const word = (a << 16) | ((b ?? 0) << 8) | (c ?? 0);
    parts.push(
      `${SIGNS[word >> 18]}${SIGNS[(word >> 12) & 63]}`,
      b === undefined ? '=' : (SIGNS[(word >> 6) & 63] ?? ''),
      c === undefined ? '=' : (SIGNS[word & 63] ?? ''),
    );
  }
  return parts.join('');
}

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const clean = text.replace(/=+$/, '');
  const bytes = new Uint8Array(Math.floor((clean.length * 3) / 4));
  const value = (at: number) => VALUES[clean.charCodeAt(at)] ?? 0;
  for (let at = 0, out = 0; at < clean.length; at += 4, out += 3) {
    const word = (value(at) << 18) | (value(at + 1) << 12) | (value(at + 2) << 6) | value(at + 3);
    // What lies behind the end is dropped.
    bytes[out] = word >> 16;
    bytes[out + 1] = word >> 8;
    bytes[out + 2] = word;
  }
  return bytes;
}
