/*
 * Walks a device through setup as a small state machine whose state is the lifecycle status.
 * Screen holds the status, Step picks the page for it, and a page that is done hands the next
 * status to onSuccess, which is setStatus itself. No fixed order is laid down here: the pages
 * follow what is reported, so some may be skipped. WalletImportStep ends the flow by navigating
 * away and reports no further status.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { doNothing } from '@/base/errorReporter';
import { getPlainHeader } from '@/features/Common/pageParts';
import type { Device, DeviceLifecycleState } from '@/features/HardWallet/connection';
import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { getEnvConfig } from '@/services/http/hosts';
import { selectLocale } from '@/store/deviceSelectors';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { ActivateStep } from './ActivateStep';
import { AppletInstallStep } from './AppletInstallStep';
import { BindingStep, type StepProps } from './BindingStep';
import { GuideStep } from './GuideStep';
import { WalletImportStep } from './WalletImportStep';

const SETUP_PROGRESS_STEPS = ['unbound', 'inactivated', 'activated', 'ready'];

function Step({ status, ...step }: StepProps & { status: DeviceLifecycleState }) {
  switch (status) {
    case 'unbound':
    case 'bound_other':
      // Both states share one component, so without the key React would keep the instance, with
      // its typed text and refs, when one state follows the other.
      return <BindingStep key={status} status={status} {...step} />;
    case 'inactivated':
      return <ActivateStep {...step} />;
    case 'activated':
      return <GuideStep {...step} />;
    case 'update':
      return <AppletInstallStep {...step} />;
    case 'ready':
      return <WalletImportStep {...step} />;
    default:
      return <Text style={styles.unknown}>{t('operate_failed')}</Text>;
  }
}

const SetupProgress = ({ status }: { status: DeviceLifecycleState }) => {
  // For 'activated' this is 2, so three of the four segments are filled. 'bound_other' and
  // 'update' aren't in the list and give -1, which fills none.
  const reached = SETUP_PROGRESS_STEPS.indexOf(status);
  return (
    <View testID="setupProgress" style={styles.progress}>
      {SETUP_PROGRESS_STEPS.map((step, index) => (
        <View key={step} style={[styles.segment, index <= reached && styles.reached]} />
      ))}
    </View>
  );
};

/**
 * The address is put together on each tap, so it carries the locale of that moment. A rejected
 * openUrl is handed to doNothing and not shown on the page.
 */
const openTutorial = () =>
  openUrl(`${getEnvConfig().TORVI_URL}/get-started?locale=${selectLocale()}`).catch(doNothing);

interface Props {
  /** The device has never been set up. */
  firstTime: boolean;
  status: DeviceLifecycleState;
  device: Device;
}

function Screen({ firstTime, status: firstStatus, device }: Props) {
  // The prop is just the starting point: a later change of it doesn't move the flow.
  const [status, setStatus] = useState(firstStatus);
  const paddingBottom = useBottomInset();
  useScreenHandlers({ goTutorial: openTutorial });
  return (
    <View style={[styles.page, { paddingBottom }]}>
      {firstTime && <SetupProgress status={status} />}
      <Step status={status} device={device} onSuccess={setStatus} />
    </View>
  );
}

Screen.displayName = 'HardWalletSetupFlow';
Screen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  ...getPlainHeader(color.white),
  // The id goTutorial is also the key under which Screen registers openTutorial, so rename the two
  // together.
  headerRight: () =>
    renderHeaderButtons(route, { id: 'goTutorial', title: t('tutorial'), tintColor: color.main }),
});

/** Leads a connected device from whatever state it is in to wallets in the app. */
export const HardWalletSetupFlow = withScreenComponent(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  progress: { flexDirection: 'row', gap: 5 },
  segment: { flex: 1, height: 2, backgroundColor: color.t8 },
  reached: { backgroundColor: color.main },
  unknown: { margin: 30, color: color.t4, fontSize: 15, lineHeight: 22, textAlign: 'center' },
});
