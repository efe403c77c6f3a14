import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, Text } from 'react-native';
import { connectTorvi } from '@/features/HardWallet/connectTorvi';
import { getSafetyMode, SafetyMode } from '@/features/SignFlow/safetyMode';
import { useReadFirst } from '@/features/SignFlow/steps/reading';
import { SignFlowConfirmButton } from '@/features/SignFlow/steps/SignFlowConfirmButton';
import { StepFrame } from '@/features/SignFlow/steps/StepFrame';
import type { Authorization } from '@/features/Zksync/signing';
import { t } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { selectBiometricMode } from '@/store/deviceSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { Image } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  title: string;
  wallet: WalletRecord;
  /** What is authorised. */
  deeds: string;
  /** Done when the payment has succeeded or failed. */
  onConfirm: (authorization: Authorization) => Promise<void>;
  onCancel: () => void;
  onError: (error: unknown) => void;
  children: ReactNode;
}

/** Lets the user authorise a payment the way the wallet allows, one at a time. */
export function ZksyncConfirmFrame({ title, wallet, deeds, onConfirm, onCancel, onError, children }: Props) {
  const [safetyMode] = useState(() => getSafetyMode(selectWalletById(wallet.id)));
  const [isSigning, setIsSigning] = useState(false);
  const isBusy = useRef(false);
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  async function authorize(mode: SafetyMode, password?: string) {
    if (mode === SafetyMode.torvi && !(await connectTorvi(wallet))) return undefined;
    if (mode !== SafetyMode.derivedKey) return { safetyMode: mode, password };
    const { derivedKey } = await legacyKeyStore.getDerivedKey({ id: wallet.fileId ?? '' });
    return { safetyMode: mode, derivedKey };
  }

  async function confirm(mode: SafetyMode, password?: string): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      const authorization = await authorize(mode, password);
      // A sheet that the user has closed meanwhile pays nothing.
      if (!authorization || isGone.current) return;
      setIsSigning(true);
      await onConfirm(authorization);
    } catch (error) {
      onError(error);
    } finally {
      isBusy.current = false;
      if (!isGone.current) setIsSigning(false);
    }
  }

  const askPassword = () =>
    passwordPrompt(t('wallet_password'), '', (password) => void confirm(SafetyMode.password, password));

  const openBiometry = () => {
    NavigationService.pop();
    NavigationService.navigateWithoutThrottle({
      screen: 'SignFlowModal',
      childScreen: 'WalletBiometryAuth',
      passProps: { walletId: wallet.id },
    });
  };

  const close = () => {
    if (safetyMode !== SafetyMode.torvi || !isSigning) return onCancel();
    showAlert(t('exit_the_signature'), t('please_exit_the_torvi_confirmation'), [
      { text: t('cancel'), style: 'cancel' },
      { text: t('confirm'), onPress: onCancel },
    ]);
  };

  const switches = {
    torvi: undefined,
    password: selectBiometricMode()
      ? {
          content: <Image source={icon.fingerPrintGray} style={size.icon} />,
          action: openBiometry,
          accessibilityLabel: t('biometry_auth_setting'),
        }
      : undefined,
    derivedKey: { content: t('password'), action: askPassword, isConfirming: true },
  };

  const controls = {
    torvi: (
      <SignFlowConfirmButton
        testID="zksyncConfirm"
        title={t(isSigning ? 'please_confirm_signing_on_torvi' : 'sign_by_torvi')}
        loading={isSigning}
        onPress={() => void confirm(SafetyMode.torvi)}
      />
    ),
    password: (
      <SignFlowConfirmButton
        testID="zksyncConfirm"
        title={t('confirm')}
        loading={isSigning}
        onPress={askPassword}
      />
    ),
    derivedKey: <BiometryButton isOff={isSigning} onPress={() => void confirm(SafetyMode.derivedKey)} />,
  };

  return (
    <StepFrame
      header={{
        title,
        left: { content: <Image source={icon.close} style={size.icon} />, action: close },
        right: switches[safetyMode],
      }}
      deeds={deeds}
      footer={controls[safetyMode]}
    >
      {children}
    </StepFrame>
  );
}

function BiometryButton({ isOff, onPress }: { isOff: boolean; onPress: () => void }) {
  const readFirst = useReadFirst();
  const isFace = selectBiometricMode()?.toLowerCase() === 'faceid';
  return (
    <Pressable
      accessibilityRole="button"
      testID="zksyncConfirm"
      disabled={isOff}
      onPress={() => readFirst(onPress)}
      style={({ pressed }) => [styles.biometry, (pressed || isOff) && styles.pressed]}
    >
      <Image source={isFace ? icon.faceid : icon.fingerPrintBlue} style={styles.biometryIcon} />
      <Text style={styles.biometryText}>{t('confirm')}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  biometry: { alignItems: 'center', paddingVertical: 8 },
  pressed: { opacity: 0.5 },
  biometryIcon: { width: 45, height: 45 },
  biometryText: { marginTop: 4, color: color.main, fontSize: 14, lineHeight: 20 },
});
