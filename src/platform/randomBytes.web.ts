/**
 * Draws random bytes from the browser's crypto and builds UUIDs out of them.
 */
const LARGEST_REQUEST = 65_536;

export function randomBytes(length: number): Uint8Array {
  const bytes = new Uint8Array(length);
  // getRandomValues throws above 65,536 bytes: 100,000 are filled as 65,536 and 34,464, through
  // views on the same memory.
  for (let start = 0; start < length; start += LARGEST_REQUEST) {
    crypto.getRandomValues(bytes.subarray(start, start + LARGEST_REQUEST));
  }
  return bytes;
}

export function randomUUID(): string {
  // crypto.randomUUID is missing on plain http origins.
  const bytes = randomBytes(16);
  const hex = Array.from(bytes, (byte, index) => {
    // Sets the version 4 and variant bits: 0xff becomes 0x4f at index 6 and 0xbf at index 8.
    const value = index === 6 ? (byte & 0x0f) | 0x40 : index === 8 ? (byte & 0x3f) | 0x80 : byte;
    return value.toString(16).padStart(2, '0');
  }).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}
