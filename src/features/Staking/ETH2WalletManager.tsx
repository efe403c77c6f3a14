/*
 * Shows the staking public key that belongs to one wallet, or a button that creates it when there
 * is none. A press runs the wallet checks, then asks for the password, then derives the key. The
 * page drops the result of that last step and reads the key from the store through a selector, so
 * the card changes once the store holds the key. Failures end in an alert, and the page can then
 * be used again.
 */
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { messageOf } from '@/base/text';
import { copyText } from '@/features/Common/copyText';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { selectWalletByRelatedAddress } from '@/store/wallets/walletSelectors';
import { Button } from '@/ui/buttons/Button';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { Image } from '@/ui/icon/Image';
import { usePage } from '@/ui/navigation/usePage';
import { color, icon, StyleSheet } from '@/ui/style';
import { commonHeaderStyle } from './headerStyle';
import { Title } from './kit/layout';
import { screenWithHelper } from './kit/screens';
import { getPubkey, verifyIdentityWallet } from './purchase/eth2Wallet';
import { isAllowStaking } from './purchase/payment';
import { hasPublicKey } from './purchase/withdrawalCredential';

const KEY_ARTICLE = '900005242126';

/**
 * Throws instead of returning a flag, so both checks reach the caller's single catch. The identity
 * check comes first; a wallet that fails it is not tested for its source.
 */
function checkWallet(wallet: WalletRecord): void {
  verifyIdentityWallet(wallet);
  if (!isAllowStaking(wallet.source)) throw new Error(t('mnemonic_source_required_wallet'));
}

function ManagerPage({ managingWallet }: { managingWallet: WalletRecord }) {
  const { address } = managingWallet;
  // The key sits on a related wallet record, not on the managing wallet itself. The lookup may
  // find nothing, hence the optional chaining below; a missing record and a record without a
  // usable key both lead to the card with the button.
  const related = useSelector((state: RootState) => selectWalletByRelatedAddress(state, address));
  const [isBusy, setIsBusy] = useState(false);
  const publicKey = related?.publicKey;
  const page = usePage();

  // Runs after the password is entered. It catches its own errors, which lets the caller drop the
  // promise with void.
  const make = async (password: string) => {
    setIsBusy(true);
    try {
      await page.during(t('adding'), () => getPubkey(address, password));
    } catch (error) {
      // Analytics receives the raw message, while the alert shows it passed through tt.
      const message = messageOf(error);
      track('wallet_manage_eth2$create', { is_success: false, message });
      // The work may outlast the page. The failure is tracked in either case, but the alert
      // appears only while the page is still open.
      if (page.isOpen()) showAlert(tt(message));
    } finally {
      // Runs after success and failure alike; without it a wrong password would leave the button
      // disabled.
      setIsBusy(false);
    }
  };

  // The checks come before the prompt, so nobody types a password for a wallet that cannot be
  // used. A failed check returns early and leaves isBusy untouched.
  const generate = () => {
    try {
      checkWallet(managingWallet);
    } catch (error) {
      return showAlert(messageOf(error));
    }
    passwordPrompt(t('wallet_password'), '', (password) => void make(password));
  };

  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Title>{t('eth2_wallet_management')}</Title>
      {hasPublicKey(publicKey) ? (
        <View style={[styles.card, styles.fullCard]}>
          <Image source={icon.node} tintColor={color.white} style={styles.watermark} />
          <Text style={styles.label}>{t('public_key_address')}</Text>
          <Pressable
            accessibilityRole="button"
            testID="eth2PublicKey"
            onPress={() => void copyText(publicKey)}
            style={styles.line}
          >
            <Text style={styles.key}>{publicKey}</Text>
            <Image source={icon.copyWhite} style={styles.copy} />
          </Pressable>
        </View>
      ) : (
        <View style={[styles.card, styles.emptyCard]}>
          <Image source={icon.stakingLogo} style={styles.logo} />
          <Button
            testID="generateEth2Wallet"
            title={t('generate_eth2_wallet')}
            color={color.stakingETH2}
            disabled={isBusy}
            onPress={generate}
            style={styles.button}
            textStyle={styles.buttonText}
          />
        </View>
      )}
      <Text style={styles.description}>{t('generate_eth2_wallet_desc')}</Text>
    </ScrollView>
  );
}

/** The key that withdraws what an address has staked. */
export const ETH2WalletManager = screenWithHelper({ addr: KEY_ARTICLE })(ManagerPage, () => ({
  headerStyle: { ...commonHeaderStyle, backgroundColor: color.paleGrey },
}));

/**
 * Both pictures stand partly outside their card through negative offsets, and overflow on the card
 * cuts them off at its rounded edge.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.paleGrey },
  content: { paddingTop: 8, paddingHorizontal: 15, paddingBottom: 30 },
  card: {
    minHeight: 145,
    marginTop: 20,
    padding: 20,
    borderRadius: 12,
    overflow: 'hidden',
    justifyContent: 'center',
  },
  fullCard: { backgroundColor: color.stakingETH2 },
  emptyCard: { backgroundColor: '#D0F3FB' },
  logo: { position: 'absolute', right: -16, bottom: -20, width: 110, height: 110 },
  watermark: { position: 'absolute', right: -20, bottom: -34, width: 160, height: 160, opacity: 0.12 },
  label: { color: color.white, fontSize: 15, lineHeight: 21 },
  line: { flexDirection: 'row', alignItems: 'center', marginTop: 8 },
  key: { flex: 1, minWidth: 0, color: color.white, fontSize: 13, lineHeight: 19 },
  copy: { width: 16, height: 16, marginLeft: 10 },
  button: { minWidth: 145, minHeight: 39, borderRadius: 20, paddingHorizontal: 16 },
  buttonText: { fontSize: 15 },
  description: { marginTop: 14, color: color.t13, fontSize: 13, lineHeight: 19 },
});
