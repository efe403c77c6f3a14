import { is } from '@/base/is';
import { t } from '@/i18n/translate';
import type { TradingPair } from '@/services/api/market';
import type { WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';

// Stands in for WalletConnect and the exchange until the app has them: links and codes
// are recognised, and the user is told that what they ask for isn't there yet.

export const DEEPLINKS = { ORIGIN_DEEPLINK: 0, ORIGIN_QR_CODE: 1, ORIGIN_VELMORA_DAPP_BROWSER: 2 } as const;
export type LinkOrigin = (typeof DEEPLINKS)[keyof typeof DEEPLINKS];

const tellNotYet = () => showAlert('', t('gray_scales_comingsoon'));

export const WalletConnectV1Manager = {
  isWalletConnectProtocol: (text: unknown): boolean => is.string(text) && /wc:[a-z\d-]+@\d\?/i.test(text),
};

export function navigationToWalletConnect(
  _uri: string,
  _wallet: WalletRecord | undefined,
  _origin: LinkOrigin,
): void {
  tellNotYet();
}

/** Fails with the text for the user. */
export async function getQuandrelTradingPairsAsync(): Promise<TradingPair[]> {
  throw new Error(t('gray_scales_comingsoon'));
}
