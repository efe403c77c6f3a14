/*
 * Searches the help articles and lists what is found, 25 at a time. useSearch holds the results
 * and guards them against late answers, and the screen draws them as a list, as a placeholder if
 * nothing was found, or not at all while there is no answer. Submitting a query empties the list
 * and starts at page 1, while seeMore appends the next page to the articles shown.
 */
import { useRef, useState } from 'react';
import { FlatList, Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Placeholder } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { type Article, getRelatedArticlesByTitle } from './helpCenterClient';
import { openSupportChat } from './openSupportChat';
import { ACCENT, PostItem, Search } from './parts';

/**
 * Has to be the same for all pages of a query, because the server counts its pages in steps of
 * this size.
 */
const PAGE = 25;

/**
 * count is the server's total for the query, not the length of articles, and page is the last one
 * loaded.
 */
interface Results {
  query: string;
  articles: Article[];
  count: number;
  page: number;
}

/**
 * Takes out tags and line breaks and puts nothing in their place: '<p>Pay <b>fees</b></p>' becomes
 * 'Pay fees'. Entities such as &amp; stay as they are.
 */
export const trimHTMLTag = (text: string): string => text.replace(/<\/?[^>]+>|\n/g, '');

/** The results of the newest query, page by page. */
function useSearch() {
  // Undefined stands for no answer yet, which shows nothing. An empty articles array is an answer
  // and shows the placeholder.
  const [results, setResults] = useState<Results>();
  // Both are refs because they must be read at their current value after an await, where state
  // would still have the value of the render that started the call.
  const run = useRef(0);
  const isLoadingMore = useRef(false);

  const load = async (query: string, page: number, shown: Article[]) => {
    // Each request takes the next number, and only the holder of the newest may write. If 'fee' is
    // request 1 and 'gas' becomes request 2 before the first answer is in, the late answer for
    // 'fee' finds 1 against 2 and is dropped.
    run.current += 1;
    const number = run.current;
    try {
      const answer = await getRelatedArticlesByTitle(query, PAGE, page);
      if (number !== run.current) return;
      setResults({ query, page, articles: [...shown, ...answer.results], count: answer.count });
    } catch {
      // What is shown stays, and the user may ask again.
    }
  };

  const search = (query: string) => {
    // An older seeMore may still be waiting. Its answer will be dropped by number, so it need not
    // hold up paging in the new results.
    isLoadingMore.current = false;
    setResults(undefined);
    void load(query, 1, []);
  };

  // A second press during a load is ignored, so no page is appended twice. load catches its own
  // errors, so the flag is released after a failure as well, and as page has not moved, the next
  // press asks for the same page again.
  const seeMore = async () => {
    if (!results || isLoadingMore.current) return;
    isLoadingMore.current = true;
    await load(results.query, results.page + 1, results.articles);
    isLoadingMore.current = false;
  };
  return { results, search, seeMore };
}

const Found = ({ query, count }: Results) => (
  <Text style={styles.hint}>
    {t('search_to')}
    <Text style={styles.accent}>{query}</Text>
    {t('related_information')}
    <Text style={styles.accent}>{count}</Text>
    {t('item')}
  </Text>
);

function SearchPanelScreen() {
  const { results, search, seeMore } = useSearch();
  // With a count of 60, the list grows from 25 to 50 to 60 articles, and the button goes when 60 <
  // 60 is false.
  const hasMore = results && results.articles.length < results.count;
  return (
    <View style={styles.page}>
      <View style={styles.band}>
        <Search autoFocus onSearchSubmit={search} />
        <Pressable
          accessibilityRole="button"
          testID="cancelSearch"
          hitSlop={10}
          onPress={() => NavigationService.pop()}
        >
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </Pressable>
      </View>
      {results && results.articles.length > 0 && (
        <FlatList
          data={results.articles}
          keyExtractor={({ id }) => String(id)}
          keyboardShouldPersistTaps="handled"
          ListHeaderComponent={<Found {...results} />}
          renderItem={({ item }) => (
            <PostItem
              title={item.title ?? item.name}
              description={trimHTMLTag(item.body ?? '')}
              lines={2}
              onPress={() => NavigationService.push({ screen: 'Article', passProps: { article: item } })}
            />
          )}
          ListFooterComponent={
            hasMore ? (
              <Pressable accessibilityRole="button" testID="seeMore" onPress={seeMore} style={styles.more}>
                <Text style={styles.moreText}>{t('see_more')}</Text>
              </Pressable>
            ) : null
          }
        />
      )}
      {results?.articles.length === 0 && (
        <Placeholder
          type="NoResult"
          titles={[t('unable_find_related_articles')]}
          linkTitle={t('feedback')}
          onPress={openSupportChat}
        />
      )}
    </View>
  );
}

SearchPanelScreen.displayName = 'SearchPanel';
SearchPanelScreen.navigationOptions = () => ({ title: t('help_and_feedback') });

export const SearchPanel = withScreenComponent(SearchPanelScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  band: { flexDirection: 'row', alignItems: 'center', padding: 12, backgroundColor: ACCENT },
  cancel: { marginLeft: 12, color: color.white, fontSize: 15 },
  hint: { padding: 20, color: color.t4, fontSize: 13, lineHeight: 20 },
  accent: { color: ACCENT },
  more: { padding: 16, alignItems: 'center' },
  moreText: { color: color.main, fontSize: 14 },
});
