import type { ReactNode } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { isolateText } from '@/base/text';
import { BottomBar } from '@/features/Common/FormPage';
import { DAppInfoCard } from '@/features/SignFlow/previews/DAppInfoCard';
import { type TextKey, t } from '@/i18n/translate';
import { color, StyleSheet, size } from '@/ui';
import { defaultScreenOptions } from '@/ui/navigation/options';
import { WCPoweredBy } from './WCPoweredBy';

/** The header of all pages here. Their way back is a button of their own, or none while they are at work. */
export const connectionHeader = () => ({
  title: 'WalletConnect',
  headerShadowVisible: false,
  headerStyle: [
    defaultScreenOptions.headerStyle,
    { backgroundColor: color.t9, borderBottomWidth: 0, elevation: 0 },
  ],
  headerLeft: () => null,
  gestureEnabled: false,
});

interface Props {
  peer: { name: string; url: string; icons: string[] };
  desc: string;
  version: '1.0' | '2.0';
  footer: ReactNode;
  children: ReactNode;
}

/** Shows a DApp elsewhere and what it is connected with. */
export const ConnectionPage = ({ peer, desc, version, footer, children }: Props) => (
  <View style={styles.page}>
    <ScrollView contentContainerStyle={styles.content}>
      <DAppInfoCard logo={peer.icons[0]} url={isolateText(peer.url)} desc={desc} />
      {children}
      <WCPoweredBy version={version} />
    </ScrollView>
    <BottomBar>
      <View style={styles.footer}>{footer}</View>
    </BottomBar>
  </View>
);

/** What the DApp gets to see: an address and networks. */
export const AccountCard = ({ address, children }: { address: string; children: ReactNode }) => (
  <View style={styles.card}>
    <Text style={styles.label}>{t('wallet_connect_proposal_address')}</Text>
    <Text testID="connectedAddress" style={styles.value}>
      {address}
    </Text>
    <View style={styles.separator} />
    <Text style={styles.label}>{t('wallet_connect_proposal_network')}</Text>
    {children}
  </View>
);

export const NetworkName = ({ name }: { name: string }) => <Text style={styles.value}>{name}</Text>;

const RIGHTS: TextKey[] = ['allow_access_current_wallet_address', 'allow_sign_request_to_current_wallet'];

/** What the user allows by connecting. */
export const RightsCard = () => (
  <View style={styles.card}>
    {RIGHTS.map((key) => (
      <View key={key} style={styles.line}>
        <View style={styles.dot} />
        <Text style={styles.lineText}>{t(key)}</Text>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { flexGrow: 1, gap: 12, paddingHorizontal: 15, paddingBottom: 20 },
  footer: { paddingHorizontal: 15, paddingVertical: 12 },
  card: { padding: 15, borderRadius: 8, backgroundColor: color.white },
  label: { color: color.t4, fontSize: 13, lineHeight: 18 },
  value: { marginTop: 4, color: color.t2, fontSize: 15, lineHeight: 21 },
  separator: { height: size.pixel, marginVertical: 12, backgroundColor: color.line },
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: 8, paddingVertical: 3 },
  dot: { width: 5, height: 5, marginTop: 8, borderRadius: 3, backgroundColor: color.main },
  lineText: { flex: 1, color: color.t4, fontSize: 14, lineHeight: 21 },
});
