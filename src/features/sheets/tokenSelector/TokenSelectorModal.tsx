/*
 * Shows a searchable list of tokens and reports the one pressed. The caller's parameters travel
 * through the route to `TokenSelector`, which can also be rendered directly with the same props.
 * Typing narrows the list without changing its order, and a press goes through a stable handler to
 * `choose`, which by default closes the sheet before it answers. Leaving without a choice calls
 * nothing.
 */
import { useMemo, useRef, useState } from 'react';
import { FlatList, Text, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import type { AssetTokenRecord } from '@/store/models/types';
import { Placeholder, SearchInput } from '@/ui';
import { GestureHeader } from '@/ui/modal/Layout';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal, withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet } from '@/ui/style';
import { ROW_HEIGHT, TokenRow } from './TokenRow';

export interface TokenSelectorParams {
  /** In the order shown. */
  tokens: AssetTokenRecord[];
  /** The fiat currency's. */
  currencySymbol?: string;
  /**
   * With `autoClose` it is called at most once, after the pop; without it, at each press.
   */
  onSelected: (token: AssetTokenRecord) => void;
  /**
   * A translation key, unlike `subTitle`.
   */
  title?: TextKey;
  /** Shown as it is. */
  subTitle?: string;
  subTitleColor?: string;
  /** False leaves the closing to the caller. */
  autoClose?: boolean;
}

/**
 * Lets the list jump to a row without measuring those before it: row 3 starts at 3 × `ROW_HEIGHT`.
 * This holds only while the rows have one height and nothing stands above or between them.
 */
const placeRow = (_: unknown, index: number) => ({ index, length: ROW_HEIGHT, offset: index * ROW_HEIGHT });

/**
 * One shared array, since a new `[]` as the default would be another dependency at each render and
 * make `useMemo` filter again.
 */
const NO_TOKENS: AssetTokenRecord[] = [];

function filterTokens(tokens: AssetTokenRecord[], search: string): AssetTokenRecord[] {
  const wanted = search.trim().toLowerCase();
  // A search of spaces alone counts as none and returns the caller's own array. Otherwise " eth "
  // becomes "eth" and finds both WETH and ETH, while a token without a symbol drops out.
  if (!wanted) return tokens;
  return tokens.filter(({ symbol }) => symbol?.toLowerCase().includes(wanted));
}

export function TokenSelector({
  tokens = NO_TOKENS,
  currencySymbol,
  onSelected,
  title = 'select_assets_kind',
  subTitle,
  subTitleColor,
  autoClose = true,
}: TokenSelectorParams) {
  const [search, setSearch] = useState('');
  const shown = useMemo(() => filterTokens(tokens, search), [tokens, search]);
  const bottomInset = useBottomInset();

  const list = useRef<FlatList>(null);
  const handleSearch = (text: string) => {
    setSearch(text);
    // Fewer rows may remain than were scrolled past, so the list returns to its top. The ref is
    // null while the placeholder stands in for the list.
    list.current?.scrollToOffset({ offset: 0, animated: false });
  };

  // A ref rather than state, because a second press can come before the next render and must
  // already see it.
  const isClosing = useRef(false);
  const choose = (token: AssetTokenRecord) => {
    if (isClosing.current) return;
    if (autoClose) {
      isClosing.current = true;
      NavigationService.pop();
    }
    onSelected(token);
  };
  // `press` keeps its identity for the sheet's whole life, so typing doesn't redraw the memoized
  // rows, yet it calls the `choose` of the last render with the current `onSelected`.
  const latest = useRef(choose);
  latest.current = choose;
  const press = useRef((token: AssetTokenRecord) => latest.current(token)).current;

  return (
    <View style={styles.sheet}>
      <GestureHeader gestureHeaderStyle={styles.white} />
      <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
        {t(title)}
      </Text>
      {subTitle ? (
        <Text numberOfLines={1} style={[styles.subTitle, { color: subTitleColor }]}>
          {subTitle}
        </Text>
      ) : null}
      <SearchInput
        placeholder={t('search_token')}
        cancelText=""
        value={search}
        onChangeText={handleSearch}
        containerStyle={styles.search}
      />
      {shown.length > 0 ? (
        <FlatList
          ref={list}
          data={shown}
          getItemLayout={placeRow}
          initialNumToRender={12}
          windowSize={7}
          keyExtractor={({ id, address }) => id ?? address}
          renderItem={({ item }) => <TokenRow token={item} currencySymbol={currencySymbol} onPress={press} />}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode="on-drag"
          contentContainerStyle={{ paddingBottom: bottomInset }}
        />
      ) : (
        <Placeholder type="NoResult" titles={[t('no_matching_result')]} />
      )}
    </View>
  );
}

/**
 * Props given to the sheet itself come last and win over route parameters of the same name.
 */
const Content = ({ route, ...props }: { route: { params: TokenSelectorParams } }) => (
  <TokenSelector {...route.params} {...props} />
);

/** Lets the user pick one token of a list. */
export const TokenSelectorModal = withModal(Content, { disableGestureOffsetInFullScreen: true });

export const showTokenSelector = (params: TokenSelectorParams): void =>
  NavigationService.navigate(withModalName('TokenSelectorModal', params));

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.white },
  white: { backgroundColor: color.white },
  title: {
    flexShrink: 0,
    fontSize: 17,
    lineHeight: 25,
    fontWeight: '500',
    textAlign: 'center',
    color: color.t2,
  },
  subTitle: { flexShrink: 0, fontSize: 12, lineHeight: 17, textAlign: 'center' },
  search: { height: 50, paddingLeft: 15, paddingRight: 15, paddingTop: 8, paddingBottom: 8 },
});
