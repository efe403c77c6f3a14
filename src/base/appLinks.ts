import appSchemes from './appSchemes.json';

/** Whether the phone brings links of this kind to the app. */
export const isAppLink = (url: string): boolean =>
  appSchemes.includes(url.slice(0, Math.max(url.indexOf(':'), 0)).toLowerCase());
