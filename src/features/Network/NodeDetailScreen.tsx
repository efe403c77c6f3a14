/*
 * Shows the networks of one chain type in sections, with a testnet switch and, for Ethereum types,
 * ways to edit, hide or add a network. Tapping a row stores its record and opens an action sheet,
 * whose answer acts on that record. Adding goes through a second sheet, then either to a page in
 * the dapp view or through a warning to the form. Both sheets answer with an index, so the order
 * of their options and the checks in the choose functions must stay in step.
 */
import { useRef, useState } from 'react';
import { Pressable, SectionList, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { getNetworkSections, getSortNetworks } from '@/chains/networks/networkLists';
import { BottomBar } from '@/features/Common/FormPage';
import { t } from '@/i18n/translate';
import { getKelmarHost } from '@/services/http/hosts';
import { toDappView } from '@/services/support/pages';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworksByChain } from '@/store/networks/networkSelectors';
import { updateNetwork } from '@/store/networks/networkStore';
import { selectNetworkByWallet, updateTestnetEnabled } from '@/store/networks/selectNetwork';
import { Network, NetworkCategory } from '@/store/networks/types';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { useTestnetEnabled } from '@/store/storeHooks';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { ActionSheet, type ActionSheetHandle, Button, Switch } from '@/ui';
import { BottomDialog } from '@/ui/dialog/BottomDialog';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { NetworkRow } from './NetworkRow';
import { findNetworkUser } from './networkUsers';

/** What follows a choice waits until the sheet has gone. */
const ANSWER_DELAY = 400;

function TestnetRow({ chainType }: { chainType: ChainType }) {
  // A chain type without a setting counts as off.
  const isEnabled = Boolean(useTestnetEnabled(chainType));
  // Ignores the state it is handed, because these selectors are called without it. useSelector
  // still runs the function after store changes, so the lock follows the current wallet.
  const current = useSelector(() => selectNetworkByWallet(selectCurrentWallet()));
  // Testnets can't be switched off under a wallet that is on one; a wallet on another chain type
  // does not lock this switch.
  const isLocked = current.network === Network.testnet && current.chainType === chainType;
  const label = t('enable_testnet_in_network_switch');
  const control = (
    <Switch
      testID="testnetSwitch"
      accessibilityLabel={label}
      value={isEnabled}
      disabled={isLocked}
      onValueChange={(testnetEnabled) => updateTestnetEnabled({ chainType, testnetEnabled })}
    />
  );
  // A disabled switch does not react to a tap, so when locked it is drawn inside a Pressable that
  // tells the reason. pointerEvents none lets the touch reach that Pressable instead of the
  // switch.
  return (
    <View style={styles.testnet}>
      <Text style={styles.testnetText}>{label}</Text>
      {isLocked ? (
        <Pressable
          testID="testnetLock"
          hitSlop={12}
          onPress={() => showAlert(null, t('close_testnet_conflict_error_in_current_wallet'))}
        >
          <View pointerEvents="none">{control}</View>
        </Pressable>
      ) : (
        control
      )}
    </View>
  );
}

/** The ways to a new network: the maker's list, or a form after a warning. */
function AddNetwork({ chainType }: { chainType: ChainType }) {
  const sheet = useRef<ActionSheetHandle>(null);
  const [isWarning, setIsWarning] = useState(false);

  // Index 0 is the quick way; any other index leads to the warning before the custom form.
  const choose = (index: number) =>
    setTimeout(() => {
      if (index === 0) toDappView(getKelmarHost(), 'EVM Kelmar');
      else setIsWarning(true);
    }, ANSWER_DELAY);
  const close = () => setIsWarning(false);
  // Closes the dialog first, since isWarning would otherwise still be true when the user comes
  // back from the form.
  const openForm = () => {
    close();
    NavigationService.navigate({ screen: 'CreateCustomNode', passProps: { chainType } });
  };

  return (
    <>
      <Button
        size="large"
        testID="addNetwork"
        title={t('add_network')}
        onPress={() => sheet.current?.show()}
        containerStyle={styles.add}
      />
      <ActionSheet
        ref={sheet}
        options={[t('quick_to_add'), t('custom')]}
        cancelText={t('cancel')}
        onPress={choose}
      />
      <BottomDialog
        visible={isWarning}
        coverScreen
        position="bottom"
        icon={icon.bigWarning}
        title={t('custom_node')}
        description={t('custom_node_warning')}
        onClose={close}
        rightButton={{ testID: 'understood', title: t('understood'), onPress: openForm }}
      />
    </>
  );
}

/**
 * A network that findNetworkUser reports as in use stays as it is, and the answer picks the
 * message. Otherwise the visibility flips: false becomes true, while true or undefined becomes
 * false.
 */
function changeVisibility(network: NetworkRecord): void {
  const user = findNetworkUser(network);
  if (user) showAlert(null, t(`hidden_network_conflict_error_in_${user}_wallet`));
  else dispatch(updateNetwork({ id: network.id, isVisible: network.isVisible === false }));
}

function Screen({ chainType }: { chainType: ChainType }) {
  const networks = useSelector((state: RootState) => selectNetworksByChain(state, chainType));
  const isTestnetEnabled = useTestnetEnabled(chainType);
  const [selected, setSelected] = useState<NetworkRecord>();
  const sheet = useRef<ActionSheetHandle>(null);

  // Taken from all networks and not from the shown ones: with testnets off, the filter below
  // removes them, and the switch that brings them back would disappear too.
  const hasTestnets = networks.some(({ network }) => network === Network.testnet);
  // With testnets off this keeps mainnet records alone, so a network of any other kind is left out
  // as well.
  const shown = getSortNetworks(networks).filter(
    ({ network }) => isTestnetEnabled || network === Network.mainnet,
  );
  const isEditable = isEthereum(chainType);

  const select = (network: NetworkRecord) => {
    setSelected(network);
    sheet.current?.show();
  };
  // The timer works with the record that was selected in the render where the option was pressed.
  // Index 0 is edit; the sheet has a second option only for the EVM category, so an index above 0
  // means visibility.
  const choose = (index: number) =>
    setTimeout(() => {
      if (!selected) return;
      if (index > 0) return changeVisibility(selected);
      // Adding a network opens the same form without selectedNetwork.
      const passProps = { chainType, selectedNetwork: selected };
      NavigationService.navigate({ screen: 'CreateCustomNode', passProps });
    }, ANSWER_DELAY);
  // Completes the text key, for example hide_network_in_network_switch for a visible network.
  // Before a first choice it is hide as well, but the option is not offered then.
  const visibility = selected?.isVisible === false ? 'show' : 'hide';

  return (
    <View style={styles.page}>
      <SectionList
        sections={getNetworkSections({ networks: shown, chainType })}
        keyExtractor={({ id }) => id}
        stickySectionHeadersEnabled={false}
        renderSectionHeader={({ section: { title } }) =>
          title ? (
            <Text accessibilityRole="header" style={styles.title}>
              {t(title)}
            </Text>
          ) : (
            <View style={styles.gap} />
          )
        }
        renderItem={({ item, index, section }) => (
          <NetworkRow network={item} isLast={index === section.data.length - 1} onSelect={select} />
        )}
        contentContainerStyle={styles.list}
      />
      {(hasTestnets || isEditable) && (
        <BottomBar>
          {hasTestnets && <TestnetRow chainType={chainType} />}
          {isEditable && <AddNetwork chainType={chainType} />}
        </BottomBar>
      )}
      <ActionSheet
        ref={sheet}
        options={[
          t('edit'),
          ...(selected?.category === NetworkCategory.EVM
            ? [t(`${visibility}_network_in_network_switch`)]
            : []),
        ]}
        cancelText={t('cancel')}
        onPress={choose}
      />
    </View>
  );
}

Screen.displayName = 'NodeDetailScreen';
// Runs outside the component and has no access to its props, so chainType is read from the route;
// without params the destructuring throws.
Screen.navigationOptions = ({ route }: Required<ScreenProps>) => {
  const { chainType } = route.params as { chainType: ChainType };
  return { title: t('$name_$noun', { name: chainType, noun: t('node_setting') }) };
};

/** The networks of one chain. */
export const NodeDetailScreen = withScreenComponent(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  list: { paddingBottom: 20 },
  gap: { height: 10 },
  title: { paddingHorizontal: 20, paddingTop: 20, paddingBottom: 8, color: color.t4, fontSize: 13 },
  testnet: { minHeight: 54, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20 },
  testnetText: { flex: 1, marginRight: 16, color: color.t2, fontSize: 15 },
  add: { marginHorizontal: 20, marginVertical: 10 },
});
