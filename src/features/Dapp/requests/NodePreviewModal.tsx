import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { isEqualChainId, parseChainIdToNum } from '@/base/caip2';
import { doNothing } from '@/base/errorReporter';
import { isolateText } from '@/base/text';
import type { NodePreviewParams } from '@/chains/networks/nodePreview';
import { DAppInfoCard } from '@/features/SignFlow/previews/DAppInfoCard';
import { DisconnectLink } from '@/features/SignFlow/steps/DisconnectLink';
import { SheetClose, SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { perOpening, useSheetExit } from '@/features/sheets/shared/sheetExit';
import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { getHelpCenterUrl } from '@/services/support/pages';
import { useCurrentNetwork } from '@/store/storeHooks';
import { Button, FormCheckbox, Image } from '@/ui';
import { Layout } from '@/ui/modal/Layout';
import { TouchPause, UnexpectedSheet } from '@/ui/modal/TouchPause';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal } from '@/ui/modal/withModal';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { useLeftPage } from './useLeftPage';

const CUSTOM_NETWORKS_ARTICLE = '900005971843';

interface Props {
  route: { params: NodePreviewParams };
}

const Warning = () => (
  <View style={styles.warning}>
    <Image source={icon.backupWarnning} style={styles.warningIcon} />
    <Text style={styles.warningText}>{t('does_not_verify_custom_networks')}</Text>
    <Pressable
      accessibilityRole="link"
      hitSlop={10}
      onPress={() => openUrl(getHelpCenterUrl(CUSTOM_NETWORKS_ARTICLE)).catch(doNothing)}
    >
      <Text style={styles.link}>{`${t('learn_more')} >`}</Text>
    </Pressable>
  </View>
);

function Content({ route }: Props) {
  const { dappInfo, chain, mode, onCancel, onConfirm, onDismiss } = route.params;
  const isNew = mode === 'create';
  const currentNetwork = useCurrentNetwork();
  const [allowSwitch, setAllowSwitch] = useState(
    () => !isEqualChainId(chain.chainId, currentNetwork.chainId),
  );
  const bottomInset = useBottomInset();
  // Whoever asked closes the sheet with the answer.
  useSheetExit(onDismiss);
  useLeftPage(dappInfo.dappUrl, onCancel);

  const rows = [
    [t('network_name'), chain.chainName],
    [t('rpc_url'), chain.rpcUrls[0]],
    ['Chain ID', String(parseChainIdToNum(chain.chainId))],
    ['Currency Symbol', chain.nativeCurrency?.symbol || 'UNKNOWN_SYMBOL'],
  ];

  const disconnect = () => {
    dappInfo.disconnect?.();
    onCancel();
  };

  return (
    <UnexpectedSheet>
      <View style={styles.sheet}>
        <SheetHeader style={styles.header} left={<SheetClose onPress={onCancel} />}>
          <SheetTitle text={t('approve')} />
        </SheetHeader>
        <Layout style={styles.body}>
          <DAppInfoCard
            mini
            logo={dappInfo.dappLogo}
            typeLogo={isNew ? icon.addNetwork : icon.switchNetwork}
            desc={t(isNew ? 'allow_this_site_to_add_chain' : 'allow_this_site_to_switch_chain')}
            url={dappInfo.dappUrl}
          />
          {isNew ? <Warning /> : null}
          <Text style={styles.section}>{t('network_info')}</Text>
          <View style={styles.card}>
            {rows.map(([label, value]) => (
              <View key={label} style={styles.row}>
                <Text style={styles.label}>{label}</Text>
                <Text style={styles.value}>{isolateText(value ?? '')}</Text>
              </View>
            ))}
          </View>
        </Layout>
        <View style={[styles.footer, { paddingBottom: Math.max(bottomInset, MARGIN) }]}>
          {isNew ? (
            <FormCheckbox
              checked={allowSwitch}
              onChange={({ target }) => setAllowSwitch(target.checked)}
              icon={{ normal: icon.checkboxSquareUnchecked, checked: icon.checkboxSquareChecked }}
            >
              {t('allow_switch_the_network')}
            </FormCheckbox>
          ) : (
            <Text style={styles.note}>{t('network_is_exist_allow_switch_the_network')}</Text>
          )}
          <View style={styles.buttons}>
            <Button
              size="large"
              type="ghost"
              testID="cancel"
              title={t('cancel')}
              onPressIn={onCancel}
              containerStyle={styles.button}
            />
            <Button
              size="large"
              testID="approve"
              title={t('approve')}
              onPressIn={() => onConfirm(allowSwitch)}
              containerStyle={styles.button}
            />
          </View>
          {dappInfo.disconnect ? <DisconnectLink onPress={disconnect} /> : null}
          <TouchPause />
        </View>
      </View>
    </UnexpectedSheet>
  );
}

/** Asks whether a DApp may add a network or switch to one. */
export const NodePreviewModal = withModal(perOpening(Content));

const MARGIN = StyleSheet.getScaledValue('height', 15);

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.ground },
  header: { height: 49, backgroundColor: color.ground },
  body: { paddingHorizontal: 15, backgroundColor: color.ground },
  warning: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginBottom: 12,
    padding: 12,
    borderRadius: 8,
    backgroundColor: '#FFF7E6',
  },
  warningIcon: { width: 20, height: 20 },
  warningText: { flex: 1, fontSize: 12, lineHeight: 17, color: color.t4 },
  link: { fontSize: 12, color: color.main },
  section: { marginVertical: 8, fontSize: 13, color: color.t4 },
  card: { paddingHorizontal: 15, borderRadius: 8, backgroundColor: color.white },
  row: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: 20,
    paddingVertical: 14,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.line,
  },
  label: { fontSize: 14, color: color.t4 },
  value: { flex: 1, fontSize: 14, textAlign: 'right', color: color.t2 },
  footer: {
    paddingHorizontal: 15,
    paddingTop: 12,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    backgroundColor: color.white,
  },
  note: { fontSize: 12, lineHeight: 17, textAlign: 'center', color: color.t4 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 12 },
  button: { flex: 1 },
});
