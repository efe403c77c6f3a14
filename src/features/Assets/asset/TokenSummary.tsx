/*
 * Shows the head of a token's page: logo, balance, value in the user's currency and a bar of
 * entries that lead on to transfer, receive and trading. The component joins its own two entries
 * with those of useTradeEntries, and wraps the handlers that leave the page so that onLeave runs
 * before the navigation. Review mode, the network and the token decide on the trade entries, while
 * the offline state changes where the transfer leads.
 */
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEthereumMainnetOrEthereumGoerli } from '@/base/caip2';
import { formatTokenBalance, formatTokenValue } from '@/base/format/tokens';
import { EntryBar } from '@/features/Assets/home/functionBar/EntryBar';
import { EntryBarItem } from '@/features/Assets/home/functionBar/EntryBarItem';
import { calcUnitFunctionBarWidth } from '@/features/Assets/home/functionBar/looks';
import { handleIsOffline } from '@/features/Assets/home/functionBar/templates';
import { CacheImage } from '@/features/Common/CacheImage';
import { GrayScalesGate } from '@/features/Common/grayScale/GrayScalesGate';
import {
  EXCHANGE_GATE,
  OTC_GATE,
  openOtc,
  openQuandrel,
} from '@/features/sheets/exchangeEntry/exchangeEntries';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { needDisplayAssetOtcEntry, needDisplayAssetQuandrelEntry } from '@/services/exchange/tokens';
import { selectCurrencyWithUnit, selectPrivacyMode } from '@/store/deviceSelectors';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { useIsInReview } from '@/store/storeHooks';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import { formatTokenLogo } from '@/ui/icon/logos';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from '@/ui/navigation/toScanner';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  assetToken: AssetTokenRecord;
  wallet: WalletRecord;
  network: NetworkRecord;
  /** Before the user goes on to another page. */
  onLeave: () => void;
}

const openTransfer = (assetToken: AssetTokenRecord) =>
  NavigationService.navigate({
    screen: 'TransferWrapper',
    passProps: { assetToken, pageFrom: 'tokenactionbar' },
  });

const openReceive = ({ assetToken, wallet }: Pick<Props, 'assetToken' | 'wallet'>) =>
  NavigationService.navigate({
    screen: 'WalletReceive',
    passProps: { selectedWallet: wallet, selectedAssetToken: assetToken, receivedToken: assetToken },
  });

interface Entry {
  /**
   * Also the React key of the entry in the bar, so no two entries may share a title.
   */
  title: TextKey;
  startIcon: (typeof icon)['functionSend'];
  /**
   * Set for the transfer alone; the other entries leave it undefined.
   */
  isOffline?: boolean;
  onPress: () => void;
}

/** The ways to trade the token. */
function useTradeEntries({ assetToken, wallet, network }: Omit<Props, 'onLeave'>): Entry[] {
  const isInReview = useIsInReview();
  const { symbol } = assetToken;
  const hasQuandrel = needDisplayAssetQuandrelEntry(assetToken);
  const hasOtc = needDisplayAssetOtcEntry(assetToken);
  // The hook above has to run before this early return, since React counts on the same hooks in
  // each render. One of the two ways to trade is enough to go on: a token with OTC alone still
  // gets "exchange" as well.
  if (isInReview || !isEthereumMainnetOrEthereumGoerli(network.caip2) || !(hasQuandrel || hasOtc)) return [];
  const exchange: Entry = {
    title: 'exchange',
    startIcon: icon.functionExchange,
    // The tap is tracked whether or not the gate calls its callback, since track stands outside
    // it.
    onPress() {
      GrayScalesGate.InterceptAction(EXCHANGE_GATE, () => openQuandrel({ assetToken, source: 'asset_tx' }));
      track('transfer_send$exchangeentry', { symbol, has_quandrel: hasQuandrel, has_otc: hasOtc });
    },
  };
  const otc: Entry = {
    title: 'function_bar_otc',
    startIcon: icon.functionOtc,
    onPress: () => GrayScalesGate.InterceptAction(OTC_GATE, () => openOtc(assetToken, wallet.address)),
  };
  // The result has no entry, one or two, and "exchange" comes first.
  return hasOtc ? [exchange, otc] : [exchange];
}

/** What the wallet holds of a token, and what can be done with it. */
export function TokenSummary({ onLeave, ...account }: Props) {
  const { assetToken } = account;
  const { decimal, balance, price, chainType, symbol, riskInfo } = assetToken;
  const isPrivacyMode = useSelector(selectPrivacyMode);
  // Renamed, because symbol is already the token's own in this scope.
  const { symbol: fiatSymbol } = useSelector(selectCurrencyWithUnit);
  // The template reads it.
  useSelector(selectIsOffline);
  // The subscription above drops its result; it is there to render again when the offline state
  // changes, so that this call is repeated. Without it the bar could keep the old state until
  // something else caused a render. TEMPLATE is declared further down, which works because the
  // whole module has been evaluated before the first render.
  const isOffline = handleIsOffline(TEMPLATE);
  const isRisk = checkTokenRiskFromRiskInfo(riskInfo);

  // Makes a handler and runs nothing yet. On a tap onLeave comes first, so the owner knows of the
  // departure before the next page opens.
  const leaveFor = (open: () => void) => () => {
    onLeave();
    open();
  };
  const trades = useTradeEntries(account);
  // The offline transfer opens the scanner without leaveFor, so onLeave isn't called for it. Trade
  // entries are copied with a wrapped handler rather than changed in place. With two trades the
  // bar holds four entries, and each gets the width that calcUnitFunctionBarWidth gives for 4;
  // without trades it holds two.
  const entries: Entry[] = [
    {
      title: 'transfer',
      startIcon: icon.functionSend,
      isOffline,
      onPress: isOffline
        ? () => toScanner({ from: 'OfflineSend' })
        : leaveFor(() => openTransfer(assetToken)),
    },
    { title: 'receive', startIcon: icon.qRcode, onPress: leaveFor(() => openReceive(account)) },
    ...trades.map((entry) => ({ ...entry, onPress: leaveFor(entry.onPress) })),
  ];
  return (
    <View style={styles.block}>
      <CacheImage
        source={formatTokenLogo(assetToken)}
        defaultSource={icon.defaultTokenLogo}
        containerStyle={styles.center}
        style={styles.logo}
      />
      <Text testID="tokenBalance" numberOfLines={1} adjustsFontSizeToFit style={styles.balance}>
        {`${formatTokenBalance({ decimal, balance, chainType, isPrivacyMode })} ${symbol}`}
      </Text>
      <Text style={styles.value}>
        {formatTokenValue({ decimal, balance, price, isPrivacyMode, fiatSymbol, isRisk })}
      </Text>
      <EntryBar>
        {entries.map(({ title, ...entry }, index) => (
          <View key={title} style={[styles.entry, { width: calcUnitFunctionBarWidth(entries.length) }]}>
            {index > 0 && <View style={styles.divider} />}
            <EntryBarItem {...entry} title={t(title)} />
          </View>
        ))}
      </EntryBar>
    </View>
  );
}

// biome-ignore lint/suspicious/noTemplateCurlyInString: filled in by the templates of function bars
const TEMPLATE = '${isOffline}';

const styles = StyleSheet.create({
  block: { paddingTop: 20, backgroundColor: color.white },
  center: { alignSelf: 'center' },
  logo: { width: 48, height: 48, borderRadius: 24 },
  balance: {
    marginTop: 12,
    marginHorizontal: 15,
    color: color.t2,
    fontSize: 24,
    lineHeight: 33,
    fontWeight: '600',
    textAlign: 'center',
  },
  value: {
    marginTop: 2,
    marginBottom: 18,
    color: color.t4,
    fontSize: 14,
    lineHeight: 20,
    textAlign: 'center',
  },
  entry: { height: '100%', flexDirection: 'row', alignItems: 'center' },
  divider: { width: size.pixel, height: 15, backgroundColor: color.line },
});
