import type { ReactElement } from 'react';
import { Text, View } from 'react-native';
import { selectThemeByNetwork } from '@/features/Common/networkLooks';
import { t } from '@/i18n/translate';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { isTorviWallet, isWatchingWallet } from '@/store/wallets/sources';
import { StyleSheet } from '@/ui/style';

interface Options {
  wallet: WalletRecord;
  /** Tells only whether the wallet has been created. */
  statusOnly?: boolean;
  isZkSync?: boolean;
}

function findKind({ source }: WalletRecord): string | undefined {
  if (isTorviWallet(source)) return 'Torvi';
  if (isWatchingWallet(source)) return t('watch');
  return selectIsOffline() ? t('offline') : undefined;
}

/** The wallet's status tags. They read the store as it is now: who shows them follows it. */
export function WalletTags({ wallet, statusOnly = false, isZkSync = false }: Options): ReactElement[] {
  const network = selectNetworkByWallet(wallet);
  const kind = statusOnly ? undefined : findKind(wallet);
  return [
    ...(wallet.address ? [] : [makeTag(t('not_created_yet'), selectThemeByNetwork(network))]),
    ...(kind ? [makeTag(kind, selectThemeByNetwork(network, isZkSync))] : []),
  ];
}

const makeTag = (text: string, color: string) => (
  <View key={text} style={styles.tag}>
    <Text numberOfLines={1} style={[styles.text, { color }]}>
      {text}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  tag: { marginLeft: 6, paddingHorizontal: 7, borderRadius: 9, backgroundColor: 'rgba(255, 255, 255, 0.75)' },
  text: { fontSize: 11, lineHeight: 18, fontWeight: '300' },
});
