/*
 * Shows the permissions of an EOS account with their thresholds, linked actions and keys, and
 * marks the keys that the wallet holds. Opening the page or tapping refresh asks the node and
 * writes the answer to the store; the cards are then drawn from the stored wallet, not from the
 * answer itself. When the node fails, the permissions stored earlier are shown, and the
 * placeholder appears only if there are none.
 */
import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, Pressable, ScrollView, Text, View } from 'react-native';
import { isEos } from '@/base/chainTypes';
import { getAccount } from '@/chains/eos/node';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { copyText } from '@/features/Common/copyText';
import { t } from '@/i18n/translate';
import type { EosPermission, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { useWallet } from '@/store/storeHooks';
import { sortPermissions } from '@/store/wallets/eosPermissions';
import { updateWallet } from '@/store/wallets/walletActions';
import { Loading, Placeholder } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';

/**
 * The column starts at the least width and never grows past the most.
 */
const LABEL = { least: 45, most: 85 };

interface Labels {
  width: number;
  onLayout: (event: LayoutChangeEvent) => void;
}

/** The labels of all cards are as wide as the widest one, within bounds. */
function useLabels(): Labels {
  const [width, setWidth] = useState(LABEL.least);
  // Needs no dependencies, since it reads the width only through the updater; the labels thus keep
  // the same handler.
  const onLayout = useCallback(({ nativeEvent }: LayoutChangeEvent) => {
    // Rounded up so that the text still fits: 51.2 becomes 52, while 100 is cut to 85.
    const own = Math.min(Math.ceil(nativeEvent.layout.width), LABEL.most);
    // The width never shrinks, and an unchanged one causes no further render, so the measuring
    // comes to rest.
    setWidth((widest) => Math.max(widest, own));
  }, []);
  return { width, onLayout };
}

/**
 * Measures the text inside the column, not the column, whose width is the result of that
 * measuring.
 */
function Row({ label, labels, children }: { label: string; labels: Labels; children?: ReactNode }) {
  return (
    <View style={styles.row}>
      <View style={{ width: labels.width }}>
        <Text onLayout={labels.onLayout} style={styles.label}>
          {label}
        </Text>
      </View>
      <View style={styles.lines}>{children}</View>
    </View>
  );
}

/**
 * The main part takes the room that is left, which pushes the aside to the right edge at its own
 * width.
 */
const Line = ({ aside, children }: { aside: string; children: ReactNode }) => (
  <View style={styles.line}>
    <View style={styles.main}>{children}</View>
    <Text style={styles.aside}>{aside}</Text>
  </View>
);

interface CardProps {
  permission: EosPermission;
  /** Those that the wallet holds. */
  ownKeys: string[];
  labels: Labels;
}

/**
 * A permission is met when the weights of the signing keys add up to its threshold: at a threshold
 * of 2, two keys of weight 1 must both sign, while one of weight 2 is enough.
 */
function Card({ permission, ownKeys, labels }: CardProps) {
  // The node's answer may lack linked actions; the empty default then leaves out their row.
  const { perm_name, required_auth, linked_actions = [] } = permission;
  // An action is keyed by contract and name together, because two contracts can have actions of
  // the same name.
  return (
    <View testID={`permission-${perm_name}`} style={styles.card}>
      <Row label={t('role')} labels={labels}>
        <Line aside={`${t('threshold')}: ${required_auth.threshold}`}>
          <Text style={styles.name}>{perm_name}</Text>
        </Line>
      </Row>
      {linked_actions.length > 0 && (
        <Row label={t('permissions_manage_permission')} labels={labels}>
          {linked_actions.map(({ account, action }) => (
            <Line key={`${account} ${action}`} aside={`${t('permissions_manage_contract')}: ${account}`}>
              <Text style={styles.text}>{action}</Text>
            </Line>
          ))}
        </Row>
      )}
      <Row label={t('public_key')} labels={labels}>
        {required_auth.keys.map(({ key, weight }) => (
          <Line key={key} aside={`${t('weight')}: ${weight}`}>
            {ownKeys.includes(key) && <View testID="ownKey" style={styles.dot} />}
            <Pressable accessibilityRole="button" onPress={() => void copyText(key)} style={styles.key}>
              <Text style={styles.text}>{key}</Text>
            </Pressable>
          </Line>
        ))}
      </Row>
    </View>
  );
}

function Legend() {
  // The names owner and active are left untranslated, as the cards show them in the same form.
  // Each term also serves as the key of its line.
  const entries = [
    ['owner', t('owner_state')],
    ['active', t('active_state')],
    [t('threshold'), t('threshold_state')],
  ];
  return (
    <View style={styles.legend}>
      {entries.map(([term, text]) => (
        <Text key={term} style={styles.note}>
          <Text style={styles.term}>{term}</Text> {text}
        </Text>
      ))}
      <View style={styles.line}>
        <Text style={[styles.note, styles.term]}>{t('icon')}</Text>
        <View style={[styles.dot, styles.legendDot]} />
        <Text style={[styles.note, styles.main]}>{t('locale_key_state')}</Text>
      </View>
    </View>
  );
}

function Content({ wallet }: { wallet: WalletRecord }) {
  const { id, address, chainType } = wallet;
  // Starts as true, so the first render shows the loader and not the placeholder for a failed
  // request.
  const [loading, setLoading] = useState(true);
  const labels = useLabels();
  const bottomInset = useBottomInset();
  // The fetch itself changes the stored wallet. Were that object a dependency of the callback,
  // each answer would start the next request; the ref keeps it out.
  const opened = useRef(wallet);

  // Depends on plain values that stay equal when only the permissions change, so the effect below
  // runs once for a wallet.
  const fetchPermissions = useCallback(async () => {
    setLoading(true);
    try {
      // Set before each request, because getAccount is told the address but not the network.
      setProviderForWallet(opened.current);
      const { permissions } = await getAccount(address);
      dispatch(updateWallet({ id, chainType, permissions }));
    } catch {
      // The page shows what was read last.
    }
    // Reached after a failure too, and after the dispatch on success, so the loader doesn't give
    // way to old data first.
    setLoading(false);
  }, [id, address, chainType]);
  // `void` drops the promise, since an effect may return nothing but a cleanup function.
  useEffect(() => void fetchPermissions(), [fetchPermissions]);

  if (loading) return <Loading style={styles.loading} />;
  const permissions = sortPermissions(wallet.permissions ?? []);
  // Reached when the request failed with nothing stored, and also when the account came back
  // without permissions. The link runs the same request again.
  if (permissions.length === 0) {
    return (
      <Placeholder
        titles={[t('network_request_failed')]}
        linkTitle={t('refresh')}
        onPress={() => void fetchPermissions()}
      />
    );
  }
  // The stored list can mix plain strings with objects, so 'K1' and { publicKey: 'K2' } become
  // 'K1' and 'K2', which can be compared with the keys of a permission.
  const ownKeys = (wallet.publicKeys ?? []).map((key) => (typeof key === 'string' ? key : key.publicKey));
  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom: bottomInset + 20 }]}
    >
      {permissions.map((permission) => (
        <Card key={permission.perm_name} permission={permission} ownKeys={ownKeys} labels={labels} />
      ))}
      <Legend />
    </ScrollView>
  );
}

function EosPermissionsManageScreen({ walletId }: { walletId: string }) {
  const wallet = useWallet(walletId);
  // Covers a wallet that is not in the store as well as one of another chain, for which there are
  // no such permissions to read.
  if (!wallet || !isEos(wallet.chainType)) return <Placeholder type="NoData" />;
  // Another wallet mounts the content anew; otherwise the ref would go on pointing the provider to
  // the former one.
  return <Content key={wallet.id} wallet={wallet} />;
}

EosPermissionsManageScreen.navigationOptions = () => ({ title: t('permissions_view') });

/** Who may do what with an EOS account. */
export const EosPermissionsManage = withScreenComponent(EosPermissionsManageScreen);

/**
 * The dot is 7 high in a text line of 19, so a top margin of 6 centres it: 6 + 7 + 6 = 19. In the
 * legend the row's gap already sets it apart, hence the zero right margin there.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { padding: 12, gap: 12 },
  loading: { marginTop: 80, alignSelf: 'center' },
  card: { gap: 12, padding: 14, borderRadius: 8, backgroundColor: color.white },
  row: { flexDirection: 'row', gap: 12 },
  label: { alignSelf: 'flex-start', color: color.t4, fontSize: 13, lineHeight: 19 },
  lines: { flex: 1, gap: 8 },
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  main: { flex: 1, flexDirection: 'row' },
  aside: { color: color.t4, fontSize: 12, lineHeight: 19 },
  name: { color: color.t2, fontSize: 14, lineHeight: 19, fontWeight: '600' },
  text: { flexShrink: 1, color: color.t2, fontSize: 13, lineHeight: 19 },
  key: { flex: 1 },
  dot: { width: 7, height: 7, marginTop: 6, marginRight: 6, borderRadius: 4, backgroundColor: color.green },
  legend: { gap: 6, paddingHorizontal: 6 },
  legendDot: { marginRight: 0 },
  note: { color: color.t4, fontSize: 12, lineHeight: 18 },
  term: { color: color.t2, fontWeight: '500' },
});
