/*
 * Shows the home page of the help centre: a search field, recommended articles, the categories and
 * a floating button for the support chat. Both lists come from one load through useAnswer, so they
 * appear together or fail together. Skeletons hold their places until the answer is there, and
 * LoadFailed takes the place of both after a failure. Search and categories lead on to other
 * screens by name, and the wrapper at the end adds the public link.
 */
import { Pressable, ScrollView, Text, View } from 'react-native';
import { LoadFailed } from '@/features/Common/LoadFailed';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { getCategories, getFQAArticles } from './helpCenterClient';
import { getHelpCenterURLWithLocale } from './helpCenterLinks';
import { openSupportChat } from './openSupportChat';
import {
  ACCENT,
  ArticleRows,
  CategoriesSkeleton,
  Container,
  PostItem,
  RecommendPostsSkeleton,
  Search,
} from './parts';
import { useAnswer } from './useAnswer';
import { ZendeskPage } from './ZendeskPage';

/**
 * Both requests start at once. Promise.all rejects as soon as one of them fails, so half an answer
 * never reaches the page.
 */
async function loadHome() {
  const [{ articles }, { categories }] = await Promise.all([getFQAArticles(), getCategories()]);
  // Categories with an empty or missing description are left out: of three described as 'Fees', ''
  // and 'Safety', the first and the third remain.
  return { articles, categories: categories.filter(({ description }) => description) };
}

function HelpCenterPage() {
  // Unlike the loader in Sections, loadHome depends on no props, so no key goes with it.
  const { answer, hasFailed, retry } = useAnswer(loadHome);
  // The defaults cover the time before the first answer. Below, the choice between skeleton and
  // rows tests answer itself and not the length of a list, so an answer with no entries ends the
  // skeleton too.
  const { articles = [], categories = [] } = answer ?? {};
  return (
    <View style={styles.page}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
        <View style={styles.header}>
          <Text style={styles.greeting}>{t('what_can_I_do_for_u')}</Text>
          <View style={styles.search}>
            <Search onSearchFocus={() => NavigationService.navigate({ screen: 'SearchPanel' })} />
          </View>
        </View>
        {hasFailed ? (
          <LoadFailed onRetry={retry} />
        ) : (
          <>
            <Container title={t('faq')}>
              {answer ? <ArticleRows articles={articles} /> : <RecommendPostsSkeleton />}
            </Container>
            <Container title={t('questions_category')}>
              {answer ? (
                categories.map(({ id, name, description }) => (
                  <PostItem
                    key={id}
                    title={name}
                    description={description}
                    onPress={() =>
                      NavigationService.navigate({ screen: 'Sections', passProps: { id, title: name } })
                    }
                  />
                ))
              ) : (
                <CategoriesSkeleton />
              )}
            </Container>
          </>
        )}
      </ScrollView>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('feedback')}
        testID="supportChat"
        onPress={openSupportChat}
        style={({ pressed }) => [styles.chat, pressed && styles.pressed]}
      >
        <Image source={icon.feedback} style={styles.chatIcon} />
      </Pressable>
    </View>
  );
}
// Has to come before the call of ZendeskPage, which copies the name to its wrapper at that moment.
HelpCenterPage.displayName = 'HelpCenter';

/** The home page of the help centre. */
export const HelpCenter = ZendeskPage(HelpCenterPage, getHelpCenterURLWithLocale);

/**
 * The chat button reaches 30 + 52 = 82 up from the bottom, so the content's paddingBottom of 90
 * lets the last row scroll clear of it. A change of the button's size or place needs a change
 * there too. The radius of 26 is half of 52 and makes the button round.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { flexGrow: 1, paddingBottom: 90 },
  header: { marginBottom: 12, padding: 20, backgroundColor: ACCENT },
  greeting: { marginBottom: 16, color: color.white, fontSize: 20, lineHeight: 28, fontWeight: '500' },
  search: { flexDirection: 'row' },
  chat: {
    position: 'absolute',
    right: 20,
    bottom: 30,
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: ACCENT,
  },
  pressed: { opacity: 0.7 },
  chatIcon: { width: 52, height: 52 },
});
