import { base58 } from '@scure/base';
import { isValidWIF } from '@/base/addresses/bitcoinFormat';
import { matches, textOf } from '@/base/text';

/** Version bytes of private keys, by the chain ids of the Bitcoin family. */
const wifVersions: Record<string, number> = { 0: 128, 1: 239, 2: 176, 145: 128 };

export const isValidFuzzyWIF = matches(/^[a-z0-9]{22,}$/i);
export const isEthPrivateKey = matches(/^[a-z0-9]{64}$/i);
export const isBtcPrivateKey = (text: unknown, chainId?: number | string | null): boolean =>
  isValidWIF(textOf(text), wifVersions[String(chainId)]);

export function isTezosPrivateKey(text: unknown): boolean {
  const key = textOf(text);
  try {
    return key.startsWith('edsk') && base58.decode(key).length > 0;
  } catch {
    return false;
  }
}
