import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { isEthereum } from '@/base/chainTypes';
import { AssetExchangeEntryModal } from '@/features/sheets/exchangeEntry/AssetExchangeEntryModal';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { needDisplayAssetOtcEntry, needDisplayAssetQuandrelEntry } from '@/services/exchange/tokens';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { useIsInReview } from '@/store/storeHooks';
import { Image } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { handleOfflineSend, handleReceive, handleTransferSend } from '@/wallet/transfer/transfer';

interface Props {
  isOffline: boolean;
  assetToken: AssetTokenRecord;
  wallet: WalletRecord;
}

interface ActionProps {
  title: string;
  ground: string;
  testID: string;
  onPress: () => void;
}

const Action = ({ title, ground, testID, onPress }: ActionProps) => (
  <Pressable
    accessibilityRole="button"
    testID={testID}
    onPress={onPress}
    style={({ pressed }) => [styles.action, { backgroundColor: ground }, pressed && styles.pressed]}
  >
    <Text numberOfLines={1} style={styles.actionText}>
      {title}
    </Text>
  </Pressable>
);

/** What can be done with a token, at the foot of its page. */
export function AssetActionBar({ isOffline, assetToken, wallet }: Props) {
  const [assetExchangeEntryModalVisible, setExchangeVisible] = useState(false);
  const { chainId } = selectNetworkByWallet(wallet);
  const isInReview = useIsInReview();
  const bottomInset = useBottomInset();
  const { chainType, address: from } = wallet;
  const { address: contractAddress, symbol } = assetToken;
  const hasQuandrel = needDisplayAssetQuandrelEntry(assetToken);
  const hasOtc = needDisplayAssetOtcEntry(assetToken);
  const canSignOffline = isOffline && isEthereum(chainType);

  const openExchange = () => {
    setExchangeVisible(true);
    track('transfer_send$exchangeentry', { symbol, has_quandrel: hasQuandrel, has_otc: hasOtc });
  };
  const transfer = () => {
    if (canSignOffline) handleOfflineSend();
    else handleTransferSend({ chainId, chainType, contractAddress, from, pageFrom: 'Token' });
  };

  return (
    <View style={[styles.bar, { paddingBottom: bottomInset }]}>
      {!isInReview && (hasQuandrel || hasOtc) && (
        <Pressable accessibilityRole="button" onPress={openExchange} style={styles.exchange}>
          <Text numberOfLines={1} style={styles.exchangeText}>
            {t('exchange')}
          </Text>
          <Image source={icon.arrowDownGray} style={styles.arrow} />
        </Pressable>
      )}
      <Action
        testID="assetReceive"
        title={t('receive')}
        ground={color.green}
        onPress={() => handleReceive(wallet, assetToken)}
      />
      <Action
        testID="assetTransfer"
        title={t(canSignOffline ? 'offline_sign' : 'transfer')}
        ground={canSignOffline ? color.coldWallet : color.main}
        onPress={transfer}
      />
      <AssetExchangeEntryModal
        visible={assetExchangeEntryModalVisible}
        assetToken={assetToken}
        source="asset_tx"
        handleClose={() => setExchangeVisible(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 9,
    paddingTop: 6,
    paddingHorizontal: 8,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    backgroundColor: color.white,
  },
  exchange: {
    width: 110,
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 6,
    borderWidth: size.pixel,
    borderRadius: 4,
    borderColor: color.t6,
  },
  exchangeText: { flexShrink: 1, color: color.t2, fontSize: 15 },
  arrow: { width: 12, height: 12, marginLeft: 4 },
  action: {
    flex: 1,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 6,
    borderRadius: 4,
  },
  pressed: { opacity: 0.7 },
  actionText: { color: color.white, fontSize: 15, fontWeight: '500' },
});
