// Here the scripts run in the page alone, whose top window is the app.

export const PAGE_WINDOW = 'window';

/** Whether the page is of the host, given as a quoted text, as a condition in a script. A copy names no host. */
export const makeHostTest = (host: string): string =>
  `(location.protocol==='about:'||location.hostname===${host})`;
