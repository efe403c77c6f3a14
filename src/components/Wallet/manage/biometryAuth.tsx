import { isOldTcChain } from '@/app/base/chainTypes';
import { selectIsOffline } from '@/app/localData/globalSelectors';
import { NavigationService } from '@/app/navigation/NavigationService';
import { selectBiometricMode } from '@/app/store/deviceSelectors';
import { t } from '@/i18n/translate';
import { Image } from '@/libs/eui/icon/Image';
import type { PopupHeaderSlot } from '@/libs/eui/popup/PopupHeader';
import { icon, size } from '@/libs/eui/style';
import { isTorviWallet, isWatchingWallet } from '@/wallet/records/sources';
import { selectWalletById } from '@/wallet/records/walletSelectors';

export function isSupportBiometryAuth(walletId: string): boolean {
  const wallet = selectWalletById(walletId);
  return (
    !isTorviWallet(wallet?.source) &&
    !isWatchingWallet(wallet?.source) &&
    !selectIsOffline() &&
    isOldTcChain(wallet?.chainType)
  );
}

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
    if (!jumpTo) return undefined;
    return {
      content: <Image source={icon.passwordKey} style={size.icon} />,
      action: () => jumpTo('password'),
      accessibilityLabel: t('input_password'),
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
    action: () => (beforeLeave ? beforeLeave(open) : open()),
    accessibilityLabel: t('biometry_auth_setting'),
  };
}
