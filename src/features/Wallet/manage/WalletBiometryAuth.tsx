/*
 * Puts a switch for the wallet's enableDK flag above a list of explanations. Switching on asks for
 * the password, caches a derived key with it and stores the flag only after that; switching off
 * asks for a confirmation and deletes the key before the flag is cleared. The switch shows a local
 * isOn, which moves at once and runs ahead of the store, so a cancelled dialog has to set it back.
 * While work is under way, isBusy locks the switch.
 */
import { useEffect, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { eventBus } from '@/base/eventBus';
import { is } from '@/base/is';
import { messageOf } from '@/base/text';
import { SettingItem } from '@/features/Common/SettingItem';
import { t, tt } from '@/i18n/translate';
import { selectBiometricMode } from '@/store/deviceSelectors';
import { updateIdentity } from '@/store/identityActions';
import type { WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { isIdentityWallet } from '@/store/wallets/sources';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { Image, Switch, Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { cacheDerivedKey, deleteDerivedKey } from './derivedKey';

/**
 * The constant types keep these as literal text keys for t. Titles and texts also serve as React
 * keys, so they must differ within their list.
 */
const tips = [
  {
    title: 'biometry_auth_instruction',
    texts: ['biometry_auth_instruction_detail', 'biometry_auth_instruction_detail_1'],
  },
  { title: 'biometry_auth_risk', texts: ['biometry_auth_risk_detail'] },
  { title: 'biometry_auth_disclaimer', texts: ['biometry_auth_disclaimer_detail'] },
] as const;

const getSensorName = (isFace: boolean) => {
  // The iOS sensors go by their product names in each language; elsewhere the name is translated.
  if (is.iOS()) return isFace ? 'Face ID' : 'Touch ID';
  return t(isFace ? 'face_recognition' : 'fingerprint');
};

function WalletBiometryAuthScreen({ walletId }: { walletId: string }) {
  const wallet = useSelector((state: RootState) => selectWalletById(state, walletId));
  const isFace = useSelector(selectBiometricMode) === 'faceID';
  const isEnabled = Boolean(wallet?.enableDK);
  const [isOn, setIsOn] = useState(isEnabled);
  const [isBusy, setIsBusy] = useState(false);
  // Follows the flag when the store changes it. It doesn't run while the flag keeps its value:
  // after a cancelled prompt the store still says false although isOn was moved to true.
  useEffect(() => setIsOn(isEnabled), [isEnabled]);

  useScreenHandlers({
    onBackHandlerEvent: () => {
      NavigationService.back();
      return true;
    },
  });

  const toggleEnable = (enableDK: boolean) => {
    // Set here as well, because storing an unchanged flag wouldn't wake the effect above and the
    // switch would stay where the user left it.
    setIsOn(enableDK);
    dispatch(updateWallet({ id: walletId, enableDK }));
    // For an identity wallet the identity carries the flag too, and the two are kept equal.
    if (isIdentityWallet(wallet?.source)) dispatch(updateIdentity({ enableDK }));
    // Sent after the store has been updated, so that a listener which reads the wallet finds the
    // new flag.
    eventBus.emit('SignFlow/walletUpdated', walletId);
  };

  const handleError = (error: unknown) => {
    const message = messageOf(error);
    // A failed enable leaves its loading toast standing, so this comes before the alert.
    void Toast.hide();
    toggleEnable(false);
    // Backing out of the biometric question is the user's own choice and gets no alert.
    if (message !== 'biometrics_cancel') showAlert(null, tt(message));
  };

  // Hands the wallet on as one that can't be null. Errors are dealt with inside, so the switch is
  // unlocked after a failure as well.
  const run = async (work: (owner: WalletRecord) => Promise<void>) => {
    if (!wallet) return;
    setIsBusy(true);
    await work(wallet).catch(handleError);
    setIsBusy(false);
  };

  const enable = (password: string) =>
    run(async (owner) => {
      Toast.loading(t('setting_up'));
      // A failure here skips both the success toast and the flag, so the wallet isn't marked as
      // enabled without a cached key.
      await cacheDerivedKey(owner, password);
      Toast.success(t('set_success'));
      toggleEnable(true);
    });

  const disable = () =>
    run(async (owner) => {
      await deleteDerivedKey(owner);
      toggleEnable(false);
    });

  const change = (value: boolean) => {
    // Moves the switch while the question is still open; nothing is stored until the user has
    // answered.
    setIsOn(value);
    if (value) {
      // The last argument puts the switch back to off when the prompt is left without a password.
      passwordPrompt(t('input_wallet_password'), '', enable, () => toggleEnable(false));
      return;
    }
    // Cancelling puts the switch back to on, and only confirming touches the key.
    showAlert(null, t('disable_biometry_auth'), [
      { text: t('cancel'), style: 'cancel', onPress: () => toggleEnable(true) },
      { text: t('confirm'), onPress: disable },
    ]);
  };

  // The switch is also locked without a wallet, as run would return at once and leave it moved
  // with nothing done.
  return (
    <View style={styles.page}>
      <Image source={isFace ? icon.faceIDRound : icon.fingerPrintRound} style={styles.sensor} />
      <SettingItem
        title={getSensorName(isFace)}
        hasArrow={false}
        extraAfter={
          <Switch testID="biometrySwitch" value={isOn} disabled={isBusy || !wallet} onValueChange={change} />
        }
      />
      <ScrollView style={styles.tips} contentContainerStyle={styles.tipsContent}>
        {tips.map(({ title, texts }) => (
          <View key={title} style={styles.tip}>
            <Text accessibilityRole="header" style={styles.tipTitle}>
              {t(title)}
            </Text>
            {texts.map((text) => (
              <Text key={text} style={styles.tipText}>
                {t(text)}
              </Text>
            ))}
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

WalletBiometryAuthScreen.navigationOptions = () => ({
  title: t('biometry_auth_setting'),
  headerTransparent: false,
});

/** Switches signing by face or fingerprint on and off for one wallet. */
export const WalletBiometryAuth = withScreenComponent(WalletBiometryAuthScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  sensor: { width: 72, height: 72, alignSelf: 'center', marginVertical: 32 },
  tips: { flex: 1 },
  tipsContent: { padding: 20 },
  tip: { marginBottom: 20 },
  tipTitle: { color: color.t2, fontSize: 14, lineHeight: 20, fontWeight: '500' },
  tipText: { marginTop: 6, color: color.t4, fontSize: 13, lineHeight: 20 },
});
