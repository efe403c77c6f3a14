/*
 * Draws the pieces of the token sheet: rows with balance and worth, a strip of suggestions, the
 * heading with the order switch, and chips of earlier searches. None of them holds state or sorts
 * or filters anything; lists arrive ready in the order to be shown, and presses go back through
 * callbacks. The suggestions and the searches vanish with their headings when their list is empty.
 * Only the row reads the store, for the currency sign.
 */
import { memo } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { formatSmartAmount, toDisplayText } from '@/base/format/numbers';
import { t } from '@/i18n/translate';
import type { SuggestedToken } from '@/services/exchange/types';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { Image, List } from '@/ui';
import { formatLogo } from '@/ui/icon/logos';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { OfferedToken } from './useOfferedTokens';

// What the sheet for the choice of a token is made of.

interface RowProps {
  /**
   * Comes with its balance and worth worked out; the row only formats them.
   */
  token: OfferedToken;
  onPress: (token: OfferedToken) => void;
}

/**
 * `memo` spares a long list from drawing again, but only if the parent passes the same token
 * objects and the same `onPress`. A change of currency still reaches each row through the
 * selector.
 */
export const TokenRow = memo(function TokenRow({ token, onPress }: RowProps) {
  const currency = useSelector(selectCurrencyWithUnit);
  return (
    <List.Item
      testID={`token-${token.symbol}`}
      thumb={formatLogo(token.logo)}
      thumbStyle={styles.logo}
      title={token.symbol}
      hasArrow={false}
      onPress={() => onPress(token)}
      style={styles.row}
      extraAfter={
        <View>
          <Text style={styles.balance}>{formatSmartAmount(token.balance)}</Text>
          <Text style={styles.worth}>{`${currency.symbol} ${toDisplayText(token.tokenValue, 2)}`}</Text>
        </View>
      }
    />
  );
});

interface SuggestionsProps {
  /**
   * Symbols serve as React keys here, so no two suggestions may share one.
   */
  tokens: SuggestedToken[];
  onPress: (token: SuggestedToken) => void;
}

/**
 * `keyboardShouldPersistTaps` matters while the search field has the focus: with "handled", a tap
 * on a suggestion counts as a press at once, where the default would spend it on closing the
 * keyboard.
 */
export function Suggestions({ tokens, onPress }: SuggestionsProps) {
  if (tokens.length === 0) return null;
  return (
    <>
      <Text style={styles.heading}>{t('recommend')}</Text>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.suggestions}
      >
        {tokens.map((token) => (
          <Pressable
            key={token.symbol}
            accessibilityRole="button"
            testID={`suggested-${token.symbol}`}
            onPress={() => onPress(token)}
            style={styles.suggestion}
          >
            <Image source={formatLogo(token.logo)} style={styles.logo} />
            <Text numberOfLines={1} style={styles.suggestionSymbol}>
              {token.symbol}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </>
  );
}

interface OrderProps {
  /**
   * The label names the order in force, not the one that a press would bring: true reads
   * `recent_trade`, false `token_value`.
   */
  sortByRecentTrade: boolean;
  onSwitch: () => void;
}

/** Heads the list, and tells and changes its order. */
export const ListOrder = ({ sortByRecentTrade, onSwitch }: OrderProps) => (
  <View style={styles.listHeader}>
    <Text style={styles.heading}>{t('all_tokens')}</Text>
    <Pressable
      accessibilityRole="button"
      testID="tokenOrder"
      hitSlop={8}
      onPress={onSwitch}
      style={styles.order}
    >
      <Text numberOfLines={1} style={styles.orderText}>
        {t(sortByRecentTrade ? 'recent_trade' : 'token_value')}
      </Text>
      <Image source={icon.sort} style={styles.orderIcon} />
    </Pressable>
  </View>
);

interface RecentSearchesProps {
  /**
   * Must be free of duplicates, as each symbol is the key of its chip; `rememberSearch` sees to
   * that by writing the list from a set.
   */
  symbols: string[];
  onPress: (symbol: string) => void;
}

/**
 * A press hands over just the symbol, since only that is stored; finding the token for it is up to
 * the parent.
 */
export function RecentSearches({ symbols, onPress }: RecentSearchesProps) {
  if (symbols.length === 0) return null;
  return (
    <>
      <Text style={styles.heading}>{t('recent_search')}</Text>
      <View style={styles.chips}>
        {symbols.map((symbol) => (
          <Pressable
            key={symbol}
            accessibilityRole="button"
            testID={`search-${symbol}`}
            onPress={() => onPress(symbol)}
            style={styles.chip}
          >
            <Text style={styles.chipText}>{symbol}</Text>
          </Pressable>
        ))}
      </View>
    </>
  );
}

/**
 * `heading` serves three of the parts and `logo` both rows and suggestions, so a change to either
 * shows in several places. The radius of 17 is half of 34, which makes the logo round.
 */
const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, paddingVertical: 11 },
  logo: { width: 34, height: 34, borderRadius: 17 },
  balance: { color: color.t2, fontSize: 15, lineHeight: 21, textAlign: 'right' },
  worth: { color: color.t4, fontSize: 12, lineHeight: 17, textAlign: 'right' },
  heading: {
    flexShrink: 1,
    paddingHorizontal: 16,
    paddingTop: 14,
    paddingBottom: 8,
    color: color.t4,
    fontSize: 13,
    lineHeight: 18,
  },
  suggestions: { paddingHorizontal: 8 },
  suggestion: { width: 68, alignItems: 'center', paddingVertical: 4 },
  suggestionSymbol: { marginTop: 4, color: color.t2, fontSize: 12, lineHeight: 17 },
  listHeader: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  order: { flexDirection: 'row', alignItems: 'center', paddingRight: 16, paddingTop: 6 },
  orderText: { color: color.t4, fontSize: 13, lineHeight: 18 },
  orderIcon: { width: 14, height: 14, marginLeft: 4 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 16, paddingBottom: 8 },
  chip: { paddingHorizontal: 12, paddingVertical: 6, borderRadius: 14, backgroundColor: color.t9 },
  chipText: { color: color.t2, fontSize: 13, lineHeight: 17 },
});
