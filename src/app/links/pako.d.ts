/**
 * Types pako's streaming Inflate, which hands unpacked text to onData in chunks.
 */
declare module 'pako' {
  export class Inflate {
    constructor(options: { to: 'string' });
    /** 0 while all is well. */
    err: number;
    push(data: Uint8Array, isLast: boolean): boolean;
    onData(chunk: string): void;
  }
}
