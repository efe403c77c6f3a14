import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { formatTokenBalance, formatTokenValue } from '@/base/format/tokens';
import { EntryBar } from '@/features/Assets/home/functionBar/EntryBar';
import { EntryBarItem } from '@/features/Assets/home/functionBar/EntryBarItem';
import { calcUnitFunctionBarWidth } from '@/features/Assets/home/functionBar/looks';
import { handleIsOffline } from '@/features/Assets/home/functionBar/templates';
import { CacheImage } from '@/features/Common/CacheImage';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit, selectPrivacyMode } from '@/store/deviceSelectors';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import { formatTokenLogo } from '@/ui/icon/logos';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from '@/ui/navigation/toScanner';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  assetToken: AssetTokenRecord;
  wallet: WalletRecord;
}

const openTransfer = (assetToken: AssetTokenRecord) =>
  NavigationService.navigate({
    screen: 'TransferWrapper',
    passProps: { assetToken, pageFrom: 'tokenactionbar' },
  });

const openReceive = ({ assetToken, wallet }: Props) =>
  NavigationService.navigate({
    screen: 'WalletReceive',
    passProps: { selectedWallet: wallet, selectedAssetToken: assetToken, receivedToken: assetToken },
  });

/** What the wallet holds of a token, and what can be done with it. */
export function TokenSummary({ assetToken, wallet }: Props) {
  const { decimal, balance, price, chainType, symbol, riskInfo } = assetToken;
  const isPrivacyMode = useSelector(selectPrivacyMode);
  const { symbol: fiatSymbol } = useSelector(selectCurrencyWithUnit);
  // The template reads it.
  useSelector(selectIsOffline);
  const isOffline = handleIsOffline(TEMPLATE);
  const isRisk = checkTokenRiskFromRiskInfo(riskInfo);

  const entries = [
    {
      title: 'transfer',
      startIcon: icon.functionSend,
      isOffline,
      onPress: () => (isOffline ? toScanner({ from: 'OfflineSend' }) : openTransfer(assetToken)),
    },
    { title: 'receive', startIcon: icon.qRcode, onPress: () => openReceive({ assetToken, wallet }) },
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
    color: color.t5,
    fontSize: 14,
    lineHeight: 20,
    textAlign: 'center',
  },
  entry: { height: '100%', flexDirection: 'row', alignItems: 'center' },
  divider: { width: size.pixel, height: 15, backgroundColor: color.line },
});
