/*
 * Shows the current wallet's NFTs in a remote page that is fed with the list from
 * useNftContractList. The page loads under a cover, which is lifted by its load event, by an error
 * or by a time limit. Presses come back from the page as unchecked values and are matched with the
 * app's own list before the detail screen opens. Systems older than Android O get a notice
 * instead, and NftTab with its hooks is then never mounted.
 */
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isLTAndroidO } from '@/base/device';
import { is } from '@/base/is';
import { TabEmpty, TabError, TabLoading, usePullToRefresh } from '@/features/Assets/home/defi/TabStates';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { t } from '@/i18n/translate';
import { getFragmentsHost } from '@/services/http/hosts';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { Placeholder, RemoteFragments, Toast } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { StyleSheet } from '@/ui/style';
import type { NftItem } from './NftService';
import { useNftContractList } from './useNftContractList';

/**
 * The one part of the page's scroll event that is read here.
 */
interface ScrollEvent {
  nativeEvent: { contentOffset: { y: number } };
}

/** The page is a guest: what it reports may be anything. */
const isNftItem = (value: unknown): value is NftItem =>
  is.objectLike(value) && 'contractAddress' in value && 'tokenId' in value;

/**
 * In milliseconds: the longest time that the cover stays over a page with items.
 */
const LOAD_LIMIT = 3000;

function NftTab() {
  const address = useCurrentWallet()?.address;
  const { caip2 } = useCurrentNetwork();
  const [{ data, loading, hasError }, load] = useNftContractList();
  const isOffline = useSelector(selectIsOffline);
  // Pull to refresh on Android is enabled only while this is true, so it starts as true, before
  // the page has reported any scroll.
  const [isAtTop, setIsAtTop] = useState(true);
  const [isCovered, setIsCovered] = useState(true);
  const [hasPageFailed, setHasPageFailed] = useState(false);
  const pull = usePullToRefresh(() => load('soft'));

  // biome-ignore lint/correctness/useExhaustiveDependencies: another account has another page
  useEffect(() => {
    // The states belong to the page of the former account or network; without this a failure there
    // would also show for the next one.
    setIsCovered(true);
    setHasPageFailed(false);
    setIsAtTop(true);
  }, [address, caip2]);

  const isEmpty = data.list.length === 0;
  // The page has loaded only when its last picture has, and that may never come.
  useEffect(() => {
    // An empty list has no page to wait for. If the load event lifts the cover after one second,
    // the effect's cleanup cancels the remaining two.
    if (isEmpty || !isCovered) return;
    const timer = setTimeout(() => setIsCovered(false), LOAD_LIMIT);
    return () => clearTimeout(timer);
  }, [isEmpty, isCovered]);

  // The contract passed on is the entry from the app's own list, not something the page sent. An
  // item from an unknown contract is ignored.
  const openNft = (nft: unknown) => {
    const contract =
      isNftItem(nft) && data.list.find((entry) => entry.contractAddress === nft.contractAddress);
    if (!contract) return;
    const passProps = { contract, nft, marketplaces: data.marketplaces, from: 'wallet_homepage' };
    NavigationService.navigate({ screen: 'NFTDetail', passProps });
  };

  // The cover goes too, which also stops the timer.
  const failPage = () => {
    setIsCovered(false);
    setHasPageFailed(true);
  };

  const retry = async () => {
    // Leaves the error view in place, since a new attempt could not succeed.
    if (isOffline) {
      Toast.info(t('device_offline_title'));
      return;
    }
    // The error view had replaced the page, so clearing the flag mounts the page anew. It must
    // start covered, like the first time.
    setHasPageFailed(false);
    setIsCovered(true);
    await load('hard');
  };

  // While loading, neither the error nor the empty view appears, so a reload does not flash an
  // outdated result.
  if (!loading && (hasError || hasPageFailed)) return <TabError onRetry={() => void retry()} />;
  if (!loading && isEmpty) return <TabEmpty type="NoData" {...pull} />;
  return (
    <ScrollView
      // On Android a pull inside the page would scroll the view around it.
      refreshControl={<RefreshControl {...pull} enabled={!is.android() || isAtTop} />}
      contentContainerStyle={styles.fill}
    >
      {isCovered && <TabLoading />}
      {!isEmpty && (
        <View style={isCovered ? styles.covered : styles.fill}>
          <RemoteFragments
            key={address}
            uri={`${getFragmentsHost()}/nfts/`}
            data={data.list}
            startInLoadingState={false}
            onPress={openNft}
            onScroll={({ nativeEvent }: ScrollEvent) => setIsAtTop(nativeEvent.contentOffset.y === 0)}
            onInjectLoad={() => setIsCovered(false)}
            onError={failPage}
            onHttpError={failPage}
          />
        </View>
      )}
    </ScrollView>
  );
}

/** The NFTs of the current wallet, drawn by a page of the fragments host. */
export function NFTList() {
  if (!isLTAndroidO) return <NftTab />;
  const lines = [t('nft_list_your_system_invalid'), t('nft_list_please_update_system')];
  return <Placeholder type="InvalidPlatform" titles={lines} />;
}

/** The list of NFTs as a screen of its own. */
export const NFTListScreen = withScreenComponent(
  Object.assign(() => <NFTList />, { navigationOptions: { title: 'NFT' } }),
);

/**
 * A covered page has no height but stays mounted, so it goes on loading behind the loader.
 */
const styles = StyleSheet.create({
  fill: { flexGrow: 1 },
  covered: { height: 0, overflow: 'hidden' },
});
