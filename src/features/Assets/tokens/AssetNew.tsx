/*
 * Builds the page for managing a wallet's tokens: category links, tokens newly found for the
 * account, recommendations, and a way to add a token by contract. The screen takes the current
 * wallet and network, picks a header for the chain and remounts the content when either id
 * changes. The content reads the store, merges found tokens with the server list and hands the
 * non-empty sections to one list. The rows change visibility themselves; the page itself
 * dispatches the reset of new tokens.
 */
import { useEffect, useMemo } from 'react';
import { Keyboard, Pressable, SectionList, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { genAccountId, isEqualChainId, isEthereumMainnet, MAINNET_CHAIN_ID } from '@/base/caip2';
import { isEos, isEthereum } from '@/base/chainTypes';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { type TextKey, t } from '@/i18n/translate';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { getRecomendTokens } from '@/store/tokens/tokenLists';
import { resetNewTokens } from '@/store/tokens/tokenRecords';
import {
  selectAvailableAssetTokensByWallet,
  selectNewTokens,
  selectSourceData,
} from '@/store/tokens/tokenSelectors';
import { isSameChain } from '@/store/wallets/walletNetwork';
import { Image } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { updateSourceDataTokenBalance } from '@/wallet/tokens/refresh';
import { AssetSearchNavBar, BackButton } from './AssetSearchNavBar';
import { AssetTokenManageRow } from './AssetTokenManageRow';
import { isMainToken, ListCategory, ListMode, sortByRisk, type TokenItem } from './tokenItems';

interface CategoryProps {
  /**
   * Translation key that also serves, untranslated, as the testID, so the row is found under the
   * same id in each language. ListCategory values are passed here directly, so each must be a
   * valid key.
   */
  title: TextKey;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

export const TokenCategoryItem = ({ title, onPress, style }: CategoryProps) => (
  <PlatformTouchable testID={title} onPress={onPress} style={[styles.category, style]}>
    <Text style={styles.categoryText}>{t(title)}</Text>
    <Image source={icon.arrowRightGray} style={styles.arrow} />
  </PlatformTouchable>
);

/**
 * Returns a handler bound to its category, so one can be made for each row while mapping over the
 * categories.
 */
const openCategory = (category: ListCategory) => () =>
  NavigationService.navigate({ screen: 'TokenList', passProps: { category } });

/**
 * Runs when the field gets focus. The keyboard is dismissed first, because that focus raises it
 * here while the search page focuses a field of its own.
 */
const openSearch = () => {
  Keyboard.dismiss();
  NavigationService.navigate({ screen: 'AssetSearch' });
};

interface ContentProps {
  wallet: WalletRecord;
  network: NetworkRecord;
}

/** Tokens found for the account, with what the server list tells of them. */
function useNewTokens({ wallet, network }: ContentProps, sourceData: TokenItem[]): TokenItem[] {
  const accountId = genAccountId(network.caip2, wallet.address);
  const tokens = useSelector((state: RootState) => selectNewTokens(state, accountId, wallet.id));
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => {
    // Asks for balances of the tokens known at mount. Tokens that arrive later start no refresh; a
    // switch of wallet or network does, because Content is keyed by both and mounts again.
    if (tokens.length > 0) void updateSourceDataTokenBalance(wallet, tokens);
  }, []);
  return useMemo(
    () =>
      sortByRisk(
        tokens.map((token: TokenItem) => {
          const listed = sourceData.find(({ address }) => isUpperCaseEqual(address, token.address));
          // The listed record replaces the stored one except for visibility. A stored token that
          // is 'OPEN' while its listed record says 'CLOSE' takes the listed fields but stays
          // 'OPEN'. A token without a match passes unchanged.
          return listed ? { ...listed, visible: token.visible } : token;
        }),
      ),
    [tokens, sourceData],
  );
}

const NewTokensNotice = ({ total, ignore }: { total: number; ignore: () => void }) => (
  <View style={styles.notice}>
    <View style={styles.dot} />
    <Text style={styles.noticeText}>{t('new_asset_tokens_found', { total })}</Text>
    <Pressable accessibilityRole="button" hitSlop={10} onPress={ignore}>
      <Text style={styles.ignore}>{t('ignore')}</Text>
    </Pressable>
  </View>
);

function Content(props: ContentProps) {
  const { wallet, network } = props;
  // The same key by which useNewTokens selects, so ignoring the notice resets the account whose
  // tokens are listed.
  const accountId = genAccountId(network.caip2, wallet.address);
  const bottomInset = useBottomInset();
  const sourceData = useSelector((state: RootState) => selectSourceData(state, accountId));
  const available = useSelector((state: RootState) => selectAvailableAssetTokensByWallet(state, wallet.id));
  const newTokens = useNewTokens(props, sourceData);
  // True for an Ethereum-type wallet on a chain other than mainnet, chain 56 for instance. Such a
  // network gets no recommendations, but a footer for entering a token by its contract.
  const isCustomNetwork = isEthereum(wallet.chainType) && !isEqualChainId(network.chainId, MAINNET_CHAIN_ID);

  const recommended = useMemo(() => {
    if (isCustomNetwork) return [];
    // The selection is made by wallet id alone, so it is narrowed to the current chain before it
    // is compared with the server list.
    const own = available.filter(({ chainId }) => isSameChain(chainId, network.chainId));
    // Main tokens are dropped here although the row also refuses them: a row that renders nothing
    // would still count in data.length and could leave the heading over an empty section.
    return getRecomendTokens(sourceData, own).filter((token) => !isMainToken(token));
  }, [isCustomNetwork, available, sourceData, network.chainId]);

  // New tokens come before recommendations. Empty sections are removed, since their header would
  // otherwise still be drawn, such as a notice of 0 tokens found.
  const sections = [
    { mode: ListMode.newtoken, data: newTokens },
    { mode: ListMode.recommend, data: recommended },
  ].filter(({ data }) => data.length > 0);
  return (
    <SectionList
      testID="manageTokens"
      sections={sections}
      keyExtractor={({ address }) => address}
      stickySectionHeadersEnabled={false}
      initialNumToRender={10}
      ListHeaderComponent={
        <View style={styles.group}>
          {Object.values(ListCategory).map((category) => (
            <TokenCategoryItem key={category} title={category} onPress={openCategory(category)} />
          ))}
        </View>
      }
      renderSectionHeader={({ section: { mode, data } }) =>
        mode === ListMode.newtoken ? (
          <NewTokensNotice total={data.length} ignore={() => dispatch(resetNewTokens(accountId))} />
        ) : (
          <Text accessibilityRole="header" style={styles.title}>
            {t('recommend_asset_tokens')}
          </Text>
        )
      }
      renderItem={({ item, section: { mode } }) => (
        <AssetTokenManageRow item={item} mode={mode} isHideValue={mode === ListMode.recommend} />
      )}
      ListFooterComponent={
        isCustomNetwork ? (
          <TokenCategoryItem
            title="custom_token"
            style={newTokens.length > 0 && styles.apart}
            onPress={() => NavigationService.navigate({ screen: 'CustomAssetToken' })}
          />
        ) : null
      }
      contentContainerStyle={{ paddingBottom: bottomInset }}
    />
  );
}

/**
 * The end spacer is 44 wide like the back button, which keeps the title centred. The top inset is
 * added by hand because the navigator's header is hidden.
 */
const TitleBar = () => {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { paddingTop: top }]}>
      <BackButton />
      <Text accessibilityRole="header" numberOfLines={1} style={styles.barTitle}>
        {t('asset_manage')}
      </Text>
      <View style={styles.barEnd} />
    </View>
  );
};

function Screen() {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  // Stands after both hooks, which must run on each render. Below it Content can rely on a wallet.
  if (!wallet) return null;
  // Ethereum mainnet and EOS get the search field, whose keyword stays empty because focusing it
  // leaves for the search page. The key on Content joins both ids, so a switch starts it afresh.
  return (
    <View style={styles.page}>
      {isEthereumMainnet(network.caip2) || isEos(wallet.chainType) ? (
        <AssetSearchNavBar
          placeholder={t('token_name_or_contract_address')}
          keyword=""
          handleInputFocus={openSearch}
        />
      ) : (
        <TitleBar />
      )}
      <Content key={`${wallet.id} ${network.id}`} wallet={wallet} network={network} />
    </View>
  );
}

/** Says which tokens the home page shows. */
export const AssetNew = withScreenComponent(
  Object.assign(Screen, { displayName: 'AssetNew', navigationOptions: { headerShown: false } }),
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  bar: { flexDirection: 'row', alignItems: 'center', backgroundColor: color.white },
  barTitle: { flex: 1, color: color.t2, fontSize: 17, fontWeight: '500', textAlign: 'center' },
  barEnd: { width: 44 },
  group: { marginTop: 10 },
  category: {
    height: 52,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.white,
  },
  apart: { marginTop: 10 },
  categoryText: { color: color.t2, fontSize: 15 },
  arrow: { width: 14, height: 14 },
  title: { paddingTop: 20, paddingBottom: 8, paddingHorizontal: 15, color: color.t4, fontSize: 13 },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 10,
    padding: 15,
    backgroundColor: color.white,
  },
  dot: { width: 8, height: 8, marginRight: 8, borderRadius: 4, backgroundColor: color.red },
  noticeText: { flex: 1, color: color.t2, fontSize: 14 },
  ignore: { color: color.main, fontSize: 14 },
});
