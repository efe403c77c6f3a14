/*
 * Offers hot questions as chips and question categories as rows that unfold into their sections; a
 * tap on a chip or a section opens the support chat. The data takes a way round through the store:
 * useQuestions fetches both lists and dispatches them, and the screen reads them back through
 * selectors that sort by rank. Lists already in the store can therefore be drawn at once while
 * newer ones load.
 */
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { doNothing } from '@/base/errorReporter';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { api } from '@/services/api/api';
import type { HotQuestion, QuestionCategory } from '@/services/api/helpCenter';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { Image } from '@/ui';
import { usePage } from '@/ui/navigation/usePage';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { openSupportChat } from './openSupportChat';

/**
 * Carries the list in the order the server gave. Sorting is left to the selectors, so the store
 * need not be in order.
 */
export const updateCategoryList = (payload: QuestionCategory[]) => ({ type: 'UPDATE_CATEGORYLIST', payload });
export const updateHotQuestionList = (payload: HotQuestion[]) => ({
  type: 'UPDATE_HOTQUESTIONLIST',
  payload,
});

/** Highest first; equals keep their order. */
export const sortByRank = <Item extends { rank: number }>(list: readonly Item[] = []): Item[] =>
  [...list].sort((a, b) => b.rank - a.rank);

/**
 * sortByRank copies the list first, because sort works in place and would otherwise reorder the
 * store's own array. Ranks 1, 5 and 3 come out as 5, 3, 1, and an undefined list gives an empty
 * one, so the screen can map over the result without a check.
 */
const selectCategoryList = newSelector(
  ({ helpCenter }: RootState) => helpCenter.categoryList as QuestionCategory[],
  sortByRank,
);
/**
 * The cast gives the items their type, from which sortByRank knows that they have a rank.
 */
const selectHotQuestionList = newSelector(
  ({ helpCenter }: RootState) => helpCenter.hotQuestionList as HotQuestion[],
  sortByRank,
);

/** Loads both lists; after a failure those of an earlier visit stay. */
function useQuestions() {
  const page = usePage();
  // Runs after the first render, and again only if usePage returns a different object.
  useEffect(() => {
    const load = async () => {
      const { getHotQuestionList, getQuestionTypes } = api.helpCenter;
      // Both requests run side by side, and the dispatches below are reached only when both have
      // succeeded. If one fails, neither list is replaced, so the store does not mix a new list
      // with one whose reload failed.
      const [questions, categories] = await Promise.all([getHotQuestionList(), getQuestionTypes()]);
      dispatch(updateHotQuestionList(questions));
      dispatch(updateCategoryList(categories));
    };
    // The text and the function go to page.during together, which is handed load itself and not a
    // promise already under way. A rejection ends in doNothing, so no message is shown from here.
    page.during(t('loading'), load).catch(doNothing);
  }, [page]);
}

/**
 * Each row keeps its own open state, so several categories can be unfolded at once. The rows are
 * keyed by rawId, so a reload that brings the same rawId leaves an open row open.
 */
function Category({ name, sections }: QuestionCategory) {
  // Sections are rendered only while this is true; a closed category has no hidden rows in the
  // tree.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View>
      <PlatformTouchable
        testID="questionCategory"
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        style={styles.row}
      >
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Image source={isOpen ? icon.shevronUp : icon.shevronDown} style={styles.arrow} />
      </PlatformTouchable>
      {isOpen &&
        sections.map((section) => (
          <PlatformTouchable
            key={section.rawId}
            testID="questionSection"
            onPress={openSupportChat}
            style={[styles.row, styles.section]}
          >
            <Text numberOfLines={1} style={styles.sectionName}>
              {section.name}
            </Text>
          </PlatformTouchable>
        ))}
    </View>
  );
}

function SelectQuestionScreen() {
  // Returns nothing: the results reach the screen through the two selectors below, which render it
  // again when the store changes.
  useQuestions();
  // An empty list leaves the heading in place with no chips under it.
  const questions = useSelector(selectHotQuestionList);
  const categories = useSelector(selectCategoryList);
  return (
    <ScrollView style={styles.page}>
      <View style={styles.block}>
        <Text style={styles.heading}>{t('hot_questions')}</Text>
        <View style={styles.chips}>
          {questions.map(({ id, title }) => (
            <Pressable
              key={id}
              accessibilityRole="button"
              testID="hotQuestion"
              onPress={openSupportChat}
              style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
            >
              <Text style={styles.chipText}>{title}</Text>
            </Pressable>
          ))}
        </View>
      </View>
      <View style={styles.block}>
        <Text style={styles.heading}>{t('category')}</Text>
        {categories.map((category) => (
          <Category key={category.rawId} {...category} />
        ))}
      </View>
    </ScrollView>
  );
}

SelectQuestionScreen.displayName = 'SelectQuestion';
SelectQuestionScreen.navigationOptions = () => ({ title: t('select_question_type') });

/** Frequent questions and their categories, each of which leads to the support chat. */
export const SelectQuestion = withScreenComponent(SelectQuestionScreen);

/**
 * A section row combines row and section. There paddingLeft wins over paddingHorizontal on its one
 * side, so section names begin at 32, which is 16 further in than the category names, while the
 * right side keeps its 16.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  block: { marginBottom: 15, backgroundColor: color.white },
  heading: { padding: 16, color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
  chips: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: 16, paddingBottom: 8 },
  chip: {
    marginRight: 8,
    marginBottom: 8,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderWidth: 1,
    borderColor: color.main,
    borderRadius: 16,
  },
  pressed: { opacity: 0.5 },
  chipText: { color: color.main, fontSize: 12, lineHeight: 17 },
  row: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
  },
  section: { paddingLeft: 32, backgroundColor: color.t10 },
  name: { flex: 1, color: color.t2, fontSize: 15 },
  sectionName: { flex: 1, color: color.t4, fontSize: 14 },
  arrow: { width: 16, height: 16 },
});
