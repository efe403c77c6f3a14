/*
 * Supplies the building blocks of the help pages: a search box, rows that can be pressed, a titled
 * block and placeholders for content that is still loading. The search box keeps its own text and
 * reports on focus and submit, while the rows and the titled block draw what they are given.
 * ArticleRows turns articles into PostItem rows and does its own navigation, whereas PostItem
 * leaves that to its caller.
 */
import { type ReactNode, type Ref, useState } from 'react';
import { Pressable, Text, type TextInput, View } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { Skeleton } from '@/features/Common/Skeleton';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { TextField } from '@/ui/form/TextField';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { RouteTarget } from '@/ui/navigation/navTarget';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { Article } from './helpCenterClient';

export const ACCENT = '#468BDF';

interface SearchProps {
  ref?: Ref<TextInput>;
  autoFocus?: boolean;
  /**
   * Receives the text just as typed, blanks or an empty string included, since nothing is trimmed
   * or checked before the call.
   */
  onSearchSubmit?: (text: string) => void;
  onSearchFocus?: () => void;
}

/**
 * The text lives in this component, so a parent learns of it on submit and not while it changes.
 * The clear button, drawn only while there is text, empties the field without calling
 * onSearchSubmit. The ref goes through to the text field, which lets a parent reach the input
 * itself.
 */
export function Search({ ref, autoFocus, onSearchSubmit, onSearchFocus }: SearchProps) {
  const [text, setText] = useState('');
  return (
    <View style={styles.search}>
      <Image source={icon.helpCenterSearchIcon} style={styles.searchIcon} />
      <TextField
        ref={ref}
        autoFocus={autoFocus}
        placeholder={t('search_content')}
        testID="searchHelp"
        returnKeyType="search"
        value={text}
        onChangeText={setText}
        onFocus={onSearchFocus}
        onSubmitEditing={() => onSearchSubmit?.(text)}
        style={styles.searchInput}
      />
      {text ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('clear_all_search')}
          hitSlop={10}
          onPress={() => setText('')}
        >
          <Image source={icon.searchClose} style={styles.searchIcon} />
        </Pressable>
      ) : null}
    </View>
  );
}

interface PostProps {
  title: string;
  /**
   * Undefined and empty differ: without a description the title is cut to one line, while an empty
   * string lets the title wrap and still draws no second text.
   */
  description?: string;
  /** The lines that the description may take. */
  lines?: number;
  onPress: () => void;
}

/** A row that leads to an article or a category. */
export const PostItem = ({ title, description, lines, onPress }: PostProps) => (
  <PlatformTouchable testID="post" onPress={onPress} style={styles.post}>
    <View style={styles.texts}>
      <Text numberOfLines={description === undefined ? 1 : undefined} style={styles.title}>
        {title}
      </Text>
      {description ? (
        <Text numberOfLines={lines} style={styles.description}>
          {description}
        </Text>
      ) : null}
    </View>
    <Image source={icon.rightArrow} style={styles.arrow} />
  </PlatformTouchable>
);

/** Articles by their names. */
export const ArticleRows = ({ articles, push }: { articles: Article[]; push?: boolean }) =>
  articles.map((article) => (
    <PostItem
      key={article.id}
      title={article.name}
      onPress={() => {
        // The whole article goes along as a param, not just its id. In stack navigation a push
        // puts a further Article on top of an open one, whereas navigate may settle on the one
        // already there, so a list shown inside an article needs push.
        const target: RouteTarget = { screen: 'Article', passProps: { article } };
        if (push) NavigationService.push(target);
        else NavigationService.navigate(target);
      }}
    />
  ));

/**
 * The children follow the heading without side padding, so they have to bring their own, as
 * PostItem does with its 20.
 */
export const Container = ({ title, children }: { title: string; children: ReactNode }) => (
  <View style={styles.container}>
    <Text accessibilityRole="header" style={styles.heading}>
      {title}
    </Text>
    {children}
  </View>
);

/**
 * Calls render with 0 up to count - 1, so a count of 3 gives the indexes 0, 1 and 2. They can
 * serve as keys because the placeholders never change places.
 */
const repeat = (count: number, render: (index: number) => ReactNode) =>
  Array.from({ length: count }, (_, index) => render(index));

export const SectionSkeleton = () => (
  <View style={styles.placeholder}>
    {repeat(3, (index) => (
      <Skeleton key={index} width="100%" height={25} style={styles.bar} />
    ))}
    <Skeleton width="30%" height={25} />
  </View>
);

export const RecommendPostsSkeleton = () => (
  <View style={styles.placeholder}>
    {repeat(5, (index) => (
      <Skeleton key={index} width={300} height={25} style={styles.bar} />
    ))}
  </View>
);

/**
 * Each pair takes 64 in height: a bar of 20, a gap of 12, a bar of 20 and again 12 below the pair.
 * Seven pairs and the bottom padding of 16 make 464.
 */
export const CategoriesSkeleton = () => (
  <View style={styles.placeholder}>
    {repeat(7, (index) => (
      <View key={index} style={styles.bar}>
        <Skeleton width={80} height={20} style={styles.bar} />
        <Skeleton width={160} height={20} />
      </View>
    ))}
  </View>
);

/**
 * A minWidth of 0 lets the input and the text column shrink below the width of their content, so
 * that long text gives way to the icon beside it. The search box is 40 high with a radius of 20,
 * which makes its ends half circles.
 */
const styles = StyleSheet.create({
  search: {
    flex: 1,
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 12,
    borderRadius: 20,
    backgroundColor: color.white,
  },
  searchIcon: { width: 18, height: 18 },
  searchInput: {
    flex: 1,
    minWidth: 0,
    height: 40,
    marginHorizontal: 8,
    padding: 0,
    color: color.t2,
    fontSize: 14,
  },
  post: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
  },
  texts: { flex: 1, minWidth: 0 },
  title: { color: color.t2, fontSize: 15, lineHeight: 22 },
  description: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 18 },
  arrow: { width: 16, height: 16, marginLeft: 12 },
  container: { marginBottom: 12, backgroundColor: color.white },
  heading: {
    paddingHorizontal: 20,
    paddingTop: 16,
    paddingBottom: 10,
    color: color.t2,
    fontSize: 16,
    lineHeight: 22,
    fontWeight: '500',
  },
  placeholder: { paddingHorizontal: 20, paddingBottom: 16 },
  bar: { marginBottom: 12 },
});
