/*
 * Shows a wallet's address as a row that copies it when pressed, or that asks for a backup first.
 * Which of the two happens hangs on the identity's isBackup flag in the store, and the same flag
 * decides between the full and the shortened text. The reminder's confirm button leads to the
 * identity's management screen.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { isBitcoinCash } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { ellipsis } from '@/base/text';
import { copyText } from '@/features/Common/copyText';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet } from '@/ui/style';
import { SecurityReminderModal } from './SecurityReminderModal';

const SHORT_ADDRESS = 20;

/** The whole address is there for the taking once the identity's phrase is safe. */
export function AddressRow({ wallet: { address, chainType } }: { wallet: WalletRecord }) {
  // The flag belongs to the identity, not to this wallet. Being read with useSelector, it redraws
  // the row in full as soon as the backup is recorded.
  const { isBackup } = useSelector(selectIdentity);
  const [isReminding, setIsReminding] = useState(false);
  // Only Bitcoin Cash addresses go through cashPrefix. The shortened form below is cut from the
  // bare address instead.
  const fullAddress = isBitcoinCash(chainType) ? cashPrefix(address) : address;

  // Awaits the copying so that a failure rejects this promise and reaches captureException in the
  // press handler.
  const copy = async () => {
    await copyText(toChecksumAddress(fullAddress, chainType), t('wallet_address_copied'));
  };
  const backUp = () => {
    // The row can stay mounted beneath the next screen, so a reminder left open would still be
    // there on the way back.
    setIsReminding(false);
    NavigationService.navigate({ screen: 'IdentityWalletManage' });
  };
  return (
    <>
      <PlatformTouchable
        testID="address"
        accessibilityRole="button"
        accessibilityHint={t('copy')}
        underlayColor={color.t9}
        onPress={() => (isBackup ? void copy().catch(captureException) : setIsReminding(true))}
        style={styles.address}
      >
        <View>
          <Text style={styles.small}>{t('wallet_address')}</Text>
          <Text style={styles.addressText}>{isBackup ? fullAddress : ellipsis(address, SHORT_ADDRESS)}</Text>
        </View>
      </PlatformTouchable>
      <SecurityReminderModal
        visible={isReminding}
        cancelText={t('cancel')}
        onConfirm={backUp}
        onCancel={() => setIsReminding(false)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  small: { color: color.t4, fontSize: 13, lineHeight: 19 },
  address: { paddingHorizontal: 20, paddingVertical: 14, backgroundColor: color.white },
  addressText: { marginTop: 4, color: color.t2, fontSize: 14, lineHeight: 22 },
});
