import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { useFirstPress } from '@/features/Common/useFirstPress';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { NetworkRecord } from '@/store/models/types';
import { Image, type ImageSource } from '@/ui';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from '@/ui/navigation/toScanner';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  chainType: ChainType;
  currentNetwork: NetworkRecord;
  /** All networks of the wallet's chain type. */
  networks: NetworkRecord[];
  isDev: boolean;
}

const PRESS_PAUSE = 500;

const scan = () => void toScanner({ type: 'transfer', routeType: 'replace', from: 'Assets' });

/** The bar above the wallet card. */
export const WalletHeader = memo(function WalletHeader({
  chainType,
  currentNetwork,
  networks,
  isDev,
}: Props) {
  const { top } = useSafeAreaInsets();

  const switchWallet = useFirstPress(() => {
    void showWalletSwitcher();
    track('asset_wallet$entrance', { chainType });
  }, PRESS_PAUSE);

  const switchNetwork = () => {
    NavigationService.navigate(withModalName('NodeSwitcherModal', { currentNetwork, networks }));
    track('node_switcher$entrance', { chainType: currentNetwork.chainType });
  };

  return (
    <View style={[styles.header, { paddingTop: top }]}>
      <View style={styles.bar}>
        <HeaderButton
          testID="switchWallet"
          label={t('switch_wallet')}
          source={icon.walletSelector}
          onPress={switchWallet}
        />
        {isDev || isEthereum(chainType) ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${t('network')}: ${currentNetwork.chainName}`}
            testID="switchNetwork"
            onPress={switchNetwork}
            style={({ pressed }) => [styles.network, pressed && styles.pressed]}
          >
            <Text numberOfLines={1} style={styles.networkName}>
              {currentNetwork.chainName}
            </Text>
            <Image source={icon.arrowDown} style={styles.arrow} />
          </Pressable>
        ) : (
          <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
            {currentNetwork.chainName}
          </Text>
        )}
        <HeaderButton testID="scan" label={t('scan')} source={icon.scan} onPress={scan} />
      </View>
    </View>
  );
});

interface ButtonProps {
  testID: string;
  label: string;
  source: ImageSource;
  onPress: () => void;
}

const HeaderButton = ({ testID, label, source, onPress }: ButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    testID={testID}
    onPress={onPress}
    style={({ pressed }) => [styles.button, pressed && styles.pressed]}
  >
    <Image source={source} tintColor={color.t2} style={size.icon} />
  </Pressable>
);

const styles = StyleSheet.create({
  header: { backgroundColor: color.white, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  bar: { height: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  button: { width: 54, height: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
  network: {
    maxWidth: 240,
    height: 30,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 14,
    paddingRight: 10,
    borderWidth: 1,
    borderRadius: 15,
    borderColor: color.t8,
  },
  networkName: { flexShrink: 1, fontSize: 15, lineHeight: 21, fontWeight: '500', color: color.t2 },
  arrow: { width: 12, height: 12, marginLeft: 5 },
  title: { flexShrink: 1, fontSize: 17, lineHeight: 25, fontWeight: '500', color: color.t2 },
});
