/*
 * Shows the remote fragment at the given uri and hands it, under debug, what is known of the
 * device, the network, the user and the app.
 */
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { RemoteFragments } from '@/ui';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { getDeviceEnvInfo } from './deviceEnvironment';

function NetworkDetectionScreen({ uri }: { uri: string }) {
  const wallet = useSelector(selectCurrentWallet);
  // A change of the current wallet renders the screen again, and the details are then gathered
  // afresh.
  return <RemoteFragments uri={uri} data={{ debug: getDeviceEnvInfo(wallet) }} />;
}

NetworkDetectionScreen.displayName = 'NetworkDetection';
NetworkDetectionScreen.navigationOptions = () => ({ title: t('network_detection') });

/** The remote page that checks the connection. */
export const NetworkDetection = withScreenComponent(NetworkDetectionScreen);
