/*
 * Shows categories of DApps as carousels, each a header above pages of three rows. A list is first
 * cut into pages, and a category without pages draws nothing. The link in the header opens the
 * full list on its own screen. The recommended DApps hand their list over to that screen, while
 * the categories of a chain pass only their id and chain, by which it finds the DApps again.
 */
import { memo, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Pager } from '@/features/Common/Pager';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectDappsByCategory } from '@/store/dapps/dappSelectors';
import type { Dapp, DappCategory } from '@/store/localData/dappStates';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { DappItem } from './DappItem';

/**
 * The most DApps a carousel holds; the rest are reached through the link to the whole list.
 */
const SHOWN = 9;
/**
 * Seven DApps make ceil(7 / 3) = 3 pages of 3, 3 and 1. Twenty are cut to nine first, which makes
 * 3 full pages.
 */
const PER_PAGE = 3;
/**
 * Narrower than the window, which leaves room beside a page that starts at the left edge. Worked
 * out once, when the module loads.
 */
const PAGE_WIDTH = size.windowWidth - 42 * StyleSheet.ratio;

/** The first DApps, in pages. */
const group = (dapps: Dapp[]): Dapp[][] =>
  Array.from({ length: Math.ceil(Math.min(dapps.length, SHOWN) / PER_PAGE) }, (_, page) =>
    dapps.slice(page * PER_PAGE, Math.min((page + 1) * PER_PAGE, SHOWN)),
  );

/** The link to the whole of a list. */
export const AllLink = ({ onPress }: { onPress: () => void }) => (
  <Pressable accessibilityRole="button" testID="allDapps" hitSlop={10} onPress={onPress} style={styles.all}>
    <Text style={styles.allText}>{t('all')}</Text>
    <Image source={icon.forward} style={size.iconMini} />
  </Pressable>
);

interface CarouselProps {
  /** A text names a list of the app's own. */
  category: { categoryId: number | string; title: string };
  groups: Dapp[][];
  isLast: boolean;
  chainType: string;
  /** The whole list of the app's own. */
  dapps?: Dapp[];
}

function DappCategoryCarousel({ category, groups, isLast, chainType, dapps = [] }: CarouselProps) {
  // Stands above the early return because hooks must run in the same order on every render, also
  // when a list that was empty fills up.
  const [page, setPage] = useState(0);
  if (groups.length === 0) return null;
  const { categoryId, title } = category;

  const openAll = () => {
    // A text id can't be looked up by number, so the list travels with the route. For a numeric id
    // this is `false`, and spreading that adds no property.
    const ownList = typeof categoryId === 'string' && { _dapps: dapps };
    NavigationService.navigate({
      screen: 'DAppCategory',
      passProps: { chainType, title, categoryId, ...ownList },
    });
    track('browser_dapp_switch$all', { categoryId, title });
  };

  return (
    <View testID={`category-${categoryId}`}>
      <View style={styles.header}>
        <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <AllLink onPress={openAll} />
      </View>
      <Pager
        index={page}
        onIndexChange={setPage}
        pageWidth={PAGE_WIDTH}
        width={size.windowWidth}
        align="start"
      >
        {groups.map((dappsOfPage) => (
          <View key={dappsOfPage[0]?.id}>
            {dappsOfPage.map((dapp) => (
              <DappItem
                key={dapp.id}
                {...dapp}
                isLast={isLast}
                loggerType={`dapp_category_list_${categoryId}`}
              />
            ))}
          </View>
        ))}
      </Pager>
    </View>
  );
}

interface SectionProps {
  dapps: Dapp[];
  chainType: string;
}

/**
 * Passes the list twice: cut into pages for the carousel, and whole for the screen behind the
 * link. `isLast` is false, so its rows keep the line beneath them.
 */
export const RecommendDappsSection = memo(function RecommendDappsSection({ dapps, chainType }: SectionProps) {
  return (
    <DappCategoryCarousel
      category={{ categoryId: 'recommend', title: t('recommend') }}
      groups={group(dapps)}
      isLast={false}
      chainType={chainType}
      dapps={dapps}
    />
  );
});

interface CategoriesProps extends SectionProps {
  categorys: Record<string, DappCategory[]>;
}

/** The categories of a chain. They read the catalogue themselves, and are drawn anew when `dapps` changes. */
export const DappCategorySections = memo(function DappCategorySections({
  categorys,
  chainType,
}: CategoriesProps) {
  // A chain without an entry counts as one without categories, and nothing is drawn.
  const ofChain = categorys[chainType] ?? [];
  // The chain is part of the key, so a change of chain mounts new carousels that begin at their
  // first page. `isLast` holds for the last category as a whole: none of its rows has a line
  // beneath.
  return ofChain.map((category, index) => (
    <DappCategoryCarousel
      key={`${chainType}-${category.categoryId}`}
      category={category}
      groups={group(
        selectDappsByCategory(category.categoryId).filter((dapp) => dapp.chainType === chainType),
      )}
      isLast={index === ofChain.length - 1}
      chainType={chainType}
    />
  ));
});

const styles = StyleSheet.create({
  header: { height: 40, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  title: { flex: 1, color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
  all: { flexDirection: 'row', alignItems: 'center' },
  allText: { marginRight: 2, color: color.t4, fontSize: 13, lineHeight: 18 },
});
