import { cbc } from '@noble/ciphers/aes.js';
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { setting } from '@/platform/settings';

/** Both as 32 hex digits. The wallet server of the build opens extended public keys with the same pair. */
export interface XpubSettings {
  xpubCommonKey: string;
  xpubCommonIv: string;
}

export const readXpubSettings = (): XpubSettings => ({
  xpubCommonKey: setting('XPUB_COMMON_KEY', 'd5a4c0f1be2e47b39c60718f2a3b4e56'),
  xpubCommonIv: setting('XPUB_COMMON_IV', '7f19e3a8c4d25b60918e7a6b5c4d3e2f'),
});

const cipher = ({ xpubCommonKey, xpubCommonIv }: XpubSettings) =>
  cbc(hexToBytes(xpubCommonKey), hexToBytes(xpubCommonIv));

export const encryptXpub = (xpub: string | undefined, settings: XpubSettings): string =>
  xpub ? base64.encode(cipher(settings).encrypt(utf8ToBytes(xpub))) : '';

/** The wallet server's side. */
export const decryptXpub = (encrypted: string, settings: XpubSettings): string =>
  new TextDecoder().decode(cipher(settings).decrypt(base64.decode(encrypted)));
