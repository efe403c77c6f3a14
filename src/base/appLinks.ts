/** Their links reach this app from anywhere on the phone; `app.config.ts` registers them. */
export const APP_SCHEMES = [
  'velmorav2',
  'wc',
  'simplewallet',
  'ethereum',
  'bitcoin',
  'bitcoincash',
  'bchtest',
  'eos',
  'cosmos',
];

export const isAppLink = (url: string): boolean =>
  APP_SCHEMES.includes(url.slice(0, Math.max(url.indexOf(':'), 0)).toLowerCase());
