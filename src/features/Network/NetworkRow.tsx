/*
 * Draws one network of the node settings with its icon, name, selected RPC URL and the state of
 * that URL. The URL goes two ways: masked into the text, and unmasked into NetworkStateWithPing,
 * which needs the real address to probe it. A tap passes the whole record back to the list, which
 * decides what to do with it.
 */
import { Text, View } from 'react-native';
import { isEthereum } from '@/base/chainTypes';
import { maskInfuraKey } from '@/chains/networks/networkLists';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import type { NetworkRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { NetworkIcon } from './NetworkIcon';
import { NetworkStateWithPing } from './NetworkState';

interface Props {
  network: NetworkRecord;
  isLast: boolean;
  onSelect: (network: NetworkRecord) => void;
}

/** A network with its node and how well that answers. */
export function NetworkRow({ network, isLast, onSelect }: Props) {
  // isVisible may be absent, which counts as visible: only an explicit false dims the row.
  const { chainType, chainName, iconUrls, isVisible } = network;
  const rpc = getSelectedRpcUrl(network) ?? '';
  // Only Ethereum-type networks can be opened; for the others the press, the button role and the
  // arrow go together.
  const isEditable = isEthereum(chainType);
  return (
    <PlatformTouchable
      testID={`network-${network.caip2}`}
      accessibilityRole={isEditable ? 'button' : undefined}
      disabled={!isEditable}
      onPress={() => onSelect(network)}
      style={[styles.row, isVisible === false && styles.hidden]}
    >
      <NetworkIcon iconUrls={iconUrls} />
      <View style={[styles.content, !isLast && styles.divider]}>
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name}>
            {chainName}
          </Text>
          <Text numberOfLines={1} style={styles.url}>
            {maskInfuraKey(rpc)}
          </Text>
        </View>
        <NetworkStateWithPing chainType={chainType} rpc={rpc} isDetectRPC />
        {isEditable && <Image source={icon.forward} style={styles.arrow} />}
      </View>
    </PlatformTouchable>
  );
}

/**
 * The divider belongs to the content and not to the row, so it starts at 20 + 32 + 12 = 64, right
 * of the icon, and runs to the edge.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingLeft: 20, backgroundColor: color.white },
  hidden: { opacity: 0.5 },
  content: {
    flex: 1,
    minHeight: 66,
    flexDirection: 'row',
    alignItems: 'center',
    marginLeft: 12,
    paddingRight: 16,
  },
  divider: { borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  texts: { flex: 1, marginRight: 12 },
  name: { color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  url: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
  arrow: { width: 16, height: 16, marginLeft: 8 },
});
