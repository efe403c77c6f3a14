/*
 * Lists the articles of one category, grouped under the titles of its sections. The sections and
 * the articles come from two requests and are joined on the device. ZendeskPage adds the header
 * and a link made from the id and the title.
 */
import { ScrollView } from 'react-native';
import { LoadFailed } from '@/features/Common/LoadFailed';
import { color } from '@/ui/style';
import { getArticlesByCategoryId, getSectionsByCategoryId } from './helpCenterClient';
import { consZendeskURI, relativePathOfHelpCenter } from './helpCenterLinks';
import { ArticleRows, Container, RecommendPostsSkeleton } from './parts';
import { useAnswer } from './useAnswer';
import { ZendeskPage } from './ZendeskPage';

interface Props {
  /**
   * The home page passes a number, a link to the help centre a string.
   */
  id: number | string;
  /**
   * Used for the public link only; the page does not draw it.
   */
  title?: string;
}

async function loadSections(id: Props['id']) {
  const [{ sections }, { articles }] = await Promise.all([
    getSectionsByCategoryId(id),
    getArticlesByCategoryId(id),
  ]);
  // Each section receives the articles that name it in section_id, in the order of the answer, and
  // sections left with none are dropped. With sections 1 and 2 and articles for 2 alone, only
  // section 2 is shown.
  return sections
    .map((section) => ({
      ...section,
      articles: articles.filter((article) => article.section_id === section.id),
    }))
    .filter((section) => section.articles.length > 0);
}

function SectionsPage({ id }: Props) {
  // The loader is a new function at each render and cannot show whether the category has changed,
  // so the id goes along as a separate argument.
  const { answer: sections, hasFailed, retry } = useAnswer(() => loadSections(id), id);
  if (hasFailed) return <LoadFailed onRetry={retry} />;
  return (
    <ScrollView style={page}>
      {sections?.map((section) => (
        <Container key={section.id} title={section.name}>
          <ArticleRows articles={section.articles} />
        </Container>
      ))}
      {!sections && (
        <Container title="">
          <RecommendPostsSkeleton />
        </Container>
      )}
    </ScrollView>
  );
}
SectionsPage.displayName = 'Sections';

/** The articles of a category. */
export const Sections = ZendeskPage(SectionsPage, ({ id, title = '' }: Props) =>
  relativePathOfHelpCenter('categories', consZendeskURI(id, title)),
);

const page = { flex: 1, backgroundColor: color.t9 } as const;
