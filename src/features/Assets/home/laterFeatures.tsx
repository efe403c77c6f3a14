import type { ComponentType } from 'react';
import { Text, View } from 'react-native';
import { isEthereumMainnetOrEthereumGoerli } from '@/base/caip2';
import { t } from '@/i18n/translate';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { color, StyleSheet } from '@/ui/style';

// Stands in for the parts of the home page that the app doesn't have yet. Each takes its lines away and is
// imported from its own module in their place.

const ComingSoon = () => (
  <View style={styles.page}>
    <Text style={styles.text}>{t('gray_scales_comingsoon')}</Text>
  </View>
);

// The second layer of zkSync
export const isZkSyncSupported = isEthereumMainnetOrEthereumGoerli;
export const selectZksyncEnabled = (): boolean => false;
const NO_TOKENS: AssetTokenRecord[] = [];
export const getCacheKey = (address: string, chainId: NetworkRecord['chainId']): string =>
  `${address.toLowerCase()}-${chainId}`;
export const selectZksyncTokens = (_accountKey: string): AssetTokenRecord[] => NO_TOKENS;
export const ZksyncWalletCard: ComponentType<{
  wallet: WalletRecord;
  total: string;
  currencySymbol: string;
  privacyMode: boolean;
  isOffline: boolean;
}> = ComingSoon;
export const ZksyncWalletPage: ComponentType<{ wallet: WalletRecord }> = ComingSoon;

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', paddingTop: '20%', paddingHorizontal: 30 },
  text: { fontSize: 14, lineHeight: 21, textAlign: 'center', color: color.t5 },
});
