/*
 * Renders one of two token screens by category: the sortable home list, or every token related to
 * the account with a switch for risky ones. Screen sets the header and hands the current wallet
 * and network down to the chosen list. Both lists read the shown tokens from the store, and
 * changes go back by dispatch, so a new sort type or risk setting comes round again through the
 * selectors. The full list also asks for balances that the shown tokens don't supply, once when it
 * opens and again after the risk switch has changed.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { genAccountId, isEthereumMainnetOrEthereumGoerli } from '@/base/caip2';
import { t } from '@/i18n/translate';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { getRiskLevelParams } from '@/store/tokens/risk';
import { SortType } from '@/store/tokens/sorting';
import { getUserRelatedTokens } from '@/store/tokens/tokenLists';
import { selectSortedAssetTokensByWallet, selectSourceData } from '@/store/tokens/tokenSelectors';
import { updateWallet } from '@/store/wallets/walletActions';
import { ActionSheet, type ActionSheetHandle, Image } from '@/ui';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { updateSourceDataTokenBalance, updateWalletTokenListAndBalance } from '@/wallet/tokens/refresh';
import { AssetTokenManageList } from './AssetTokenManageList';
import { SortableAssetTokenList } from './SortableAssetTokenList';
import { isMainToken, isShown, ListCategory, ListMode, sortByRisk, type TokenItem } from './tokenItems';

interface Props extends ScreenProps {
  category: ListCategory;
}

interface ListProps {
  wallet: WalletRecord;
  network: NetworkRecord;
}

const useShownTokens = ({ wallet, network }: ListProps) =>
  useSelector((state: RootState) => selectSortedAssetTokensByWallet(state, wallet.id, network));

/**
 * The action sheet answers with an index into this array, and its options are mapped from it, so
 * both keep the same order. MANUAL is left out because only dragging a row sets it.
 */
const SORT_TYPES = [SortType.DEFAULT, SortType.VALUE, SortType.NAME];

function HomeTokens(props: ListProps) {
  const { wallet } = props;
  const tokens = useShownTokens(props);
  const [confirmingDeleteId, setConfirmingDeleteId] = useState('');
  const sheet = useRef<ActionSheetHandle>(null);
  // The label needs a type even when the wallet has none stored yet.
  const sortType = wallet.tokenSortType ?? SortType.DEFAULT;

  useScreenHandlers({
    goSearch: () => {
      // A row left waiting for its delete button would still be open on the way back from the
      // search.
      setConfirmingDeleteId('');
      NavigationService.navigate({ screen: 'AssetSearch' });
    },
  });
  const openSheet = () => {
    setConfirmingDeleteId('');
    sheet.current?.show();
  };
  const sort = (index: number) => {
    const tokenSortType = SORT_TYPES[index];
    // An index outside the array gives undefined and changes nothing. The comparison is with the
    // stored type, not with the fallback, so picking DEFAULT in a wallet without a type does store
    // it.
    if (tokenSortType && tokenSortType !== wallet.tokenSortType) {
      dispatch(updateWallet({ id: wallet.id, tokenSortType }));
    }
  };
  return (
    <>
      <Pressable accessibilityRole="button" testID="sortTokens" onPress={openSheet} style={styles.sort}>
        <Text style={styles.sortText}>{t(`sort_by_${sortType}`)}</Text>
        <Image source={icon.sort} style={styles.sortIcon} />
      </Pressable>
      <SortableAssetTokenList
        data={tokens}
        confirmingDeleteId={confirmingDeleteId}
        confirmDelete={setConfirmingDeleteId}
      />
      <ActionSheet
        ref={sheet}
        title={t('select_sort_type')}
        options={SORT_TYPES.map((type) => t(`sort_by_${type}`))}
        cancelText={t('cancel')}
        onPress={sort}
      />
    </>
  );
}

function AllTokens(props: ListProps) {
  const { wallet, network } = props;
  const shown = useShownTokens(props);
  const sourceData = useSelector((state: RootState) =>
    selectSourceData(state, genAccountId(network.caip2, wallet.address)),
  );
  const tokens = useMemo(() => {
    const related: TokenItem[] = getUserRelatedTokens(sourceData, shown);
    // Main tokens stay on top whatever their risk; only the others are sorted by it.
    return [...related.filter(isMainToken), ...sortByRisk(related.filter((token) => !isMainToken(token)))];
  }, [sourceData, shown]);

  // Renewed on each render, so that a callback created once can still read the newest tokens after
  // an await.
  const latest = useRef(tokens);
  latest.current = tokens;
  // The ref keeps the function of the first render, which is fine because it takes the wallet as
  // an argument and the tokens from latest.
  const refreshBalances = useRef(async (owner: WalletRecord) => {
    // A shown token is asked for only while its balance is undefined; a balance of zero counts as
    // known. Tokens that aren't shown are asked for each time.
    const asked = latest.current.filter((token) => !isShown(token) || token.balance === undefined);
    if (asked.length > 0) await updateSourceDataTokenBalance(owner, asked);
  }).current;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => void refreshBalances(wallet), []);

  const switchRisky = async (showAllTokenSwitch: boolean) => {
    // The setting is stored before the request, so the switch value read from the wallet doesn't
    // wait for the network.
    dispatch(updateWallet({ id: wallet.id, showAllTokenSwitch }));
    const riskLevel = getRiskLevelParams(showAllTokenSwitch);
    // A failed request is swallowed, so the balances below are still refreshed, for the tokens
    // already there. The await matters too: refreshBalances reads latest, which should hold the
    // new list by then.
    await updateWalletTokenListAndBalance(wallet, network, riskLevel).catch(() => {});
    void refreshBalances(wallet);
  };
  return (
    <AssetTokenManageList
      data={tokens}
      mode={ListMode.normal}
      category={ListCategory.allAssetTokens}
      showAllTokenSwitch={isEthereumMainnetOrEthereumGoerli(network.caip2)}
      tokenSwitchValue={Boolean(wallet.showAllTokenSwitch)}
      onSwitch={switchRisky}
    />
  );
}

function Screen({ navigation, route, category }: Props) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const isHome = category === ListCategory.homeAssetTokens;
  // A layout effect sets the title and button before the screen is painted, so the header doesn't
  // change visibly afterwards.
  useLayoutEffect(() => {
    const button = { id: 'goSearch', icon: icon.searchBlack, label: t('search'), testID: 'goSearch' };
    navigation?.setOptions({
      title: t(category),
      headerRight: () => route && isHome && renderHeaderButtons(route, button),
    });
  }, [navigation, route, category, isHome]);

  if (!wallet) return null;
  // Chosen by category as a component of its own, so each list can have its own hooks.
  const List = isHome ? HomeTokens : AllTokens;
  // The key holds wallet and network, so changing either mounts the list anew. That clears a
  // pending delete confirmation and lets the opening refresh of AllTokens, whose effect has no
  // dependencies, run for the new account.
  return (
    <View style={styles.page}>
      <List key={`${wallet.id} ${network.id}`} wallet={wallet} network={network} />
    </View>
  );
}

/** The tokens of the home page, to be put in order, or all that the account has dealt with. */
export const TokenList = withScreenComponent(Object.assign(Screen, { displayName: 'TokenList' }));

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  sort: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  sortText: { color: color.t4, fontSize: 13 },
  sortIcon: { width: 16, height: 16, marginLeft: 4 },
});
