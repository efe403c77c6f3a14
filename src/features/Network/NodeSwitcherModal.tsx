/*
 * Shows the networks of one chain type in a bottom sheet, split into mainnet and testnet tabs when
 * testnets are enabled and as a single mainnet list otherwise. Content takes the current network
 * and the candidates from the route, sorts them, drops the hidden ones and groups the rest into
 * sections. The lists receive these sections together with the current network. The gear in the
 * header closes the sheet and then opens the node settings of the same chain type.
 */
import { useEffect, useState } from 'react';
import { Pressable, View } from 'react-native';
import { getNetworkSections, getSortNetworks, type NetworkSection } from '@/chains/networks/networkLists';
import { FeeTabBar } from '@/features/Common/FeeTabBar';
import { Pager } from '@/features/Common/Pager';
import { SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { t } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { updateTestnetEnabled } from '@/store/networks/selectNetwork';
import { Network } from '@/store/networks/types';
import { useTestnetEnabled } from '@/store/storeHooks';
import { Image } from '@/ui';
import { Overlay } from '@/ui/modal/Backdrops';
import { GestureHeader } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { NetworkSwitcherList } from './NetworkSwitcherList';

/**
 * Milliseconds between closing the sheet and opening the settings screen.
 */
const SETTINGS_DELAY = 200;

interface TabsProps {
  mainnetSections: NetworkSection[];
  testnetSections: NetworkSection[];
  currentNetwork: NetworkRecord;
  /** The tab at first. */
  activeIdx: number;
}

/**
 * The tab bar and the pager share one index, so a tap on a tab moves the page and a swipe moves
 * the tab.
 */
export function NetworkSwitcherTabs({
  mainnetSections,
  testnetSections,
  currentNetwork,
  activeIdx,
}: TabsProps) {
  // Read on mounting only: a later change of activeIdx does not move the user to another tab.
  const [index, setIndex] = useState(activeIdx);
  // Starts from the window width so that the pages have a size before the first layout event. An
  // event with width 0 keeps the last value: after 390, a layout of 0 leaves 390.
  const [width, setWidth] = useState(size.windowWidth);
  return (
    <>
      <FeeTabBar
        tabs={[
          { key: 'mainnet', title: t('mainnet_network') },
          { key: 'testnet', title: t('testnet_network') },
        ]}
        activeIdx={index}
        onChange={setIndex}
      />
      <Pager
        index={index}
        onIndexChange={setIndex}
        width={width}
        pageWidth={width}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)}
        style={styles.pager}
      >
        <NetworkSwitcherList networkSections={mainnetSections} currentNetwork={currentNetwork} />
        <NetworkSwitcherList networkSections={testnetSections} currentNetwork={currentNetwork} />
      </Pager>
    </>
  );
}

interface Props {
  route?: { params?: { currentNetwork: NetworkRecord; networks: NetworkRecord[] } };
}

/**
 * The pop comes first, so the settings are not pushed while the sheet is still on top. The timer
 * does not belong to the component and therefore fires even after the sheet has unmounted.
 */
function openSettings(chainType: NetworkRecord['chainType']): void {
  NavigationService.pop();
  setTimeout(
    () => NavigationService.navigate({ screen: 'NodeDetail', passProps: { chainType } }),
    SETTINGS_DELAY,
  );
}

function Content({ route }: Props) {
  // Opened without params, the sheet has an empty record and no networks: chainType is undefined
  // and isTestnet is false.
  const { currentNetwork = {} as NetworkRecord, networks = [] } = route?.params ?? {};
  const { chainType } = currentNetwork;
  const isTestnet = currentNetwork.network === Network.testnet;
  const isTestnetEnabled = useTestnetEnabled(chainType);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, on opening
  useEffect(() => {
    // A testnet in use would have no tab while testnets are disabled, so opening the sheet on one
    // turns them on for this chain type.
    if (isTestnet && !isTestnetEnabled) updateTestnetEnabled({ chainType, testnetEnabled: true });
  }, []);

  // A record without isVisible counts as visible; an explicit false is what hides it.
  const visible = getSortNetworks(networks).filter(({ isVisible }) => isVisible !== false);
  const getSections = (kind: NetworkRecord['network']) =>
    getNetworkSections({ networks: visible.filter(({ network }) => network === kind), chainType });

  return (
    <View style={styles.sheet}>
      <GestureHeader />
      <SheetHeader
        style={styles.header}
        right={
          <Pressable
            testID="networkSettings"
            accessibilityRole="button"
            accessibilityLabel={t('node_setting')}
            hitSlop={12}
            onPress={() => openSettings(chainType)}
          >
            <Image source={icon.settingBlack} style={size.icon} />
          </Pressable>
        }
      >
        <SheetTitle text={t('node_switch')} />
      </SheetHeader>
      {isTestnetEnabled ? (
        <NetworkSwitcherTabs
          mainnetSections={getSections(Network.mainnet)}
          testnetSections={getSections(Network.testnet)}
          currentNetwork={currentNetwork}
          activeIdx={isTestnet ? 1 : 0}
        />
      ) : (
        <NetworkSwitcherList networkSections={getSections(Network.mainnet)} currentNetwork={currentNetwork} />
      )}
    </View>
  );
}

/** Changes the network of the current wallet. */
export const NodeSwitcherModal = withModal(Content, { height: 560, overlay: <Overlay.Secondary /> });

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.ground },
  header: { height: 44, backgroundColor: color.ground },
  pager: { flex: 1 },
});
