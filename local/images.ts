/*
 * Makes logos and banners as strings. A logo is the app's own picture if there is one, otherwise a
 * drawn disc; drawn colours are computed from the text, so equal names look alike.
 */
import { icon } from '@/ui/icon/icon';

/** Coins and networks that the app has a picture of. */
const known = new Map(
  Object.entries({
    ETH: icon.ethLogo,
    BTC: icon.btcLogo,
    LTC: icon.ltcLogo,
    BCH: icon.bchLogo,
    TRX: icon.tronLogo,
    EOS: icon.eosLogo,
    ATOM: icon.cosmosLogo,
    CKB: icon.ckbLogo,
    KSM: icon.kusamaLogo,
    DOT: icon.polkadotLogo,
    FIL: icon.filecoinLogo,
    XTZ: icon.tezosLogo,
    Arbitrum: icon.arbitrumNetworkLogo,
    Optimism: icon.optimismNetworkLogo,
    zkSync: icon.zksyncNetworkLogo,
  }),
);

/**
 * Stays within 0 to 359: 'A' gives (7 * 31 + 65) % 360 = 282, and an empty name 7.
 */
function hueOf(name: string): number {
  return [...name].reduce((hue, letter) => (hue * 31 + letter.charCodeAt(0)) % 360, 7);
}

/** A coloured disc with the first letters of a name. */
function drawLetters(name: string): string {
  const letters = name
    .replace(/[^a-z0-9]/gi, '')
    .slice(0, 4)
    .toUpperCase();
  // More letters get a smaller font: three give 29, four give 24.
  const size = 44 - letters.length * 5;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 96 96">
  <circle cx="48" cy="48" r="48" fill="hsl(${hueOf(name)} 55% 45%)"/>
  <text x="48" y="49" fill="#fff" font-family="system-ui, sans-serif" font-size="${size}" font-weight="600" text-anchor="middle" dominant-baseline="central">${letters}</text>
</svg>`;
}

/** The logo of a token, network or DApp. */
export function drawLogo(name: string): string {
  // The data after the comma is base64. The lookup is case-sensitive, so 'eth' gets letters.
  const [, picture] = known.get(name)?.uri.split(',') ?? [];
  return picture ? atob(picture) : drawLetters(name);
}

/** A wide picture that says something. */
export function drawBanner(text: string): string {
  // The circle's hue can pass 360, which CSS wraps around.
  const hue = hueOf(text);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="750" height="410" viewBox="0 0 750 410">
  <rect width="750" height="410" fill="hsl(${hue} 60% 38%)"/>
  <circle cx="640" cy="70" r="190" fill="hsl(${hue + 25} 65% 48%)"/>
  <text x="50" y="215" fill="#fff" font-family="system-ui, sans-serif" font-size="46" font-weight="600">${text}</text>
</svg>`;
}
