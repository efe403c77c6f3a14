/*
 * Opens the two destinations of the exchange sheet: the Quandrel screen inside the app and the OTC
 * page in the dapp view. Both record an analytics event before they open anything. For Quandrel
 * the asset is turned into a maker and taker pair, while for OTC the asset, the receiver and the
 * locale become the query of a configured page.
 */
import { isEthereum } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectOtcConfig } from '@/services/exchange/otcConfig';
import { getInitialMakerTakerToken, getQuandrelTokenByAssetToken } from '@/services/exchange/tokens';
import type { OtcConfig } from '@/services/exchange/types';
import { getOtcHost } from '@/services/http/hosts';
import { toDappView } from '@/services/support/pages';
import { selectLocale } from '@/store/deviceSelectors';
import type { AssetTokenRecord } from '@/store/models/types';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';

/** The features that the backend can switch off. */
export const EXCHANGE_GATE = 'AssetsTab.TxDetailScreen.AssetExchangeEntryModal.QuandrelEntry';
export const OTC_GATE = 'AssetsTab.TxDetailScreen.AssetExchangeEntryModal.OTCEntry';

interface ExchangeRequest {
  assetToken: AssetTokenRecord;
  source: string;
  /** Buys the token in place of selling it. */
  exchangeReversed?: boolean;
}

/**
 * Without a pair nothing opens, yet the event has been recorded by then, so it counts presses and
 * not opened screens.
 */
export function openQuandrel({ assetToken, source, exchangeReversed = false }: ExchangeRequest): void {
  const { symbol, chainType, walletId } = assetToken;
  const pair = getInitialMakerTakerToken(getQuandrelTokenByAssetToken(assetToken)?.contractAddress);
  track('transfer_send$quandrelentry', { symbol, to: 'quandrel_iex' });
  if (!pair) return;
  const { makerToken: sold, takerToken: bought } = pair;
  // The pair comes in selling order. With A sold for B, exchangeReversed makes B the maker token
  // and A the taker token.
  const [makerToken, takerToken] = exchangeReversed ? [bought, sold] : [sold, bought];
  // Compares the upper-cased chain of the token to be received with the asset's chainType as it
  // is, so only an upper-case chainType can match.
  const isOnOwnChain = takerToken.xChainType?.toUpperCase() === chainType && !isEthereum(chainType);
  if (isOnOwnChain) {
    // The receiver is the wallet that holds the asset, found by the asset's walletId, which need
    // not be the current wallet.
    const xChainReceiver = selectWalletById(walletId)?.address;
    const passProps = { makerToken, takerToken, xChainReceiver, source };
    NavigationService.replace({ screen: 'Quandrel', passProps });
    return;
  }
  NavigationService.navigate({ screen: 'Quandrel', passProps: { makerToken, takerToken, source } });
}

/** Only what would end a value or change it is escaped. */
const escapeValue = (value: string) => value.replace(/[&#%+\s]/g, encodeURIComponent);

const isChinese = (locale: string) => locale.includes('zh');

/**
 * The page must come without a query of its own, since "?" is always put after it.
 */
export function getOtcUrl(
  { urls }: Pick<OtcConfig, 'urls'>,
  { symbol, address, chainType }: Pick<AssetTokenRecord, 'symbol' | 'address' | 'chainType'>,
  receiver: string,
  locale: string,
): string {
  const wanted = isChinese(locale) ? 'zh' : 'en';
  // Takes the first page whose language contains "zh" or "en", then the first page of the list,
  // and the OTC host when the list is empty. The locale "zh-CN" thus finds a page marked "zh".
  const page = (urls.find(({ language }) => language.includes(wanted)) ?? urls[0])?.url ?? getOtcHost();
  const values = { address: receiver, symbol, tokenAddress: address, locale, chainType };
  // A value such as "a&b" becomes "a%26b", while slashes and colons stay readable.
  const query = Object.entries(values).map(([name, value]) => `${name}=${escapeValue(value)}`);
  return `${page}?${query.join('&')}`;
}

export function openOtc(assetToken: AssetTokenRecord, receiver: string): void {
  const { symbol } = assetToken;
  const locale = selectLocale();
  track('transfer_send$otcentry', { symbol, to: isChinese(locale) ? 'otc_unsupported' : 'otc_landing' });
  const url = getOtcUrl(selectOtcConfig(), assetToken, receiver, locale);
  toDappView(url, t('otc_buy_$token', { token: symbol }));
}
