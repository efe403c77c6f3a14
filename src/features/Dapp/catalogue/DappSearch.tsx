/*
 * Shows the search page: a field at the top and, below it, either results or suggestions. The hook
 * useDappSearch supplies the keyword, the results and the address; the page passes typing to its
 * `type`, and a confirmed, past or popular keyword to its `submit`. When the hook yields an
 * address, it gets a row of its own above the rest, and a touch there goes to `open`. The
 * suggestions are read from the store, and opening the page asks the backend for newer popular
 * ones.
 */
import { useEffect } from 'react';
import { Keyboard, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { is } from '@/base/is';
import { ellipsisUrl } from '@/base/url';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { api } from '@/services/api/api';
import { updateHotSearchKeywords } from '@/store/dapps/dappActions';
import { selectHotSearchKeywords, selectSearchHistory } from '@/store/dapps/dappSelectors';
import { Image, SearchInput } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { DappHotSearches } from './DappHotSearches';
import { DappSearchHistory } from './DappSearchHistory';
import { DappSearchResults } from './DappSearchResults';
import { readHotSearches } from './records';
import { useDappSearch } from './useDappSearch';

/** The last known ones stay when they can't be fetched. */
const updateHotSearches = () =>
  api.dapps.getHottestDappSearch().then(
    (answer) => updateHotSearchKeywords(readHotSearches(answer)),
    () => {},
  );

/**
 * The address is shortened for display only; the handler given by the page opens it in full.
 */
const AddressRow = ({ address, onPress }: { address: string; onPress: () => void }) => (
  <PlatformTouchable testID="openAddress" onPress={onPress} underlayColor={color.t9} style={styles.address}>
    <Image source={icon.dappIcon} style={styles.addressIcon} />
    <Text numberOfLines={1} style={styles.addressText}>
      {ellipsisUrl(address)}
    </Text>
    <Image source={icon.forward} style={size.iconMini} />
  </PlatformTouchable>
);

function DappSearchScreen({ keyword: firstKeyword = '' }: { keyword?: string }) {
  const { keyword, isSearching, results, address, type, submit, open } = useDappSearch(firstKeyword);
  const history = useSelector(selectSearchHistory);
  const hotSearches = useSelector(selectHotSearchKeywords);
  const { top } = useSafeAreaInsets();

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the page's opening submits by itself
  useEffect(() => {
    // The default keyword is an empty string and is skipped, so a plain opening submits nothing. A
    // given keyword is searched for at once, without a touch on the search key.
    if (firstKeyword) submit(firstKeyword);
    // Nothing waits for this: the page draws the stored keywords meanwhile, and the selector
    // brings the new ones once they are saved.
    void updateHotSearches();
  }, []);

  const leave = () => {
    // The field takes the focus on opening, so the keyboard is usually up and has to be put away
    // before the page goes.
    Keyboard.dismiss();
    NavigationService.back();
  };

  // Text in the field, submitted or not, replaces the suggestions with the results, and emptying
  // it brings them back. Confirming an empty field does nothing. Taps are "handled" so that the
  // first touch on a suggestion counts while the keyboard is open, instead of merely closing it.
  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <SearchInput
        autoFocus
        testID="dappKeyword"
        value={keyword}
        placeholder={t('input_dapp_name_or_url')}
        cancelText={t('cancel')}
        keyboardShouldPersist={false}
        onChangeText={type}
        onSearch={(text) => text && submit(text)}
        onCancel={leave}
        containerStyle={styles.bar}
        inputStyle={styles.field}
        iconSearchStyle={styles.magnifier}
        cancelTextStyle={styles.cancel}
      />
      {address && <AddressRow address={address} onPress={() => open(address)} />}
      {keyword ? (
        <DappSearchResults data={results} searching={isSearching} />
      ) : (
        <ScrollView keyboardShouldPersistTaps="handled" style={styles.suggestions}>
          {!is.iOS() && <DappHotSearches items={hotSearches} handleClick={submit} />}
          <DappSearchHistory historys={history} handleClick={submit} />
        </ScrollView>
      )}
    </View>
  );
}

// Without the navigator's header nothing else keeps the field clear of the status bar, hence the
// padding by the top inset in the page.
DappSearchScreen.navigationOptions = { headerShown: false };

/** Where the user looks for a DApp by name, or types the address of a page. */
export const DappSearch = withScreenComponent(DappSearchScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  bar: { height: 54, paddingLeft: 15, paddingRight: 5, paddingBottom: 0 },
  field: { height: 38, paddingLeft: 40, fontSize: 14 },
  magnifier: { marginTop: 4, marginLeft: 2 },
  cancel: { height: 38, paddingTop: 8 },
  suggestions: { flex: 1 },
  address: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  addressIcon: { width: 32, height: 32 },
  addressText: { flex: 1, marginHorizontal: 12, color: color.t2, fontSize: 15, lineHeight: 22 },
});
