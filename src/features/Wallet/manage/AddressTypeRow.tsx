/*
 * Lets the user switch a Bitcoin wallet between two address types. A press opens an action sheet;
 * the choice leads to change, at once for a hardware wallet and after a password prompt for
 * others. There switchAddressType does the work with the matching way to derive, while a loading
 * toast is shown. Success returns to the top of the stack, and an error ends in an alert.
 */
import { useRef } from 'react';
import { Text } from 'react-native';
import { SettingItem } from '@/features/Common/SettingItem';
import { hardWalletService } from '@/features/HardWallet/hardWalletService';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import type { WalletRecord } from '@/store/models/types';
import { isTorviWallet, SEGWIT_NONE, SEGWIT_P2WPKH } from '@/store/wallets/sources';
import { ActionSheet, type ActionSheetHandle, Toast } from '@/ui';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { Page } from '@/ui/navigation/usePage';
import { color, StyleSheet } from '@/ui/style';
import { deriveInKeyStore, deriveOnDevice, switchAddressType } from './addressType';

const ADDRESS_TYPE_ARTICLE = '360005042213';

/**
 * The sheet lists its options in this order and answers with an index into the same array, so both
 * must keep using it.
 */
const addressTypes = [
  { text: 'segWit', value: SEGWIT_P2WPKH },
  { text: 'general', value: SEGWIT_NONE },
] as const;

/** Changes the kind of a Bitcoin wallet's addresses. */
export function AddressTypeRow({ wallet, page }: { wallet: WalletRecord; page: Page }) {
  const sheet = useRef<ActionSheetHandle>(null);
  // A ref and not state, because it must change at once: a second call before the next render has
  // to see it.
  const isSwitching = useRef(false);

  // A missing password means the hardware device. The test is against undefined, so an empty
  // password still goes to the key store and not to the device.
  const change = async (segWit: (typeof addressTypes)[number]['value'], password?: string) => {
    if (isSwitching.current) return;
    isSwitching.current = true;
    Toast.loading(t('processing'));
    try {
      const derive = password === undefined ? deriveOnDevice(wallet) : deriveInKeyStore(wallet, password);
      // Gets isOpen as a function, not its present value, so it can be asked again after the
      // waiting.
      const isChanged = await switchAddressType(wallet, segWit, derive, page.isOpen);
      await Toast.hide();
      // A false result means nothing was switched: no success message and no navigation, but
      // finally still frees the lock.
      if (!isChanged) return;
      // If the user has left in the meantime, popping would throw them out of another screen. The
      // success message is shown either way.
      if (page.isOpen()) NavigationService.popToTop();
      Toast.success(t('change_success'));
    } catch (error) {
      await Toast.hide();
      hardWalletService.alertError(error);
    } finally {
      isSwitching.current = false;
    }
  };
  const choose = (index: number) => {
    const type = addressTypes[index];
    // Ignores an index outside the list and the type already in use, so no password is asked for
    // nothing.
    if (!type || type.value === wallet.segWit) return;
    if (isTorviWallet(wallet.source)) void change(type.value);
    else passwordPrompt(t('wallet_password'), '', (password) => void change(type.value, password));
  };

  return (
    <>
      <SettingItem
        testID="addressType"
        title={t('switch_address_type')}
        extraAfter={t(wallet.segWit === SEGWIT_P2WPKH ? 'segWit' : 'general')}
        onPress={() => sheet.current?.show()}
      />
      <Text style={styles.note}>
        {`${t('about_address_type_please_read')} `}
        <Text
          accessibilityRole="link"
          style={styles.link}
          onPress={() => toHelpCenter(t('support_segwit'), ADDRESS_TYPE_ARTICLE)}
        >
          {`《${t('support_segwit')}》`}
        </Text>
      </Text>
      <ActionSheet
        ref={sheet}
        title={t('switch_address_type')}
        options={addressTypes.map(({ text }) => t(text))}
        cancelText={t('cancel')}
        onPress={choose}
      />
    </>
  );
}

const styles = StyleSheet.create({
  note: { paddingHorizontal: 20, paddingVertical: 10, color: color.t4, fontSize: 12, lineHeight: 18 },
  link: { color: color.main },
});
