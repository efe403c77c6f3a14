/*
 * Reads an account from the device for each chain with an installed applet, makes wallets of them
 * and leaves the setup for the assets tab. useSetupStep runs the work on showing and on retry. The
 * accounts are gathered first and createWallets comes last, so a failure or a departure while they
 * are being read creates no wallets.
 */
import { updateTipStatus } from '@/features/Common/guideTips';
import { asyncForEach, getSupportedChainTypes, isInstalled } from '@/features/HardWallet/applets';
import { handleConnect } from '@/features/HardWallet/connection';
import { type Account, createWallets, getWallet } from '@/features/HardWallet/deviceWallets';
import { alertError } from '@/features/HardWallet/gate';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import { icon } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { checkUpdate } from '@/wallet/hardware/torvi';
import type { StepProps } from './BindingStep';
import { StepBar, StepFrame } from './StepFrame';
import { useSetupStep } from './useSetupStep';

const SHARE = 80;

function finish(): void {
  updateTipStatus({ tip: 'torvi', status: 1 });
  NavigationService.popToTop();
  NavigationService.navigateWithoutThrottle({ screen: TAB_NAMES.AssetsTab });
}

/**
 * Called by the hook only while the step is still shown. The error itself goes to alertError, and
 * the page keeps a general text beside the retry button.
 */
function describeFailure(error: unknown): string {
  alertError(error);
  return t('import_failed');
}

/** Makes wallets of the device's accounts, which ends the setup. */
export function WalletImportStep({ device }: StepProps) {
  const { progress, message, errorMessage, retry, isGone } = useSetupStep(
    'connecting',
    async (report) => {
      await handleConnect(device);
      report(0, t('importing'));
      const { availableAppList } = await checkUpdate();
      const chains = getSupportedChainTypes(availableAppList.filter(isInstalled));
      // Three chains get 26 each and begin at 0, 26 and 52; the report of SHARE then brings the
      // bar to 80 whatever the rounding lost.
      const share = Math.floor(SHARE / chains.length);
      const accounts: Account[] = [];
      await asyncForEach(chains, async (chainType, index) => {
        report(index * share, t('importing_wallet_$name', { name: chainType }));
        accounts.push(await getWallet(device.id, chainType));
      });
      // Also the last stop for a step that was left: report throws then, and createWallets isn't
      // reached.
      report(SHARE, t('importing'));
      createWallets(device.id, accounts);
      return () =>
        showSuccess(t('import_wallet_success'), () => {
          // The toast's callback comes later, and without this check finish would pull a user who
          // has already left back to the assets tab.
          if (!isGone.current) finish();
        });
    },
    { describe: describeFailure },
  );

  return (
    <StepFrame title={t('the_last_step')} message={message} errorMessage={errorMessage} onRetry={retry}>
      <Image source={icon.torviImport} />
      <StepBar progress={progress} />
    </StepFrame>
  );
}
