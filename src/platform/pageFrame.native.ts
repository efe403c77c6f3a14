// For the scripts that run in every frame of a page.

/** The page around the frame. A frame of another site fails when it looks into it. */
export const PAGE_WINDOW = 'window.top';

/** Whether the page is of the host, given as a quoted text, as a condition in a script. */
export const makeHostTest = (host: string): string => `window.top.location.hostname===${host}`;
