import { useEffect, useMemo, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { formatAssetBalance, formatMoney } from '@/base/format/numbers';
import { textOverflow } from '@/base/format/text';
import { TabError, usePullToRefresh } from '@/features/Assets/home/defi/TabStates';
import { onScrollReachEnd } from '@/features/Common/pagedList/scrollEnd';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { formatNftContractName } from '@/features/TxHistory/detail/tokenFlows';
import { useHistoryHeader } from '@/features/TxHistory/list/historyHeader';
import { MAX_SHOWN } from '@/features/TxHistory/list/historyRecords';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { getFragmentsHost } from '@/services/http/hosts';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { Image, type RemoteFragmentsHandle, Toast } from '@/ui';
import { renderCommonLottieLoading } from '@/ui/buttons/LottieLoading';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { NftContract, NftItem, NftMarketplace } from '../NftService';
import { getNftName, getNftPriceInfo, readText } from '../nftTexts';
import { RemoteFragmentsWithPlaceholder } from '../RemoteFragmentsWithPlaceholder';
import { ActionBar } from './ActionBar';
import { NFTFullView } from './NFTFullView';
import { Holders, MyRecords } from './NftRecords';
import { useNftDetail } from './useNftDetail';

interface Props extends ScreenProps {
  nft: NftItem;
  contract: NftContract;
  marketplaces: NftMarketplace[];
  /** Where the page was opened, for analytics. */
  from?: string;
}

const MAX_NETWORK_NAME = 40;
const TABS: TextKey[] = ['nft_detail_tab_my_records', 'nft_detail_tab_history_hold'];

const NamesAndPrice = ({ nft, contract }: Pick<Props, 'nft' | 'contract'>) => {
  const { price, priceInUsd, priceTypeKey } = getNftPriceInfo(nft);
  return (
    <View style={styles.names}>
      <View style={styles.left}>
        <Text numberOfLines={1} style={styles.minor}>
          {formatNftContractName(readText(contract.name), contract.contractAddress)}
        </Text>
        <Text numberOfLines={3} style={styles.name}>
          {getNftName(nft, contract)}
        </Text>
      </View>
      <View style={styles.right}>
        <Text style={styles.minor}>{t(priceTypeKey)}</Text>
        <Text
          style={styles.price}
        >{`${formatAssetBalance(price, 0, 4)} ${readText(nft.priceUnit) ?? ''}`}</Text>
        <Text style={styles.minor}>{`$${formatMoney(priceInUsd)}`}</Text>
      </View>
    </View>
  );
};

const TabBar = ({ active, onChange }: { active: number; onChange: (tab: number) => void }) => (
  <View accessibilityRole="tablist" style={styles.tabs}>
    {TABS.map((title, index) => (
      <Pressable
        key={title}
        accessibilityRole="tab"
        aria-selected={index === active}
        onPress={() => onChange(index)}
        style={[styles.tab, index === active && styles.activeTab]}
      >
        <Text style={[styles.tabTitle, index === active && styles.activeTitle]}>{t(title)}</Text>
      </Pressable>
    ))}
  </View>
);

type DetailProps = Omit<Props, keyof ScreenProps> & { wallet: WalletRecord; network: NetworkRecord };

function Detail({ nft: given, contract, marketplaces, from, wallet, network }: DetailProps) {
  const { nft, ownership, holders, records, isLoading, hasError, refresh, retry } = useNftDetail({
    nft: given,
    contract,
    wallet,
    network,
  });
  const [isFullViewShown, setIsFullViewShown] = useState(false);
  const [tab, setTab] = useState(0);

  const trackEvent = (event: string, actionType: string, others?: object) =>
    track(event, {
      actionType,
      caip2: given.caip2,
      collectionName: contract.name,
      type: given.contentType,
      ...others,
    });
  const trackOpening = useRef(() => trackEvent('nfttoken_detail', 'view', { from }));
  useEffect(() => trackOpening.current(), []);

  const viewer = useRef<RemoteFragmentsHandle>(null);
  useScreenHandlers({ onDidBlur: () => viewer.current?.dispatch('onAudioTerminated', {}) });

  const pull = usePullToRefresh(async () => {
    trackEvent('nfttoken_detail_refresh', 'refresh');
    await refresh();
    Toast.info(t('nft_detail_metadata_requested'));
  });

  const openFullView = () => {
    if (!given.contentUri || !given.contentType) return Toast.info(t('nft_detail_content_not_found'));
    trackEvent('nfttoken_detail_interact', 'click');
    setIsFullViewShown(true);
  };
  const chooseTab = (chosen: number) => {
    if (chosen === 1) trackEvent('nfttoken_detail_holder', 'click');
    setTab(chosen);
  };
  const loadMore = () => {
    if (records.items.length < MAX_SHOWN) records.loadMore();
  };

  // The page hears of every other object as of news.
  const { balance } = ownership;
  const { ercType } = contract;
  const viewerData = useMemo(() => ({ nft: { ...nft, amount: balance }, ercType }), [nft, balance, ercType]);

  if (isLoading) return renderCommonLottieLoading();
  if (hasError) return <TabError onRetry={retry} />;
  return (
    <>
      <ScrollView
        testID="nftDetail"
        refreshControl={<RefreshControl {...pull} />}
        stickyHeaderIndices={[1]}
        scrollEventThrottle={100}
        onScroll={(event) => onScrollReachEnd(event, loadMore)}
        style={styles.page}
      >
        <View>
          <RemoteFragmentsWithPlaceholder
            ref={viewer}
            uri={`${getFragmentsHost()}/nft-viewer/`}
            data={viewerData}
            placeholder={<Image source={icon.nftPlaceholder} style={styles.placeholder} />}
            containerStyle={styles.viewer}
            onPress={openFullView}
          />
          <NamesAndPrice nft={nft} contract={contract} />
          <ActionBar nft={given} contract={contract} {...ownership} marketplaces={marketplaces} />
        </View>
        <TabBar active={tab} onChange={chooseTab} />
        {tab === 0 ? (
          <MyRecords nft={given} contract={contract} walletAddress={wallet.address} records={records} />
        ) : (
          <Holders owners={holders} />
        )}
      </ScrollView>
      <NFTFullView isShow={isFullViewShown} nft={given} onClose={() => setIsFullViewShown(false)} />
    </>
  );
}

function Screen({ navigation, route: _, ...props }: Props) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const { nft, contract } = props;
  useHistoryHeader(navigation, getNftName(nft, contract), textOverflow(network.chainName, MAX_NETWORK_NAME));
  if (!wallet?.address) return null;
  return <Detail key={`${wallet.address} ${network.caip2}`} {...props} wallet={wallet} network={network} />;
}

/** The page of an NFT of the current wallet. */
export const NFTDetail = withScreenComponent(Object.assign(Screen, { displayName: 'NFTDetail' }));

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  viewer: { height: 300, marginHorizontal: 15, marginTop: 15, borderRadius: 12, overflow: 'hidden' },
  placeholder: { width: 120, height: 120 },
  names: { flexDirection: 'row', marginTop: 16, marginHorizontal: 15 },
  left: { flex: 1, marginRight: 16 },
  right: { alignItems: 'flex-end', maxWidth: '45%' },
  minor: { color: color.t4, fontSize: 12, lineHeight: 18 },
  name: { marginTop: 2, color: color.t2, fontSize: 17, fontWeight: '500' },
  price: { color: color.t2, fontSize: 15, fontWeight: '500', lineHeight: 21 },
  tabs: {
    flexDirection: 'row',
    marginTop: 8,
    paddingHorizontal: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.white,
  },
  tab: { marginRight: 24, paddingVertical: 12, borderBottomWidth: 2, borderBottomColor: 'transparent' },
  activeTab: { borderBottomColor: color.main },
  tabTitle: { color: color.t4, fontSize: 14 },
  activeTitle: { color: color.t2, fontWeight: '500' },
});
