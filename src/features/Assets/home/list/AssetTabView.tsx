/*
 * Draws what the home page shows of a wallet: a header with tabs or a plain title, and below it a
 * pager or the token list alone. The routes, worked out anew on each render from chain type,
 * network and review flag, decide which of these layouts appears. A press on a tab and a swipe in
 * the pager both go through `select`, so header and pager follow one selection state. That state
 * also remembers which pages have been looked at. DeFi positions are fetched by a hook of the
 * outer component and reach their page through the store, so loading them does not depend on the
 * DeFi tab being opened.
 */
import { memo, type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { genAccountId, isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { type ChainType, isEos, isEthereum } from '@/base/chainTypes';
import { eventBus } from '@/base/eventBus';
import { DeFiPortfolioTab } from '@/features/Assets/home/defi/DeFiPortfolioTab';
import { limit99MessageCountWithFormat } from '@/features/Assets/home/functionBar/looks';
import { NFTList } from '@/features/Assets/nft/NFTList';
import { Pager } from '@/features/Common/Pager';
import { t } from '@/i18n/translate';
import { selectPrivacyMode } from '@/store/deviceSelectors';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectIsInReview } from '@/store/reviewFlag';
import type { RootState } from '@/store/state';
import { selectDeFiAssets, selectNewTokens } from '@/store/tokens/tokenSelectors';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { AssetList } from './AssetList';
import { fetchDefiPortfolio } from './defiPortfolio';

interface Props {
  currentWallet: WalletRecord;
  network: NetworkRecord;
  /** Whether the home page is in view as the tabs appear. */
  isHomeVisible: boolean;
}

/**
 * The keys also index the `pages` record in AssetTabView, so a key added here does not compile
 * until it has a page.
 */
type TabKey = 'token' | 'nft' | 'defi';

interface Route {
  key: TabKey;
  title: string;
}

/** The tabs of a wallet on a network. */
function getRoutes(chainType: ChainType, caip2: string, isInReview: boolean): Route[] {
  // Tokens have to stay at position 0: the selection starts there, and the button for adding
  // tokens is shown for index 0 alone. A chain that is not EVM ends with this one route, which
  // means a title instead of tabs.
  const routes: Route[] = [{ key: 'token', title: t('token') }];
  if (!isEthereum(chainType)) return routes;
  if (isEthereumTransactionNeedUpgrade(caip2)) routes.push({ key: 'nft', title: 'NFT' });
  if (!isInReview) routes.push({ key: 'defi', title: 'DeFi' });
  return routes;
}

/** Loads the DeFi positions whenever the home page comes into view. */
function useDefiRefresh(props: Props) {
  // The effect below runs once, so its closure would keep the props of the first render. Reading
  // them through this ref lets a later event load the wallet and network that are current by then.
  const latest = useRef(props);
  latest.current = props;
  useEffect(() => {
    const refresh = () => {
      const { currentWallet, network } = latest.current;
      // The promise can be dropped because a failed request is caught inside fetchDefiPortfolio
      // and ends up as `hasError` in the store.
      if (isEthereum(network.chainType)) void fetchDefiPortfolio(currentWallet.address, network.chainId);
    };
    // The account on the second layer may have been in front when the page came into view.
    const { currentWallet, network, isHomeVisible } = latest.current;
    // An address and chain that were never fetched also count as loading, so this covers the first
    // visit. Positions that have already arrived are not fetched again on mount.
    if (isHomeVisible && selectDeFiAssets(currentWallet.address, network.chainId).loading) refresh();
    eventBus.on('Asset/didAppear/Defi', refresh);
    // Removal needs the very function that was registered, hence the shared `refresh`. The `void`
    // keeps the cleanup from returning a value.
    return () => void eventBus.removeListener('Asset/didAppear/Defi', refresh);
  }, []);
}

function NewAssetButton({ currentWallet, network }: Pick<Props, 'currentWallet' | 'network'>) {
  // Selecting the length rather than the list means that the button renders again for a new count,
  // not for a new array with as many tokens.
  const newTokenLength = useSelector(
    (state: RootState) =>
      selectNewTokens(state, genAccountId(network.caip2, currentWallet.address), currentWallet.id).length,
  );
  // Kept as text because its length picks the style: "7" gets the normal dot, while two or more
  // characters move it 2 points to the left.
  const count = String(limit99MessageCountWithFormat(newTokenLength));
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('asset_manage')}
      testID="addAsset"
      onPress={() => NavigationService.navigate({ screen: 'AssetNew' })}
      style={({ pressed }) => [styles.add, pressed && styles.pressed]}
    >
      <Image source={icon.tokenAdd} tintColor={color.t2} style={styles.addIcon} />
      {newTokenLength > 0 && (
        <View style={[styles.dot, count.length > 1 && styles.wideDot]}>
          <Text style={styles.dotText}>{count}</Text>
        </View>
      )}
    </Pressable>
  );
}

interface TabProps {
  title: string;
  isSelected: boolean;
  onPress: () => void;
}

const Tab = ({ title, isSelected, onPress }: TabProps) => (
  <Pressable accessibilityRole="tab" aria-selected={isSelected} onPress={onPress} style={styles.tab}>
    <Text style={[styles.title, isSelected && styles.selected]}>{title}</Text>
    {isSelected && <View style={styles.underline} />}
  </Pressable>
);

/** What the current wallet holds: its tokens and, on EVM networks, its NFTs and DeFi positions. */
export const AssetTabView = memo(function AssetTabView(props: Props) {
  const { currentWallet, network, isHomeVisible } = props;
  const isInReview = useSelector(selectIsInReview);
  const { chainType, address } = currentWallet;
  const routes = getRoutes(chainType, network.caip2, isInReview);
  useDefiRefresh(props);

  // The window width serves until the pager has been laid out. A reported width of 0 is ignored in
  // favour of the last one.
  const [width, setWidth] = useState(size.windowWidth);
  // Identifies what the tabs stand for, such as "<address> token,nft,defi". Switching to a network
  // with the same tabs leaves it unchanged, and so keeps the selected tab.
  const content = `${address} ${routes.map(({ key }) => key)}`;
  const [selection, setSelection] = useState({ content, index: 0, seen: [0] });
  // Setting state during render makes React run the component again before it renders the
  // children. An effect would come too late: index 2 could reach a pager that has one or two pages
  // left.
  if (selection.content !== content) setSelection({ content, index: 0, seen: [0] });
  const { index, seen } = selection;

  // Pages are added to `seen` and not taken out, so a page stays mounted when the user moves on.
  // From [0], opening 2 gives [0, 2], and going back to 0 leaves it at that.
  const select = (next: number) =>
    setSelection((current) => ({ ...current, index: next, seen: [...new Set([...current.seen, next])] }));

  const canAdd = !isInReview && index === 0 && (isEos(chainType) || isEthereum(chainType));
  // Functions rather than elements, so that a page not yet seen costs nothing to describe.
  const pages: Record<TabKey, () => ReactNode> = {
    token: () => <AssetList currentWallet={currentWallet} network={network} isHomeVisible={isHomeVisible} />,
    nft: () => <NFTList />,
    // The key mounts the page anew for another network. A new address needs none, since it resets
    // `seen` and so takes the page down.
    defi: () => <DefiPage key={network.id} address={address} network={network} />,
  };

  return (
    <View style={styles.view}>
      <View style={styles.header}>
        {routes.length > 1 ? (
          <View accessibilityRole="tablist" style={styles.tabs}>
            {routes.map(({ key, title }, position) => (
              <Tab key={key} title={title} isSelected={position === index} onPress={() => select(position)} />
            ))}
          </View>
        ) : (
          <Text accessibilityRole="header" style={[styles.title, styles.selected]}>
            {t('asset')}
          </Text>
        )}
        {canAdd && <NewAssetButton currentWallet={currentWallet} network={network} />}
      </View>
      {routes.length > 1 ? (
        <Pager
          index={index}
          onIndexChange={select}
          width={width}
          pageWidth={width}
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)}
          style={styles.view}
        >
          {routes.map(({ key }, position) => (
            // A page starts to load when it is first looked at.
            <View key={key} style={styles.view}>
              {seen.includes(position) && pages[key]()}
            </View>
          ))}
        </Pager>
      ) : (
        pages.token()
      )}
    </View>
  );
});

/**
 * Holds its own subscriptions, so changed positions render this page and not the tabs around it,
 * and nothing is selected before the page is first seen.
 */
function DefiPage({ address, network }: { address: string; network: NetworkRecord }) {
  const defiAssets = useSelector((state: RootState) => selectDeFiAssets(state, address, network.chainId));
  const privacyMode = useSelector(selectPrivacyMode);
  return (
    <DeFiPortfolioTab address={address} network={network} privacyMode={privacyMode} defiAssets={defiAssets} />
  );
}

/**
 * The dot's radius is half its height of 18, which makes it a circle at its minimum width and a
 * pill when the text needs more. The underline is positioned absolutely so that selecting a tab
 * does not shift its title.
 */
const styles = StyleSheet.create({
  view: { flex: 1 },
  header: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingLeft: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.line,
  },
  tabs: { height: '100%', flexDirection: 'row' },
  tab: { height: '100%', alignItems: 'center', justifyContent: 'center', marginRight: 24 },
  title: { fontSize: 15, lineHeight: 21, color: color.t13 },
  selected: { fontWeight: '600', color: color.t2 },
  underline: {
    position: 'absolute',
    bottom: 0,
    width: 15,
    height: 2,
    borderRadius: 1,
    backgroundColor: color.t2,
  },
  add: { width: 54, height: 44, alignItems: 'center', justifyContent: 'center' },
  addIcon: { width: 22, height: 22 },
  pressed: { opacity: 0.5 },
  dot: {
    position: 'absolute',
    top: 4,
    left: 28,
    minWidth: 18,
    height: 18,
    alignItems: 'center',
    paddingHorizontal: 5,
    borderRadius: 9,
    backgroundColor: color.red,
  },
  wideDot: { left: 26 },
  dotText: { fontSize: 11, lineHeight: 18, color: color.white },
});
