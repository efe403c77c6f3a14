/** A browser has no native modules. */
export const buildModule = (_name: string): unknown => undefined;
