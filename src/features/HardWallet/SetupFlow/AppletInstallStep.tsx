/*
 * Brings the device's applets up to date: it connects, asks what can be installed or updated,
 * handles each applet and then reads the lifecycle state that decides the next page. useSetupStep
 * starts the work by itself, and a retry asks for the list anew instead of going on with the old
 * one.
 */
import {
  asyncForEach,
  isAppletInstallSupported,
  isAppletUpdateSupported,
  sortApplets,
} from '@/features/HardWallet/applets';
import { getLifecycle, handleConnect } from '@/features/HardWallet/connection';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { icon } from '@/ui/style';
import { checkUpdate, downloadApp, updateApp } from '@/wallet/hardware/torvi';
import type { StepProps } from './BindingStep';
import { StepBar, StepFrame } from './StepFrame';
import { useSetupStep } from './useSetupStep';

/** Where the bar stands when the first applet begins, and what all of them move it by. */
const START = 20;
const SHARE = 80;

/** Installs and updates what the device has waiting. */
export function AppletInstallStep({ device, onSuccess }: StepProps) {
  const { progress, message, errorMessage, retry } = useSetupStep('connecting', async (report) => {
    await handleConnect(device);
    report(0, t('checking'));
    const { availableAppList } = await checkUpdate();
    const applets = sortApplets(
      availableAppList.filter(
        (applet) => isAppletInstallSupported(applet) || isAppletUpdateSupported(applet),
      ),
    );
    // Three applets get 26 each and begin at 20, 46 and 72; the hook's 100 closes the gap left by
    // rounding down. An empty list gives Infinity, which is read only in the callback for an
    // applet.
    const share = Math.floor(SHARE / applets.length);
    await asyncForEach(applets, async ({ name, installMode }, index) => {
      report(START + index * share, t('installing_applet_$name', { name }));
      await (installMode === 'update' ? updateApp(name) : downloadApp(name));
    });
    // Handing on 'update' would set the status that the flow already has, and React would leave
    // this page standing at 100%. As an error it offers a retry.
    const next = await getLifecycle();
    // The device still wants what it has just got.
    if (next === 'update') throw new Error('operate_failed');
    return () => onSuccess(next);
  });

  return (
    <StepFrame title={t('download_the_applet')} message={message} errorMessage={errorMessage} onRetry={retry}>
      <Image source={icon.torviApplets} />
      <StepBar progress={progress} />
    </StepFrame>
  );
}
