/*
 * Shows the form that creates a custom network or edits a stored one, and lets the user delete a
 * network that isn't a system one. Typed fields live in the form state until they are saved,
 * whereas a change to the URLs of a stored network is written at once. Saving first stores the
 * network and then checks its node; from then on the page treats the network as an edited one. The
 * RPC URL is chosen on another page, which reports back through callbacks.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, Pressable, Text, View } from 'react-native';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { handleValidBlockNumber } from '@/chains/networks/chainValidation';
import { maskInfuraKey } from '@/chains/networks/networkLists';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { useLoadingForm } from '@/features/Common/form';
import { t, tt } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { selectDefaultNetworkByChain } from '@/store/networks/networkSelectors';
import { updateNetwork } from '@/store/networks/networkStore';
import { getRpcUrls } from '@/store/networks/rpcUrls';
import { Network } from '@/store/networks/types';
import { dispatch } from '@/store/storeAccessor';
import { useNetwork } from '@/store/storeHooks';
import { Button, Image, NewFormInput, Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { LONGEST_NAME, type NetworkForm, removeNetwork, saveNetwork, toForm } from './customNode';
import { NetworkStateWithPing } from './NetworkState';
import { findNetworkUser } from './networkUsers';

const LONGEST_SYMBOL = 10;

interface Props extends ScreenProps {
  chainType: ChainType;
  selectedNetwork?: NetworkRecord;
}

/**
 * Refuses in two cases before it asks: when the chain has no default mainnet network, and when a
 * wallet uses this one. Nothing is removed until the user confirms.
 */
function confirmDeletion(network: NetworkRecord): void {
  if (!selectDefaultNetworkByChain(network.chainType, Network.mainnet)) {
    Toast.warning(t('no_default_mainnet_node'));
    return;
  }
  const user = findNetworkUser(network);
  if (user) {
    // The result is part of the translation key: 'current' gives
    // 'delete_network_conflict_error_in_current_wallet'.
    showAlert(null, t(`delete_network_conflict_error_in_${user}_wallet`));
    return;
  }

  const remove = () => {
    removeNetwork(network);
    NavigationService.pop();
  };
  showAlert(null, t('delete_current_network_tip'), [
    { text: t('cancel'), style: 'cancel' },
    { text: t('confirm_deletion'), style: 'destructive', onPress: remove },
  ]);
}

interface RpcRowProps {
  chainType: ChainType;
  rpcUrl: string;
  defaultUrls: string[];
  onPress: () => void;
}

/**
 * A URL from the network's default list is shown with its key masked, one of the user's own in
 * full, and an empty one as a prompt to add a node. The state of the node is shown only if there
 * is a URL.
 */
const RpcRow = ({ chainType, rpcUrl, defaultUrls, onPress }: RpcRowProps) => (
  <View style={styles.rpc}>
    <Text style={styles.label}>{t('rpc_network_label_rpc_url')}</Text>
    <Pressable testID="rpcUrl" accessibilityRole="button" onPress={onPress} style={styles.rpcBox}>
      <Text numberOfLines={1} style={[styles.rpcUrl, !rpcUrl && styles.noUrl]}>
        {defaultUrls.includes(rpcUrl)
          ? maskInfuraKey(rpcUrl)
          : rpcUrl || t('rpc_network_settings_button_add_rpc')}
      </Text>
      {rpcUrl ? <NetworkStateWithPing chainType={chainType} rpc={rpcUrl} isDetectRPC /> : null}
      <Image source={icon.arrowRightGray} style={styles.arrow} />
    </Pressable>
  </View>
);

function Screen({ navigation, route, chainType, selectedNetwork }: Props) {
  // A network that is stored, but whose node then fails, stays open to be mended.
  const [editedId, setEditedId] = useState(selectedNetwork?.id);
  const stored = useNetwork(editedId);
  // For a new network the lookup yields a record without an id; undefined then stands for "not
  // stored yet" in the rest of the component.
  const edited = stored.id ? stored : undefined;
  // Read once, on the first render. Later changes to the stored record don't overwrite what the
  // user has typed.
  const [form, setForm] = useState(() => toForm(selectedNetwork));
  // Kept apart from the form so that a new network, which has no record to hold them, can collect
  // URLs before it is saved.
  const [customRpcUrlObjs, setCustomRpcUrlObjs] = useState(selectedNetwork?.customRpcUrlObjs ?? []);
  const [isChanged, setIsChanged] = useState(false);
  const saving = useLoadingForm();

  const change = (fields: Partial<NetworkForm>) => {
    // Builds on the current state rather than on the form of this render, because the RPC page may
    // call back long after the render that created the callback.
    setForm((current) => ({ ...current, ...fields }));
    setIsChanged(true);
  };
  // Of a system network only the RPC URL changes, which is stored at once.
  const canSave = isChanged && !edited?.isSystem && form.chainName && form.rpcUrl && form.chainId;

  // Lets save find out, after its waits, whether the page is still there.
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  const canDelete = edited !== undefined && !edited.isSystem;
  useLayoutEffect(() => {
    // The id has to match the key given to useScreenHandlers below, which handles the press.
    const button = { id: 'deleteNode', testID: 'deleteNode', title: t('delete'), tintColor: color.riskToken };
    navigation?.setOptions({
      headerRight: () => route && canDelete && renderHeaderButtons(route, button),
    });
  }, [navigation, route, canDelete]);
  useScreenHandlers({ deleteNode: () => edited && confirmDeletion(edited) });

  const openRpcSettings = () => {
    const onSelectedNetworkChange = (changed: Partial<NetworkRecord>) => {
      // An absent list becomes an empty one, so the form always passes an array on.
      setCustomRpcUrlObjs(changed.customRpcUrlObjs ?? []);
      if (!changed.id) return;
      const { id, customRpcUrlObjs, selectedRpc } = changed;
      // Only these fields are written. A name or symbol typed but not saved stays out of the
      // record.
      dispatch(updateNetwork({ id, customRpcUrlObjs, selectedRpc }));
    };
    NavigationService.navigate({
      screen: 'RPCSetting',
      passProps: {
        chainId: edited?.chainId,
        selectedNetwork: { ...edited, customRpcUrlObjs },
        selectedRpcUrl: form.rpcUrl || undefined,
        chainType,
        // Choosing a node counts as a change, so it can be what enables the save button.
        onRPCChange: (rpcUrl: string) => change({ rpcUrl }),
        onSelectedNetworkChange,
      },
    });
  };

  const save = async () => {
    if (saving.isLoading) return;
    Keyboard.dismiss();
    saving.setLoading(true);
    try {
      const network = await saveNetwork({ form, chainType, edited, customRpcUrlObjs });
      // Without a network to go on with, the page stays open; the finally block still ends the
      // loading state.
      if (!network) return;
      // Must come before the check of the node. If that check throws, the network is already
      // stored, and the next save has to pass it as edited instead of creating another.
      setEditedId(network.id);
      await handleValidBlockNumber(network);
      await Toast.hide();
      // If the user has already left, going back would close whichever page is open now.
      if (isOpen.current) NavigationService.back();
    } catch (error) {
      await Toast.hide();
      showAlert(null, tt((error as Error).message));
    } finally {
      saving.setLoading(false);
    }
  };

  // Gives the props that bind an input to one field of the form. The field's name is also its
  // testID, and for a system network the input is locked.
  const fieldOf = (name: keyof NetworkForm) => ({
    testID: name,
    value: form[name],
    editable: !edited?.isSystem,
    autoCorrect: false,
    inputStyle: edited?.isSystem && styles.locked,
    // The computed key changes this field alone: for 'symbol' the update is { symbol: text }, and
    // the other fields stay.
    onChangeText: (text: string) => change({ [name]: text }),
  });

  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <BottomBar>
          <Button
            size="large"
            testID="saveNode"
            title={t('save')}
            disabled={!canSave || saving.isLoading}
            onPress={save}
            containerStyle={styles.save}
          />
        </BottomBar>
      }
    >
      <NewFormInput label={t('network_name')} maxLength={LONGEST_NAME} {...fieldOf('chainName')} />
      <RpcRow
        chainType={chainType}
        rpcUrl={form.rpcUrl}
        defaultUrls={getRpcUrls(edited?.rpcUrlObjs)}
        onPress={openRpcSettings}
      />
      {isEthereum(edited?.chainType ?? 'ETHEREUM') && (
        <NewFormInput label="Chain ID" {...fieldOf('chainId')} />
      )}
      <NewFormInput
        label="Symbol"
        placeholder={t('optional')}
        maxLength={LONGEST_SYMBOL}
        {...fieldOf('symbol')}
      />
      <NewFormInput
        label={t('block_explorer')}
        placeholder={t('optional')}
        keyboardType="url"
        {...fieldOf('blockExplorerUrl')}
      />
      <Text style={styles.note}>{t('custom_node_note')}</Text>
    </FormPage>
  );
}

Screen.displayName = 'CreateCustomNodeScreen';
Screen.navigationOptions = () => ({ title: t('custom_node') });

/** Creates an EVM network of the user's own, or edits a network. */
export const CreateCustomNodeScreen = withScreenComponent(Screen);

/**
 * The components above may refer to this constant because they read it only when they render,
 * after the module has been evaluated.
 */
const styles = StyleSheet.create({
  content: { paddingHorizontal: 15, paddingTop: 20, paddingBottom: 24 },
  // As the fields around it.
  rpc: { marginBottom: 20 },
  label: { marginBottom: 10, paddingLeft: 10, color: color.label, fontSize: 13, fontWeight: '500' },
  rpcBox: {
    height: 55,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 20,
    paddingRight: 14,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  rpcUrl: { flex: 1, marginRight: 12, color: color.label, fontSize: 15, fontWeight: '500' },
  noUrl: { color: color.main },
  arrow: { width: 16, height: 16, marginLeft: 8 },
  locked: { color: color.t4 },
  note: { paddingHorizontal: 10, color: color.t4, fontSize: 12, lineHeight: 18 },
  save: { marginHorizontal: 15, marginVertical: 10 },
});
