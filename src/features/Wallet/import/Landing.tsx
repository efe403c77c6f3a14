import { ScrollView, Text } from 'react-native';
import { chainTypes } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { WALLET_TYPES } from '@/store/wallets/paths';
import { findIcon, List } from '@/ui';
import { SettingItem } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet, size } from '@/ui/style';

const { ETHEREUM, BITCOIN, EOS, COSMOS } = chainTypes;

const rows = [
  { chainType: ETHEREUM, title: 'ethereum_wallet' },
  { chainType: BITCOIN, title: 'bitcoin_wallet' },
  { chainType: EOS, title: 'eos_wallet' },
  { chainType: COSMOS, title: 'cosmos_wallet' },
] as const;

const iconOf = (isWanted: (type: (typeof WALLET_TYPES)[number]) => boolean) =>
  findIcon(WALLET_TYPES.find(isWanted)?.active ?? '');

function LandingScreen() {
  return (
    <ScrollView style={styles.page}>
      <Text accessibilityRole="header" style={styles.heading}>
        {t('import_wallet')}
      </Text>
      <List style={styles.group}>
        {rows.map(({ chainType, title }) => (
          <SettingItem
            key={chainType}
            thumb={iconOf((type) => type.chainType === chainType)}
            title={t(title)}
            description={chainType === BITCOIN ? `${t('support')} USDT` : undefined}
            onPress={() => NavigationService.navigate({ screen: 'WalletImport', passProps: { chainType } })}
          />
        ))}
      </List>
      <Text accessibilityRole="header" style={styles.heading}>
        {t('matching_hardwallet')}
      </Text>
      <List style={styles.group}>
        <SettingItem
          thumb={iconOf(({ type }) => type === 'hardware')}
          title={t('torvi_hardware_wallet')}
          onPress={() => NavigationService.navigate({ screen: 'HardWalletSearchDevice' })}
        />
      </List>
    </ScrollView>
  );
}

LandingScreen.navigationOptions = () => ({ title: t('select_wallet_type') });

/** The kinds of wallets that can be brought into the app. */
export const Landing = withScreenComponent(LandingScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  heading: { paddingHorizontal: 20, paddingTop: 24, paddingBottom: 10, color: color.t4, fontSize: 13 },
  group: { marginTop: 0, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
});
