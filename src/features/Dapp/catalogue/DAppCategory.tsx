/*
 * Lists the DApps of one category over the whole screen, with pull to refresh. The rows come
 * either from a list handed over with the route or from the store, narrowed to the chain. The
 * catalogue is refreshed when the screen mounts and again on each pull.
 */
import { useEffect } from 'react';
import { FlatList } from 'react-native';
import { useSelector } from 'react-redux';
import { usePullToRefresh } from '@/features/Assets/home/defi/TabStates';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { type KnownDapp, selectDappsByCategory } from '@/store/dapps/dappSelectors';
import type { RootState } from '@/store/state';
import { Placeholder } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { DappItem } from './DappItem';
import { updateDapps } from './refreshCatalogue';

interface Props {
  /** For the header. */
  title?: string;
  chainType?: string;
  /** A text names a list of the app's own, which comes with the route. */
  categoryId?: number | string;
  _dapps?: KnownDapp[];
}

function DAppCategoryScreen({ chainType, categoryId, _dapps }: Props) {
  const pull = usePullToRefresh(updateDapps);
  const bottomInset = useBottomInset();
  // A hook can't be skipped, so this runs for a text id too: `Number('recommend')` is NaN, and the
  // result then goes unused as long as `_dapps` came along.
  const ofCategory = useSelector((state: RootState) => selectDappsByCategory(state, Number(categoryId)));
  // A list from the route is shown as it is, without the filter by chain, even when it is empty.
  const dapps = Array.isArray(_dapps) ? _dapps : ofCategory.filter((dapp) => dapp.chainType === chainType);

  // `void` drops the promise, since React takes what an effect returns for its cleanup.
  useEffect(() => void updateDapps(), []);

  return (
    <FlatList
      data={dapps}
      keyExtractor={({ id }) => String(id)}
      renderItem={({ item }) => <DappItem {...item} loggerType="dapp_category_page" />}
      initialNumToRender={10}
      refreshControl={<RefreshControl {...pull} />}
      ListEmptyComponent={Placeholder}
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom: bottomInset }]}
    />
  );
}

// Reads the title from the route, as the options are worked out outside the component; without
// params the title is empty.
DAppCategoryScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: (route.params as { title?: string } | undefined)?.title ?? '',
});

/** All DApps of a category. */
export const DAppCategory = withScreenComponent(DAppCategoryScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  content: { flexGrow: 1 },
});
