import { LinearGradient } from 'expo-linear-gradient';
import { memo, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { HIDDEN_AMOUNT } from '@/base/constants';
import { ErrorReporter } from '@/base/errorReporter';
import { textOverflow } from '@/base/format/text';
import { fitFontSize } from '@/features/Assets/home/rows/fitText';
import { t } from '@/i18n/translate';
import { setString } from '@/platform/clipboard';
import { setPrivacyMode } from '@/store/deviceActions';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { isBackuped } from '@/store/wallets/walletSelectors';
import { Image, Toast } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { AddressText } from './AddressText';
import { CardBadge } from './CardBadge';
import { SecurityReminderModal } from './SecurityReminderModal';
import { WalletTags } from './WalletTags';

interface Props {
  wallet: WalletRecord;
  /** The value of all tokens as shown. */
  total: string;
  currencySymbol: string;
  privacyMode: boolean;
  /** The network's colour. */
  theme: string;
  /** The address of the network's badge. */
  badge?: string;
  /** The card is one of two slides. */
  zksyncEnabled?: boolean;
}

const TOTAL_SIZE = 28;
const TOTAL_WIDTH = 285;

/** The card of the current wallet. */
export const WalletCard = memo(function WalletCard({
  wallet,
  total,
  currencySymbol,
  privacyMode,
  theme,
  badge,
  zksyncEnabled = false,
}: Props) {
  const [backupModalVisible, setBackupModalVisible] = useState(false);
  // The tags tell of it.
  useSelector(selectIsOffline);
  const tags = WalletTags({ wallet });
  const fontSize = fitFontSize(total, TOTAL_SIZE, TOTAL_WIDTH) * StyleSheet.ratio;

  const copyAddress = async () => {
    if (!isBackuped(wallet)) return setBackupModalVisible(true);
    await setString(wallet.address);
    Toast.info(t('wallet_address_copied'));
  };
  const backUp = () => {
    setBackupModalVisible(false);
    NavigationService.navigate({ screen: 'IdentityWalletManage' });
  };

  return (
    <LinearGradient colors={[theme, theme]} style={[styles.card, zksyncEnabled && styles.slide]}>
      {badge ? <CardBadge address={badge} chainType={wallet.chainType} /> : null}
      <View style={styles.line}>
        <Text testID="walletName" numberOfLines={1} style={styles.name}>
          {textOverflow(wallet.name ?? '', tags.length >= 2 ? 8 : 15)}
        </Text>
        {tags}
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('copy_address')}
        testID="copyAddress"
        hitSlop={8}
        onPress={() => copyAddress().catch(ErrorReporter.captureException)}
        style={styles.copy}
      >
        <AddressText
          address={privacyMode ? HIDDEN_AMOUNT : wallet.address}
          chainType={wallet.chainType}
          ellipsisLength={20}
          style={styles.address}
          icon={<Image source={icon.copyWhite} style={styles.copyIcon} />}
        />
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('manage')}
        testID="manageWallet"
        onPress={() =>
          NavigationService.navigate({ screen: 'WalletManage', passProps: { walletId: wallet.id } })
        }
        style={styles.manage}
      >
        <Image source={icon.detail} style={styles.manageIcon} />
      </Pressable>
      <Pressable
        accessibilityRole="switch"
        accessibilityLabel={`${t('total_assets')}: ${currencySymbol}${total}. ${t('hidden_balance')}`}
        aria-checked={privacyMode}
        testID="walletTotal"
        hitSlop={6}
        onPress={() => dispatch(setPrivacyMode(!privacyMode))}
        style={styles.total}
      >
        <Text style={styles.currency}>{currencySymbol}</Text>
        <Text numberOfLines={1} style={[styles.amount, { fontSize }]}>
          {total}
        </Text>
      </Pressable>
      <SecurityReminderModal
        visible={backupModalVisible}
        cancelText={t('cancel')}
        onConfirm={backUp}
        onCancel={() => setBackupModalVisible(false)}
      />
    </LinearGradient>
  );
});

const styles = StyleSheet.create({
  card: {
    height: 108,
    marginHorizontal: 15,
    paddingHorizontal: 15,
    paddingTop: 12,
    borderRadius: 12,
    overflow: 'hidden',
  },
  slide: { marginHorizontal: 0 },
  line: { flexDirection: 'row', alignItems: 'center', paddingRight: 40 },
  name: { flexShrink: 1, fontSize: 15, lineHeight: 21, fontWeight: '500', color: color.white },
  copy: { alignSelf: 'flex-start', marginTop: 2 },
  address: { opacity: 0.7 },
  copyIcon: { width: 14, height: 14, marginLeft: 5 },
  manage: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 50,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
  manageIcon: { width: 22, height: 22 },
  total: { position: 'absolute', right: 15, bottom: 10, flexDirection: 'row', alignItems: 'baseline' },
  currency: { marginRight: 3, fontSize: 18, lineHeight: 24, color: color.white },
  amount: { lineHeight: 34, fontWeight: '500', color: color.white },
});
