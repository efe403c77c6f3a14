/*
 * Searches the server for tokens of the current wallet's chain and shows them as rows that can be
 * added. Typed text goes through a hook that waits for a pause, asks once and drops answers that
 * come too late. The answer is then joined with the wallet's own records, stripped of main tokens
 * and sorted by risk. What appears below the field depends on three states: searching, answered,
 * or nothing asked yet.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEthereum } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { type ServerToken, tokensApi } from '@/services/api/tokens';
import { toHelpCenter } from '@/services/support/pages';
import type { RootState } from '@/store/state';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { getRiskLevelParams } from '@/store/tokens/risk';
import { selectAvailableAssetTokensByWallet } from '@/store/tokens/tokenSelectors';
import { Loading, Placeholder, Toast } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { AssetSearchNavBar } from './AssetSearchNavBar';
import { AssetTokenManageList } from './AssetTokenManageList';
import { isMainToken, ListMode, sortByRisk, withOwnRecords } from './tokenItems';

const TYPING_PAUSE = 1000;
const SUBMIT_TOKEN_ARTICLE = '360004345394';

type Search = (query: string) => Promise<ServerToken[]>;

/** Searches when the user pauses; only the answer to what stands in the field counts. */
function useTokenSearch(search: Search) {
  const [keyword, setKeyword] = useState('');
  const [found, setFound] = useState<ServerToken[]>();
  const [isSearching, setIsSearching] = useState(false);
  // Holds the callback of the latest render, so the delayed search uses the current wallet and
  // network without the callback being a dependency. As a dependency it would restart the timer on
  // each render, because Screen passes a new function every time.
  const latestSearch = useRef(search);
  latestSearch.current = search;
  // Trimmed before it becomes the effect's dependency: adding a space after "abc" leaves the query
  // unchanged and starts no second search.
  const query = keyword.trim();

  useEffect(() => {
    // Set before the pause, so the spinner replaces older results as soon as the query changes.
    // Clearing the field also forgets the last answer, which brings back the introductory text.
    setIsSearching(query !== '');
    if (!query) setFound(undefined);
    if (!query) return;
    let isOvertaken = false;
    const timer = setTimeout(async () => {
      // A failed request becomes undefined, unlike an empty array, which means that the server
      // found nothing. The first leads to a toast and the introductory text, the second to the "no
      // result" page.
      const answer = await latestSearch.current(query).catch(() => undefined);
      // Clearing the timer can't stop a request that is already under way, so its answer is
      // dropped here, including its error toast.
      if (isOvertaken) return;
      setIsSearching(false);
      setFound(answer);
      if (!answer) Toast.info(t('search_error'));
    }, TYPING_PAUSE);
    return () => {
      isOvertaken = true;
      clearTimeout(timer);
    };
  }, [query]);

  return { keyword, setKeyword, found, isSearching };
}

function Screen() {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const { keyword, setKeyword, found, isSearching } = useTokenSearch(async (query) => {
    if (!wallet) return [];
    const riskLevel = getRiskLevelParams(Boolean(wallet.showAllTokenSwitch));
    return tokensApi.searchToken(wallet.chainType, query, network.chainId, riskLevel);
  });
  const own = useSelector((state: RootState) => selectAvailableAssetTokensByWallet(state, wallet?.id ?? ''));
  // The own tokens aren't handed to withOwnRecords; as a dependency they make the list be computed
  // again when the store changes, so they must stay in the array.
  const results = useMemo(
    // An added token changes at once.
    () =>
      own && wallet && found
        ? sortByRisk(withOwnRecords(found, wallet, network).filter((token) => !isMainToken(token)))
        : [],
    [own, found, wallet, network],
  );

  const renderContent = () => {
    if (isSearching) return <Loading style={styles.loading} />;
    if (results.length > 0) return <AssetTokenManageList data={results} mode={ListMode.search} />;
    // Also reached when the server answered with nothing but main tokens, since those were
    // filtered out.
    if (found) {
      const title = t('submit_to_us');
      return (
        <Placeholder
          type="NoResult"
          titles={[t('no_matching_result')]}
          linkTitle={title}
          onPress={() => toHelpCenter(title, SUBMIT_TOKEN_ARTICLE)}
        />
      );
    }
    const chain = isEthereum(wallet?.chainType) ? 'ETH' : wallet?.chainType;
    return (
      <Placeholder
        type="Default"
        titles={[
          t('velmora_support_all_$chain_tokens', { chain }),
          t('input_token_name_or_contract_address_to_search'),
        ]}
      />
    );
  };
  return (
    <View style={styles.page}>
      <AssetSearchNavBar
        mode={ListMode.search}
        placeholder={t('token_name_or_contract_address')}
        keyword={keyword}
        autoFocus
        handleInputChange={setKeyword}
        handleRightBtn={() => NavigationService.pop()}
      />
      {renderContent()}
    </View>
  );
}

/** Finds tokens of the wallet's chain by name or contract. */
export const AssetSearch = withScreenComponent(
  Object.assign(Screen, { displayName: 'AssetSearch', navigationOptions: { headerShown: false } }),
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  loading: { marginTop: 60 },
});
