import { Pressable } from 'react-native';
import { t } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { updateNetwork } from '@/store/networks/networkStore';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { dispatch } from '@/store/storeAccessor';
import { Image } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { icon } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';

const DURATION = 5000;

function openRpcSettings(network: NetworkRecord): void {
  NavigationService.push({
    screen: 'RPCSetting',
    passProps: {
      chainId: network.chainId,
      selectedNetwork: network,
      selectedRpcUrl: getSelectedRpcUrl(network),
      chainType: network.chainType,
      // The rest of the record may have changed since the warning.
      onSelectedNetworkChange: ({ selectedRpc, customRpcUrlObjs }) =>
        void dispatch(updateNetwork({ id: network.id, selectedRpc, customRpcUrlObjs })),
    },
  });
  void Toast.hide();
}

/** Tells that the network's node doesn't answer, with the way to its settings. */
export function showRpcWarning(network: NetworkRecord): void {
  Toast.show({
    type: 'warning',
    align: 'top',
    duration: DURATION,
    message: t('rpc_network_alert_network_exception', { chainName: network.chainName }),
    elements: (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('rpc_settings_title')}
        hitSlop={10}
        onPress={() => openRpcSettings(network)}
      >
        <Image source={icon.redRightArrowButton} style={{ width: 20, height: 20 }} />
      </Pressable>
    ),
  });
}
