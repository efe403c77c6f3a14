/** The number in so many bytes, the lowest first. */
export function toLittleEndian(value: bigint, length: number): Uint8Array {
  let rest = value;
  return Uint8Array.from({ length }, () => {
    const byte = Number(rest & 0xffn);
    rest >>= 8n;
    return byte;
  });
}
