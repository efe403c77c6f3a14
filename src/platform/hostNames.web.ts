/** Browsers write it so themselves. */
export const toPlainHost = (host: string): string => host;
