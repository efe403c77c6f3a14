/*
 * Decides where biometric signing can be offered and what the header of a sign sheet shows for it.
 * The functions read the store at the moment of the call and subscribe to nothing, so a caller has
 * to ask again after a change. Both the tip and the header control build on isSupportBiometryAuth,
 * which looks at the wallet and the connection but not at the phone's sensor; those two check the
 * biometric mode themselves.
 */
import { isOldTcChain } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { selectBiometricMode } from '@/store/deviceSelectors';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { isTorviWallet, isWatchingWallet } from '@/store/wallets/sources';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { PopupHeaderSlot } from '@/ui/popup/PopupHeader';
import { icon, size } from '@/ui/style';

export function isSupportBiometryAuth(walletId: string): boolean {
  const wallet = selectWalletById(walletId);
  return (
    !isTorviWallet(wallet?.source) &&
    !isWatchingWallet(wallet?.source) &&
    !selectIsOffline() &&
    isOldTcChain(wallet?.chainType)
  );
}

/**
 * A wallet stops qualifying once biometric signing is on or its biometryAuthTipVisibled flag is
 * set.
 */
export function shouldShowBiometryAuthTip(walletId: string): boolean {
  const wallet = selectWalletById(walletId);
  return (
    isSupportBiometryAuth(walletId) &&
    !wallet?.enableDK &&
    !wallet?.biometryAuthTipVisibled &&
    Boolean(selectBiometricMode())
  );
}

/**
 * The header control that switches biometric signing on or, where it is on, leads to the password this once.
 * `beforeLeave` decides when the settings open.
 */
export function getHeaderRightBtnForBiometryAuth(
  walletId: string,
  jumpTo?: (step: string) => void,
  beforeLeave?: (open: () => void) => void,
): PopupHeaderSlot | undefined {
  if (!selectBiometricMode() || !isSupportBiometryAuth(walletId)) return undefined;
  if (selectWalletById(walletId)?.enableDK) {
    // Without a step to jump to, a wallet already signing by biometrics has nothing to offer here.
    if (!jumpTo) return undefined;
    return {
      content: <Image source={icon.passwordKey} style={size.icon} />,
      action: () => jumpTo('password'),
      accessibilityLabel: t('input_password'),
      isConfirming: true,
    };
  }
  const open = () =>
    NavigationService.navigate({
      screen: 'SignFlowModal',
      childScreen: 'WalletBiometryAuth',
      passProps: { walletId },
    });
  return {
    content: <Image source={icon.fingerPrintBlue} style={size.icon} />,
    // With beforeLeave given, nothing opens until it calls the function it receives.
    action: () => (beforeLeave ? beforeLeave(open) : open()),
    accessibilityLabel: t('biometry_auth_setting'),
  };
}
