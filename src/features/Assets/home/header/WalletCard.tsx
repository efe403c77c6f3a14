import { memo, useState } from 'react';
import { Pressable, Text } from 'react-native';
import { useSelector } from 'react-redux';
import { textOverflow } from '@/base/format/text';
import { SecurityReminderModal } from '@/features/Wallet/manage/SecurityReminderModal';
import { t } from '@/i18n/translate';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { isBackuped } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { icon, StyleSheet } from '@/ui/style';
import { AccountCard, cardTitleStyle } from './AccountCard';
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

/** The card of the current wallet. */
export const WalletCard = memo(function WalletCard({ wallet, zksyncEnabled = false, ...account }: Props) {
  const [backupModalVisible, setBackupModalVisible] = useState(false);
  // The tags tell of it.
  useSelector(selectIsOffline);
  const tags = WalletTags({ wallet });

  const mayCopy = () => {
    const hasBackup = isBackuped(wallet);
    if (!hasBackup) setBackupModalVisible(true);
    return hasBackup;
  };
  const backUp = () => {
    setBackupModalVisible(false);
    NavigationService.navigate({ screen: 'IdentityWalletManage' });
  };

  return (
    <AccountCard
      {...account}
      wallet={wallet}
      title={
        <>
          <Text testID="walletName" numberOfLines={1} style={cardTitleStyle}>
            {textOverflow(wallet.name ?? '', tags.length >= 2 ? 8 : 15)}
          </Text>
          {tags}
        </>
      }
      mayCopy={mayCopy}
      copyId="copyAddress"
      totalId="walletTotal"
      style={!zksyncEnabled && styles.alone}
    >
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
      <SecurityReminderModal
        visible={backupModalVisible}
        cancelText={t('cancel')}
        onConfirm={backUp}
        onCancel={() => setBackupModalVisible(false)}
      />
    </AccountCard>
  );
});

const styles = StyleSheet.create({
  alone: { marginHorizontal: 15 },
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
});
