/*
 * Builds the settings screen of one wallet: the screen component looks a walletId up in the store,
 * and the record it finds decides which rows appear. Chain, source, password and biometric state
 * switch rows on or off, while getExports divides the key exports between a plain backup row and
 * the advanced section. Rows either navigate to another screen or act on the wallet directly, and
 * those that may replace or remove the record also get the page. That page is taken in the screen
 * component, above the part that disappears with the record.
 */
import { ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEthereumMainnetOrEthereumGoerli } from '@/base/caip2';
import { isBitcoin, isEos, isEthereum } from '@/base/chainTypes';
import { AdvancedModeSection } from '@/features/Common/AdvancedModeSection';
import { SettingItem } from '@/features/Common/SettingItem';
import { getShownName } from '@/features/Identity/identityName';
import { LinkRow, MissingBackup } from '@/features/Identity/identityRows';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectBiometricMode } from '@/store/deviceSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { getExportMode, hasOwnPassword, isIdentityWallet, isTorviWallet } from '@/store/wallets/sources';
import { selectIdentity, selectWalletById } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { defaultAvatars } from '@/ui/icon/avatars';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';
import { type Page, usePage } from '@/ui/navigation/usePage';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { AddressRow } from './AddressRow';
import { AddressTypeRow } from './AddressTypeRow';
import { isSupportBiometryAuth } from './biometryAuth';
import { getExports, type KeyKind } from './exportKey';
import { RemoveRow } from './RemoveRow';
import { Rows } from './Rows';
import { WalletNameItem } from './WalletNameItem';
import { startExport } from './walletExport';

interface Props {
  wallet: WalletRecord;
  /** It outlives the record, which some changes replace. */
  page: Page;
}

/**
 * Curried so that navigation waits for the press: calling open(target) during render merely builds
 * the handler.
 */
const open = (target: NavTarget) => () => NavigationService.navigate(target);

/**
 * Name and backup state here belong to the identity as a whole, not to the wallet on the screen.
 * The reminder stays until isBackup is truthy.
 */
function IdentityHeader() {
  const { name, isBackup } = useSelector(selectIdentity);
  return (
    <LinkRow
      testID="identity"
      before={<Image source={defaultAvatars[0]} style={styles.avatar} />}
      onPress={open({ screen: 'IdentityWalletManage' })}
    >
      <Text numberOfLines={1} style={styles.identityName}>
        {getShownName(name)}
      </Text>
      <View style={styles.identityLine}>
        <Text style={styles.small}>{t('manage_identity_wallet')}</Text>
        {!isBackup && <MissingBackup />}
      </View>
    </LinkRow>
  );
}

/**
 * With satisfies, a new KeyKind that has no title here becomes a type error, while as const keeps
 * the literal translation keys instead of widening them to string.
 */
const exportTitles = {
  keystore: 'export_keystore',
  privatekey: 'export_private_key',
  mnemonic: 'backup_wallet',
} as const satisfies Record<KeyKind, string>;

const smallTitle = { titleStyle: { color: color.t4, fontSize: 14 } };

function AdvancedSettings({ wallet, page, exports }: Props & { exports: KeyKind[] }) {
  const { id: walletId, chainType, source, externalAddress } = wallet;
  const isOfBitcoin = isBitcoin(chainType);
  // A Bitcoin wallet gets the section even with nothing to export, since the address type row is
  // shown for it regardless: one of source WIF has no further exports and still gets here. On
  // another chain an empty list, as for a POLKADOT wallet of source KEYSTORE, leaves the section
  // out.
  if (!isOfBitcoin && exports.length === 0) return null;
  // The optional chaining is needed because typeof null is 'object' as well. The row also stays
  // away when the object has no address, and when the export mode contains WIF.
  const hasSubAddresses =
    isOfBitcoin &&
    typeof externalAddress === 'object' &&
    externalAddress?.address &&
    !getExportMode(chainType, source).includes('WIF');
  return (
    <AdvancedModeSection
      advanceMode={false}
      wrapperStyle={styles.section}
      onSwitch={() => track('wallet_manage_advanced_model', { chainType })}
    >
      <Rows>
        {[
          hasSubAddresses && (
            <SettingItem
              testID="subAddresses"
              title={t('wallet_address')}
              style={smallTitle}
              onPress={open({ screen: 'WalletAddressScan', passProps: { walletId } })}
            />
          ),
          isOfBitcoin && <AddressTypeRow wallet={wallet} page={page} />,
          ...exports.map((kind) => (
            <SettingItem
              key={kind}
              testID={`export-${kind}`}
              title={t(exportTitles[kind])}
              style={smallTitle}
              onPress={() => startExport(kind, wallet, page)}
            />
          )),
        ]}
      </Rows>
    </AdvancedModeSection>
  );
}

/**
 * Returns an array rather than a component, so that Content can spread it and each element becomes
 * a row of its own. As array items the elements need their keys.
 */
const getEosRows = (walletId: string) => [
  <SettingItem
    key="resources"
    title={t('resource_management')}
    onPress={open({ screen: 'EosManage', passProps: { walletId } })}
  />,
  <SettingItem
    key="permissions"
    title={t('permissions_view')}
    onPress={open({ screen: 'EosPermissionsManage', passProps: { walletId } })}
  />,
  <SettingItem
    key="account"
    title={t('switch_account')}
    onPress={open({ screen: 'EosAccountSwitch', passProps: { walletId, action: 'switch' } })}
  />,
];

function Content({ wallet, page }: Props) {
  const { id: walletId, chainType, source } = wallet;
  const isOfIdentity = isIdentityWallet(source);
  // At most one kind becomes the backup row, and the others move to the advanced section. An
  // ETHEREUM wallet of source PRIVATE gives backup 'privatekey' and others ['keystore']; one of
  // source NEW_IDENTITY gives no backup, as the identity is backed up as a whole, and lists both
  // kinds under others.
  const { backup, others } = getExports(wallet);
  // The hook has to stay on the left of ||, or a wallet with enableDK would skip it and change the
  // order of hooks between renders. enableDK counts by itself so that a wallet with biometric
  // signing on keeps its row when the phone reports no biometric mode.
  const hasBiometry = Boolean(useSelector(selectBiometricMode)) || Boolean(wallet.enableDK);
  // The network is looked up for Ethereum wallets alone, and staking is offered just on mainnet
  // and Goerli.
  const hasStaking =
    isEthereum(chainType) && isEthereumMainnetOrEthereumGoerli(selectNetworkByWallet(wallet).caip2);

  // Unlike most rows this one records an event first, so it can't use open. The target gets the
  // record itself, not its id.
  const openStaking = () => {
    track('wallet_manage_eth$eth2');
    NavigationService.navigate({ screen: 'ETH2WalletManager', passProps: { managingWallet: wallet } });
  };

  // The address block takes a top margin only beneath the identity header; without the header it
  // is the first block and the padding of the content suffices. Identity wallets get neither the
  // password hint nor the removal row, and Torvi wallets get no removal row either.
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      {isOfIdentity && <IdentityHeader />}
      <View style={isOfIdentity && styles.section}>
        <AddressRow wallet={wallet} />
      </View>
      <View style={styles.section}>
        <Rows>
          {[
            <WalletNameItem key="name" wallet={wallet} />,
            backup && (
              <SettingItem
                testID="backup"
                title={t('backup_wallet')}
                onPress={() => startExport(backup, wallet, page)}
              />
            ),
            hasBiometry && isSupportBiometryAuth(walletId) && (
              <SettingItem
                testID="biometry"
                title={t('biometry_auth_setting')}
                onPress={open({ screen: 'WalletBiometryAuth', passProps: { walletId } })}
              />
            ),
            hasOwnPassword(wallet) && (
              <SettingItem
                testID="changePassword"
                title={t('change_password')}
                onPress={open({ screen: 'WalletPasswordChange', passProps: { wallet } })}
              />
            ),
            !isOfIdentity && wallet.passwordHint && (
              <SettingItem
                title={t('password_hint')}
                onPress={open({ screen: 'WalletPasswordHint', passProps: { wallet } })}
              />
            ),
            ...(isEos(chainType) ? getEosRows(walletId) : []),
          ]}
        </Rows>
      </View>
      <AdvancedSettings wallet={wallet} page={page} exports={others} />
      {hasStaking && (
        <View style={styles.section}>
          <SettingItem title={t('eth2_wallet_management')} onPress={openStaking} />
        </View>
      )}
      {!isOfIdentity && !isTorviWallet(source) && (
        <View style={styles.section}>
          <RemoveRow wallet={wallet} page={page} />
        </View>
      )}
    </ScrollView>
  );
}

/**
 * The record can vanish while the screen is open: a change of address type creates a wallet under
 * a new id and deletes this one. Content then unmounts and nothing is drawn, but this component
 * stays mounted and the page it holds remains usable for the running change. usePage comes before
 * the check so that the hooks run in the same order either way.
 */
function WalletManageScreen({ walletId }: { walletId: string }) {
  const wallet = useSelector((state: RootState) => selectWalletById(state, walletId));
  const page = usePage();
  return wallet && <Content wallet={wallet} page={page} />;
}

// Being a function, it translates the title when the options are requested, not when the module
// loads.
WalletManageScreen.navigationOptions = () => ({ title: t('manage') });

/** All that can be done with one wallet. */
export const WalletManage = withScreenComponent(WalletManageScreen);

/**
 * Declared after the components that use it, which works because they read it while rendering. A
 * module-level constant further up, such as smallTitle, can't refer to it.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingVertical: 12 },
  section: { marginTop: 12 },
  avatar: { width: 44, height: 44, marginRight: 14, borderRadius: 22 },
  identityName: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '600' },
  identityLine: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginTop: 2 },
  small: { color: color.t4, fontSize: 13, lineHeight: 19 },
});
