/*
 * Lets the user select the RPC URL of a network and add, edit or delete own URLs, while default
 * URLs can only be selected. The screen works on its own copy of the record, and add, edit, remove
 * and choose all end in change, which updates that copy and reports it to the parent. New and
 * edited URLs come from promptRPCInput, whose callback may run much later, so the handlers build
 * on the latest ref and not on the rendered state. Ping and block height come from the shared
 * network state context, which is asked to test the URLs on opening and on demand.
 */
import { Children, type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import type { ChainId } from '@/base/caip2';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { maskInfuraKey } from '@/chains/networks/networkLists';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { NetworkRecord } from '@/store/models/types';
import { getRpcUrls, getSelectedRpcUrl, replaceRpcUrl } from '@/store/networks/rpcUrls';
import { ActionSheet, type ActionSheetHandle, Image, Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { useNetworkStateContext } from './NetworkStateContext';
import { promptRPCInput, URL_PREFIX } from './promptRPCInput';
import { RPCSettingItem } from './RPCSettingItem';

const RPCSettingClassHeader = ({ title, right }: { title: string; right?: ReactNode }) => (
  <View style={styles.header}>
    <Text accessibilityRole="header" style={styles.title}>
      {title}
    </Text>
    {right}
  </View>
);

/**
 * Children.map flattens nested arrays, so two URLs followed by the add button make three rows with
 * two dividers. An empty URL list adds no row, and the add button then has no divider above it.
 */
const RPCContainer = ({ children }: { children: ReactNode }) => (
  <View style={styles.container}>
    {Children.map(children, (row, index) => (
      <>
        {index > 0 && <View style={styles.divider} />}
        {row}
      </>
    ))}
  </View>
);

interface BlockProps {
  title: string;
  right?: ReactNode;
  children: ReactNode;
}

export const RPCSettingBlock = ({ title, right, children }: BlockProps) => (
  <>
    <RPCSettingClassHeader title={title} right={right} />
    <RPCContainer>{children}</RPCContainer>
  </>
);

const AddRPC = ({ onPress }: { onPress: () => void }) => (
  <Pressable testID="addRpc" accessibilityRole="button" onPress={onPress} style={styles.add}>
    <Image source={icon.plusBlue} style={styles.plus} />
    <Text style={styles.link}>{t('rpc_network_settings_button_add_rpc')}</Text>
  </Pressable>
);

interface Props {
  /** Empty for a network that is still to be created. */
  selectedNetwork: Partial<NetworkRecord>;
  /** Hears of the whole record after each change. */
  onSelectedNetworkChange: (network: Partial<NetworkRecord>) => void;
  /**
   * Called just for changes that select a URL, and before onSelectedNetworkChange.
   */
  onRPCChange?: (url: string) => void;
  /** What the nodes of new URLs must serve. */
  chainId?: ChainId;
  /**
   * Takes precedence over the selection derived from the record.
   */
  selectedRpcUrl?: string;
  chainType: ChainType;
}

/**
 * The part of the record that this screen may change.
 */
type RpcFields = Partial<Pick<NetworkRecord, 'selectedRpc' | 'customRpcUrlObjs'>>;

function Screen({
  selectedNetwork,
  onSelectedNetworkChange,
  onRPCChange,
  chainId,
  selectedRpcUrl = getSelectedRpcUrl(selectedNetwork),
  chainType,
}: Props) {
  // Later changes of the props do not reach this copy; the parent follows it through the callbacks
  // instead.
  const [network, setNetwork] = useState({ ...selectedNetwork, selectedRpc: selectedRpcUrl });
  // A URL may pass its checks after later changes.
  const latest = useRef(network);
  const probes = useNetworkStateContext();
  // One sheet serves the rows of all own URLs. Its handler goes by position, with index 0 for
  // editing and any other for deleting, so the order of the options must match.
  const sheet = useRef<ActionSheetHandle>(null);
  // The URL whose info button was pressed last, which is what the sheet acts on.
  const [ownUrl, setOwnUrl] = useState('');

  const { caip2, selectedRpc } = network;
  const customRpcs = network.customRpcUrlObjs ?? [];
  const customUrls = getRpcUrls(customRpcs);
  const defaultUrls = getRpcUrls(network.rpcUrlObjs);
  // For use in callbacks: customRpcs above belongs to one render and may lack URLs added since.
  const latestCustomRpcs = () => latest.current.customRpcUrlObjs ?? [];

  // Merges the fields into the record. The ref is set before the state, so a second change ahead
  // of the next render builds on the first one and does not drop it.
  const change = (fields: RpcFields) => {
    latest.current = { ...latest.current, ...fields };
    setNetwork(latest.current);
    if (fields.selectedRpc) onRPCChange?.(fields.selectedRpc);
    onSelectedNetworkChange(latest.current);
  };

  // Selects a URL, optionally together with a new list of own URLs, so that both reach the parent
  // in one report.
  const choose = (url: string, fields?: RpcFields) => {
    // A URL just added or edited is not in the latest record yet, hence the look into the given
    // list first. Selecting a default URL is not tracked.
    if (getRpcUrls(fields?.customRpcUrlObjs ?? latestCustomRpcs()).includes(url)) {
      const message = probes?.networkStates[url]?.ping;
      track('wallet_configurenode_configuredrpc', { actionType: 'click', caip2, message });
    }
    Toast.info(t('rpc_network_has_changed'));
    change({ ...fields, selectedRpc: url });
  };

  // Tests the URLs of the current render; without a context around the screen it does nothing.
  const testSpeed = () => probes?.batchUpdateNetworkState(chainType, [...customUrls, ...defaultUrls]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, on opening
  useEffect(() => {
    // The parent gets a first report because the selection here may have been derived and be
    // absent from its own record.
    testSpeed();
    onSelectedNetworkChange(latest.current);
  }, []);

  const question = {
    selectedNetwork: network,
    customRpcs,
    // Nodes of other chains know no chain id.
    chainId: isEthereum(chainType) ? chainId : undefined,
  };

  const add = () =>
    promptRPCInput({ ...question, defaultValue: URL_PREFIX }, (url) => {
      track('wallet_configurenode_addrpc_confirm', { actionType: 'click', caip2 });
      // Not awaited: the URL joins the list at once and its ping appears when the node answers.
      void probes?.updateNetworkState(chainType, url);
      const customRpcUrlObjs = [...latestCustomRpcs(), { url }];
      // The first URL of a network without a selection is selected right away. With one in place,
      // the new URL is merely appended.
      if (latest.current.selectedRpc) change({ customRpcUrlObjs });
      else choose(url, { customRpcUrlObjs });
    });

  const edit = (oldUrl: string) =>
    promptRPCInput({ ...question, defaultValue: oldUrl }, (url) => {
      void probes?.updateNetworkState(chainType, url);
      const customRpcUrlObjs = replaceRpcUrl(latestCustomRpcs(), oldUrl, url);
      // Compared when the prompt is confirmed, not when it opens. If the old URL is selected by
      // then, the selection moves to its replacement, as it would otherwise point to a URL no
      // longer in the list.
      if (latest.current.selectedRpc === oldUrl) choose(url, { customRpcUrlObjs });
      else change({ customRpcUrlObjs });
    });

  const remove = (oldUrl: string) => {
    // Deleting the URL in use would leave a selection that is in neither list, so the user has to
    // select another one first.
    if (oldUrl === latest.current.selectedRpc) {
      return showAlert(t('rpc_settings_alert_cannot_delete_selected_rpc'));
    }
    change({ customRpcUrlObjs: latestCustomRpcs().filter(({ url }) => url !== oldUrl) });
  };

  // Sits in the header of the default block, or in that of the configured block when there are no
  // default URLs.
  const speedTest = (
    <Pressable testID="testSpeed" accessibilityRole="button" hitSlop={10} onPress={testSpeed}>
      <Text style={styles.link}>{t('rpc_settings_label_test_speed')}</Text>
    </Pressable>
  );

  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <View accessibilityRole="radiogroup">
        {defaultUrls.length > 0 && (
          <RPCSettingBlock title={t('rpc_settings_label_default')} right={speedTest}>
            {defaultUrls.map((url) => (
              <RPCSettingItem
                key={url}
                url={url}
                text={maskInfuraKey(url)}
                selected={url === selectedRpc}
                onSelect={() => choose(url)}
              />
            ))}
          </RPCSettingBlock>
        )}
        <RPCSettingBlock
          title={t('rpc_settings_label_configured')}
          right={defaultUrls.length === 0 && speedTest}
        >
          {customUrls.map((url) => (
            <RPCSettingItem
              key={url}
              url={url}
              text={url}
              selected={url === selectedRpc}
              onSelect={() => choose(url)}
              onInfo={() => {
                // The sheet's handler reads this state, so it has to name the pressed row before
                // an option is picked.
                setOwnUrl(url);
                sheet.current?.show();
              }}
            />
          ))}
          <AddRPC onPress={add} />
        </RPCSettingBlock>
      </View>
      <ActionSheet
        ref={sheet}
        options={[
          t('rpc_settings_button_edit'),
          { text: t('rpc_settings_button_delete'), color: color.riskToken },
        ]}
        cancelText={t('cancel')}
        onPress={(index) => (index === 0 ? edit(ownUrl) : remove(ownUrl))}
      />
    </ScrollView>
  );
}

Screen.displayName = 'RPCSetting';
Screen.navigationOptions = () => ({ title: t('rpc_settings_title') });

/** Chooses the node of a network and keeps the user's own URLs. */
export const RPCSetting = withScreenComponent(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingHorizontal: 15, paddingBottom: 30 },
  header: { flexDirection: 'row', justifyContent: 'space-between', padding: 5, paddingTop: 20 },
  title: { color: color.t4, fontSize: 13, lineHeight: 20 },
  link: { color: color.main, fontSize: 13, lineHeight: 20 },
  container: { marginTop: 4, borderRadius: 12, overflow: 'hidden', backgroundColor: color.white },
  divider: { height: size.pixel, marginLeft: 46, backgroundColor: color.t8 },
  add: { height: 54, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  plus: { width: 18, height: 18, marginRight: 12 },
});
