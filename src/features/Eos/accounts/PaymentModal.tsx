/*
 * Shows a bottom sheet with the price of an EOS account and the Ethereum address that pays it. The
 * sheet holds no state: the terms, visibility and loading flag come in as props, and closing,
 * switching the payer and paying go back out as callbacks. getPrice turns the terms into the text
 * and decides whether the note on a free account appears. Without terms the sheet still opens, but
 * with an empty price, no payer row and a disabled button.
 */
import { Pressable, Text, View } from 'react-native';
import { chainTypes } from '@/base/chainTypes';
import { ellipsis } from '@/base/text';
import { t } from '@/i18n/translate';
import type { EosCreation } from '@/services/api/eos';
import { selectDefaultNetworkByChain } from '@/store/networks/networkSelectors';
import { selectWalletsByAddress } from '@/store/wallets/walletSelectors';
import { Button, Image, Modal } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { isFreeOfCharge } from './registration';

interface Props {
  visible: boolean;
  /**
   * Called by the close button alone: the modal's backdrop, swipe and back button are switched off
   * below.
   */
  onClose: () => void;
  /** Nothing when the service couldn't tell its terms. */
  ethCreation?: EosCreation;
  /**
   * Reached by pressing the payer's address, so it can't be called while there are no terms.
   */
  switchETHWallet: () => void;
  pay: (payment: 'eth') => void;
  /**
   * Only turns the button into its loading state; the close button and the payer's address stay
   * active.
   */
  isLoading: boolean;
}

/** How long the sheet takes to open and to close. */
export const SHEET_DURATION = 300;

/**
 * Gives an empty price when the terms are missing or their address belongs to no wallet in the
 * store. isFree is then left undefined, which hides the note as false would.
 */
function getPrice(creation: EosCreation | undefined): { price: string; isFree?: boolean } {
  // Several wallets may share the address; the first one found stands for it.
  const [wallet] = creation ? selectWalletsByAddress(creation.address) : [];
  if (!creation || !wallet) return { price: '' };
  // The charge is judged against the default Ethereum mainnet. If there is none, isFreeOfCharge
  // gets undefined as the chain id.
  const mainnet = selectDefaultNetworkByChain(chainTypes.ETHEREUM, 'mainnet');
  const isFree = isFreeOfCharge(creation, wallet, mainnet?.chainId);
  // With a needEth of 0.01 this reads '0.01 ETH', or '0 ETH' when the account is free. The free
  // case replaces the service's amount in the text only; the terms themselves are left as they
  // are.
  return { price: `${isFree ? 0 : creation.needEth} ETH`, isFree };
}

/** Names the price of an account and who pays it. */
export function PaymentModal({ visible, onClose, ethCreation, switchETHWallet, pay, isLoading }: Props) {
  // Used below as bottom padding of at least 20: an inset of 34 gives 34, an inset of 0 gives 20.
  const inset = useBottomInset();
  const { price, isFree } = getPrice(ethCreation);
  // Both animations take SHEET_DURATION, which is exported so that other code can time itself by
  // the sheet. The empty view at the end of the bar is as wide as the close icon and keeps the
  // title centred.
  return (
    <Modal
      isVisible={visible}
      position="bottom"
      backdropPressToClose={false}
      swipeToClose={false}
      backButtonClose={false}
      animationInTiming={SHEET_DURATION}
      animationOutTiming={SHEET_DURATION}
      accessibilityLabel={t('register_eos_account')}
    >
      <View testID="paymentSheet" style={[styles.panel, { paddingBottom: Math.max(inset, 20) }]}>
        <View style={styles.bar}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            testID="closePayment"
            hitSlop={20}
            onPress={onClose}
          >
            <Image source={icon.close} style={size.icon} />
          </Pressable>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
            {t('register_eos_account')}
          </Text>
          <View style={size.icon} />
        </View>
        <Text testID="price" style={styles.price}>
          {price}
        </Text>
        {isFree && <Text style={styles.note}>{t('register_eos_account_by_eth_subtitle')}</Text>}
        {ethCreation && (
          <View style={styles.payment}>
            <Image source={icon.ethLogo} style={styles.logo} />
            <View style={styles.payer}>
              <Text style={styles.coin}>ETH</Text>
              <Pressable
                accessibilityRole="button"
                testID="switchPayer"
                hitSlop={10}
                onPress={switchETHWallet}
                style={({ pressed }) => [styles.address, pressed && styles.pressed]}
              >
                <Text style={styles.addressText}>{ellipsis(ethCreation.address)}</Text>
                <Image source={icon.switchAddress} style={styles.switch} />
              </Pressable>
            </View>
            <Image source={icon.checkBlue} style={size.icon} />
          </View>
        )}
        <Button
          size="large"
          testID="confirmPay"
          title={t('confirm_pay')}
          loading={isLoading}
          disabled={!ethCreation}
          onPressIn={() => pay('eth')}
        />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  panel: {
    paddingHorizontal: 20,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    backgroundColor: color.white,
  },
  bar: { height: 56, flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, color: color.t2, fontSize: 17, fontWeight: '500', textAlign: 'center' },
  price: {
    marginTop: 12,
    color: color.t2,
    fontSize: 30,
    lineHeight: 40,
    fontWeight: '600',
    textAlign: 'center',
  },
  note: { color: color.t4, fontSize: 13, lineHeight: 19, textAlign: 'center' },
  payment: {
    flexDirection: 'row',
    alignItems: 'center',
    marginVertical: 24,
    padding: 14,
    borderRadius: 8,
    borderWidth: size.pixel,
    borderColor: color.main,
  },
  logo: { width: 32, height: 32 },
  payer: { flex: 1, marginHorizontal: 12 },
  coin: { color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  address: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start' },
  pressed: { opacity: 0.5 },
  addressText: { color: color.t4, fontSize: 13, lineHeight: 19 },
  switch: { width: 16, height: 16, marginLeft: 4 },
});
