import { useState } from 'react';
import { Platform, Pressable, ScrollView, Text, View } from 'react-native';
import { dateLib } from '@/base/date';
import { doNothing } from '@/base/errorReporter';
import { type TextKey, t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { WebView } from '@/platform/webView';
import { toPostView } from '@/services/support/pages';
import { Image, type ImageSource } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { parseAutoFitHtmlContent, readHeight, TELL_HEIGHT } from './articlePage';
import {
  type Article as ArticleRecord,
  getRelatedArticlesByTitle,
  voteArticleDown,
  voteArticleUp,
} from './helpCenterClient';
import {
  consZendeskURI,
  extractElementFromURL,
  relativePathOfHelpCenter,
  TYPE_PATTERN,
} from './helpCenterLinks';
import { ArticleRows, Container, SectionSkeleton } from './parts';
import { useAnswer } from './useAnswer';
import { ZendeskPage } from './ZendeskPage';

const RELATED = 6;
const ROOM_BELOW = 20;

function openLink(url: string): void {
  if (url.startsWith('mailto')) {
    openUrl(url).catch(doNothing);
    return;
  }
  const link = extractElementFromURL(url);
  if (!link) {
    toPostView(url, '');
    return;
  }
  const { type, id, title } = link;
  NavigationService.navigate({
    screen: 'HelpCenterDispatcher',
    passProps: { type: TYPE_PATTERN[type], id, title },
  });
}

/** The page shows its article, and the frames within it, and nothing else. */
function mayLoad({ url, isTopFrame }: { url: string; isTopFrame?: boolean }): boolean {
  if (url === 'about:blank') return Platform.OS === 'ios';
  if (isTopFrame === false) return true;
  openLink(url);
  return false;
}

function ArticleBody({ body }: { body: string }) {
  const [height, setHeight] = useState<number>();
  return (
    <View>
      {height === undefined && (
        <View>
          <SectionSkeleton />
          <SectionSkeleton />
        </View>
      )}
      <View style={{ height: height ?? 1 }}>
        <WebView
          testID="articleBody"
          source={{ html: parseAutoFitHtmlContent(body) }}
          originWhitelist={['*']}
          mixedContentMode="compatibility"
          allowsInlineMediaPlayback
          scalesPageToFit
          scrollEnabled={false}
          bounces={false}
          injectedJavaScript={TELL_HEIGHT}
          onMessage={({ nativeEvent }) => {
            const told = readHeight(nativeEvent.data);
            if (told) setHeight(told + ROOM_BELOW);
          }}
          onError={doNothing}
          onShouldStartLoadWithRequest={mayLoad}
        />
      </View>
    </View>
  );
}

function AppraiseButtonGroup({ id }: { id: number }) {
  const [pressed, setPressed] = useState<string>();
  const buttons: { text: TextKey; normal: ImageSource; active: ImageSource; vote: typeof voteArticleUp }[] = [
    { text: 'useful', normal: icon.smile, active: icon.smileActivated, vote: voteArticleUp },
    { text: 'useless', normal: icon.frown, active: icon.frownActivated, vote: voteArticleDown },
  ];
  return (
    <View style={styles.votes}>
      {buttons.map(({ text, normal, active, vote }, index) => (
        <Pressable
          key={text}
          accessibilityRole="button"
          aria-selected={pressed === text}
          testID={text}
          onPress={() => {
            setPressed(text);
            vote(id).catch(doNothing);
          }}
          style={[styles.vote, index > 0 && styles.divider]}
        >
          <Image source={pressed === text ? active : normal} style={styles.face} />
          <Text style={[styles.voteText, pressed === text && styles.activeText]}>{t(text)}</Text>
        </Pressable>
      ))}
    </View>
  );
}

interface Props {
  article: ArticleRecord;
}

function ArticlePage({ article }: Props) {
  const { id, name, body, updated_at: updatedAt } = article;
  const { answer } = useAnswer(() => getRelatedArticlesByTitle(name, RELATED), id);
  const related = answer?.results.slice(1) ?? [];
  return (
    <ScrollView style={styles.page}>
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.title}>
          {name}
        </Text>
        <Text style={styles.date}>{`${t('last_update_at')} ${dateLib(updatedAt).format('YYYY-MM-DD')}`}</Text>
      </View>
      <ArticleBody key={id} body={body ?? ''} />
      <AppraiseButtonGroup key={`votes ${id}`} id={id} />
      <Container title={t('related_articles')}>
        <ArticleRows push articles={related} />
      </Container>
    </ScrollView>
  );
}
ArticlePage.displayName = 'Article';

/** An article with its votes and the articles like it. */
export const Article = ZendeskPage(ArticlePage, ({ article }: Props) =>
  relativePathOfHelpCenter('articles', consZendeskURI(article.id, article.name)),
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  head: { padding: 20 },
  title: { color: color.t2, fontSize: 22, lineHeight: 30, fontWeight: '500' },
  date: { marginTop: 8, color: color.t4, fontSize: 12, lineHeight: 18 },
  votes: {
    flexDirection: 'row',
    marginHorizontal: 20,
    marginVertical: 24,
    borderWidth: size.pixel,
    borderColor: color.t7,
    borderRadius: 8,
  },
  vote: { flex: 1, height: 48, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  divider: { borderLeftWidth: size.pixel, borderLeftColor: color.t7 },
  face: { width: 20, height: 20, marginRight: 8 },
  voteText: { color: color.t2, fontSize: 14 },
  activeText: { color: '#098DE6' },
});
