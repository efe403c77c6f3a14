/*
 * Lists the chains from the store as rows, each with the name of its default mainnet network on
 * the right. Screen reads the chains with one selector, and each row then looks up its own
 * network. Pressing a row opens the NodeDetail screen with that row's chain type.
 */
import { ScrollView, Text } from 'react-native';
import { useSelector } from 'react-redux';
import type { ChainType } from '@/base/chainTypes';
import { SettingItem } from '@/features/Common/SettingItem';
import { t } from '@/i18n/translate';
import { useDefaultNetworkByChain } from '@/store/storeHooks';
import { SettingItemBorder } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { selectAllChains } from '@/wallet/trackers/chainRecords';

function ChainRow({ chainType }: { chainType: ChainType }) {
  // A hook cannot be called inside the map callback of Screen, so each row is a component of its
  // own. With no network found, the label on the right stays empty.
  const network = useDefaultNetworkByChain(chainType, 'mainnet');
  return (
    <>
      <SettingItem
        testID={`node-${chainType}`}
        title={chainType}
        extraAfter={
          <Text numberOfLines={1} style={styles.network}>
            {network?.chainName}
          </Text>
        }
        onPress={() => NavigationService.navigate({ screen: 'NodeDetail', passProps: { chainType } })}
      />
      <SettingItemBorder />
    </>
  );
}

function Screen() {
  const chains = useSelector(selectAllChains);
  return (
    <ScrollView style={styles.page}>
      {chains.map(({ id }) => (
        <ChainRow key={id} chainType={id as ChainType} />
      ))}
    </ScrollView>
  );
}

Screen.displayName = 'NodeScreen';
// Being a function, this translates the title when it is called and not once at module load.
Screen.navigationOptions = () => ({ title: t('node_setting') });

/** Every chain with its main network. */
export const NodeScreen = withScreenComponent(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  network: { maxWidth: 80, color: color.t4, fontSize: 14, textAlign: 'right' },
});
